/*
 * Looks up the child's presence for today and shows a notice for one status only. Whoever renders
 * it is not told the outcome, so the button in Permit works with or without the notice.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { getTodayPresence } from '@/data/pickups';
import { caught } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import { Icon, useLoad } from '@/ui';

/** Warns that nobody has noted the child's arrival today. It may have been forgotten: nothing is refused. */
export function NotArrived({ studentId }: { studentId: string }) {
  const { t } = useTranslation();
  // Another child starts a new lookup. School and day are read when the lookup runs, not when the
  // component is drawn.
  const { data } = useLoad(
    async () => caught(getTodayPresence(getSchoolId(), studentId, localDay())),
    [studentId],
  );
  // Until data arrives the comparison is false and nothing is drawn, so the notice never shows on
  // a guess.
  return (
    data?.status === 'not_arrived' && (
      <View style={styles.notice}>
        <Icon name="alert-circle" size={22} color={T.orange} />
        <Text accessibilityLiveRegion="polite" style={styles.text}>
          {t('pickup.notCheckedInTitle')}
        </Text>
      </View>
    )
  );
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    padding: 10,
    borderRadius: R.cell,
    backgroundColor: `${T.orange}18`,
  },
  text: { flexShrink: 1, fontSize: 16, lineHeight: 22, fontWeight: '700', color: ink(T.orange) },
});
