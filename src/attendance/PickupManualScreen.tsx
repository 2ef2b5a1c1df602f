/*
 * Lets staff find a declared identity card and check it against the person at the door. One load
 * brings the school's active authorisations, cut down to those made by card, and a tap on a row
 * puts the card check in place of the list. Closing the check returns to the list and loads it
 * again.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { type ActiveAuthorization, getActiveAuthorizationsForSchool } from '@/data/pickups';
import { caught, mapped } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { EmptyState, LoadList, ScreenHeader, SkeletonCell, useBackStep, useLoad } from '@/ui';

import { AuthorizationRow } from './parts/AuthorizationRow';
import { CardCheck } from './parts/CardCheck';

/** For persons without a code: the identity cards that parents declared. */
export function PickupManualScreen() {
  const { t } = useTranslation();
  // Filtered within the load, so the empty state and the row positions go by cards alone: with
  // five authorisations, two of them `cin`, the last row has index 1.
  const load = useLoad(
    async () =>
      mapped(caught(getActiveAuthorizationsForSchool(getSchoolId())), (rows) =>
        rows.filter(({ method }) => method === 'cin'),
      ),
    [],
  );
  // Undefined until loaded, hence the `?.` for the hint; a row is drawn only from existing data,
  // so `data!` holds there.
  const { data } = load;
  const [open, setOpen] = useState<ActiveAuthorization>();
  // Loads again because the check may have used up the authorisation, which must not be offered a
  // second time.
  const close = () => {
    setOpen(undefined);
    load.reload();
  };
  // The header's button and the system's step back share `close`, so both return to the list
  // first.
  useBackStep(open && close);

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('pickup.manualTitle')} onBack={open && close} />
      {open ? (
        <CardCheck authorization={open} onClose={close} />
      ) : (
        <LoadList
          load={load}
          data={data}
          keyExtractor={({ id }) => id}
          renderItem={({ item, index }) => (
            <AuthorizationRow
              withChild
              authorization={item}
              first={index === 0}
              last={index === data!.length - 1}
              onOpen={setOpen}
            />
          )}
          skeleton={[0, 1, 2].map((index) => (
            <SkeletonCell key={index} hasAvatar last={index === 2} />
          ))}
          empty={
            <EmptyState
              icon="card-outline"
              title={t('pickup.noCinAuth')}
              subtitle={t('pickup.noCinAuthMsg')}
            />
          }
          ListHeaderComponent={
            data?.length ? <Text style={styles.hint}>{t('pickup.cinListHint')}</Text> : undefined
          }
          contentContainerStyle={styles.list}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  list: { paddingHorizontal: 16 },
  hint: { marginBottom: 14, fontSize: 15, lineHeight: 21, color: T.secondary },
});
