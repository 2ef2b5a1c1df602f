/*
 * Shows a row of pills, one for each child, and a single day sheet that they share. A press on a
 * pill either leads to the payment or puts the child's id into the state that opens the sheet.
 * Whatever is opened from the sheet closes it first and goes on through `afterSheet`. The data and
 * the navigation come from the parent; only the choice of sheet is kept here.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { toParentKid } from '@/children/parentKids';
import type { Student } from '@/data/students';
import { ChildDayPill } from '@/journal/ChildDayPill';
import type { DaySummary } from '@/journal/daySummary';
import { DayReportSheet } from '@/ui';

import { afterSheet } from './afterSheet';
import { awaitsPayment } from './parentBilling';
import type { ChildrenMoments } from './useChildrenMoments';

type Props = {
  kids: readonly Student[];
  /** By child. */
  summaries: Readonly<Record<string, DaySummary>>;
  moments: ChildrenMoments;
  /** A child whose enrolment is not paid has its day locked. */
  billingVisible: boolean;
  onPay: (childId: string) => void;
  onOpenRecord: (recordId: string) => void;
  onOpenProfile: (childId: string) => void;
};

/** Rises into its place when it is first drawn. */
function useEntrance() {
  // Runs from 0 to 1 in 400 ms. At 0.5 the row is half opaque and 6 points below its place.
  const entered = useSharedValue(0);
  useEffect(() => entered.set(withTiming(1, { duration: 400 })), [entered]);
  return useAnimatedStyle(() => ({
    opacity: entered.get(),
    transform: [{ translateY: 12 * (1 - entered.get()) }],
  }));
}

/** How each child's day goes, and behind it the whole of it. */
export function ChildrenToday({
  kids,
  summaries,
  moments,
  billingVisible,
  onPay,
  onOpenRecord,
  onOpenProfile,
}: Props) {
  const entrance = useEntrance();
  // The child and the open flag are separate, so that closing does not forget whose day it is.
  const [report, setReport] = useState({ childId: '', open: false });
  const shown = kids.find(({ id }) => id === report.childId);
  // Keeps `childId`: the sheet still has its child and summary while it goes away, instead of
  // turning empty.
  const close = () => setReport((now) => ({ ...now, open: false }));
  // The order matters: the sheet is told to close before the next step is handed to `afterSheet`.
  const leaveFor = (next: () => void) => {
    close();
    afterSheet(next);
  };
  return (
    <Animated.View style={entrance}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.pills}
      >
        {kids.map((child) => {
          // Both must hold. An unpaid child at a school that hides billing from parents opens the
          // day like the others.
          const toPay = awaitsPayment(child) && billingVisible;
          // Each child in `kids` needs an entry in `summaries`, as the `!` only quiets the type
          // check. A child absent from `counts` simply shows 0 moments.
          return (
            <ChildDayPill
              key={child.id}
              firstName={child.first_name}
              lastName={child.last_name}
              photoUrl={child.photo_url}
              isGirl={child.gender === 'F'}
              summary={summaries[child.id]!}
              paymentRequired={toPay}
              momentsTotal={moments.counts[child.id]?.total ?? 0}
              momentsUnseen={moments.counts[child.id]?.unseen ?? 0}
              onPressMoments={() => moments.open(child.id)}
              onPress={() =>
                toPay ? onPay(child.id) : setReport({ childId: child.id, open: true })
              }
            />
          );
        })}
      </ScrollView>
      <DayReportSheet
        visible={report.open}
        onClose={close}
        child={shown ? toParentKid(shown) : null}
        summary={summaries[report.childId] ?? null}
        onOpenRecord={({ id }) => leaveFor(() => onOpenRecord(id))}
        onOpenProfile={() => leaveFor(() => onOpenProfile(report.childId))}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ pills: { gap: 8, paddingHorizontal: 16, paddingTop: 8 } });
