/*
 * Lists a child's services with their state, and lets staff stop or resume those that canSwitch
 * allows. A press on a row's button changes nothing yet: it puts the service in asked, which opens
 * one confirmation shared by all rows. Confirming sends the opposite state and has the list
 * reloaded through the caller, as the rows are drawn from the services passed in and not from a
 * local copy.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { type StudentService, switchStudentService } from '@/data/fees';
import { ink, S, T } from '@/theme/tokens';
import { ConfirmSheet, IconTile, Sec, useOneAction } from '@/ui';

import { canSwitch, serviceLook } from '../childInfos';

type Props = {
  services: readonly StudentService[];
  /**
   * Hides the switch buttons altogether; the states stay readable.
   */
  readOnly: boolean;
  reload: () => Promise<void>;
};

/** What the child is subscribed to. Staff stop and resume what is billed by the month. */
export function Services({ services, readOnly, reload }: Props) {
  const { t } = useTranslation();
  // The service waiting for a confirmation; null keeps the sheet closed.
  const [asked, setAsked] = useState<StudentService | null>(null);
  const { running, run } = useOneAction({ reload, reloadAlways: true });

  const confirm = () => {
    if (!asked) return;
    const { id, is_active } = asked;
    // Closes the sheet before the call starts, so progress shows in the list instead. id and
    // is_active were taken out above and stay valid.
    setAsked(null);
    // The service's id doubles as the name of the action, which lets the list dim the button where
    // running === id while all the others are merely disabled. An active service is sent false and
    // reported as stopped; an inactive one is sent true and reported as resumed.
    run(id, () => switchStudentService(id, !is_active), {
      success: t(is_active ? 'enfant.serviceDesactive' : 'enfant.serviceActive'),
    });
  };

  // The sheet stays mounted while closed, so its texts need a value even when nothing is asked;
  // they then fall back to those for stopping.
  const stopping = asked?.is_active ?? true;
  return (
    <Sec title={t('enfant.services')}>
      {services.map((service, index) => {
        const { id, is_active } = service;
        // Label, icon and colour depend on the kind of service, whereas wording and colour of
        // state and button depend on is_active: an active service has a green state and a red
        // button.
        const { label, icon, color } = serviceLook(service.service);
        return (
          <View key={id} style={[styles.row, index > 0 && styles.parted]}>
            <IconTile icon={icon} color={color} size={30} />
            <View style={styles.texts}>
              <Text style={styles.label}>{label}</Text>
              <Text style={[styles.state, { color: ink(is_active ? T.green : T.red) }]}>
                {t(is_active ? 'enfant.serviceActif' : 'enfant.serviceInactif')}
              </Text>
            </View>
            {!readOnly && canSwitch(service.service) && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`${t(is_active ? 'enfant.desabonner' : 'enfant.reabonner')} ${label}`}
                disabled={running !== null}
                hitSlop={8}
                onPress={() => setAsked(service)}
                style={({ pressed }) => [
                  styles.switch,
                  { backgroundColor: `${is_active ? T.red : T.green}12` },
                  (pressed || running === id) && styles.pressed,
                ]}
              >
                <Text style={[styles.action, { color: ink(is_active ? T.red : T.green) }]}>
                  {t(is_active ? 'enfant.desabonner' : 'enfant.reabonner')}
                </Text>
              </Pressable>
            )}
          </View>
        );
      })}
      <ConfirmSheet
        visible={asked !== null}
        onClose={() => setAsked(null)}
        title={t(stopping ? 'enfant.desabonnerTitre' : 'enfant.reabonnerTitre')}
        message={t(stopping ? 'enfant.desabonnerMsg' : 'enfant.reabonnerMsg', {
          service: asked ? serviceLook(asked.service).label : '',
        })}
        confirmLabel={t(stopping ? 'enfant.desabonner' : 'enfant.reabonner')}
        confirmColor={stopping ? T.red : T.green}
        onConfirm={confirm}
      />
    </Sec>
  );
}

/**
 * The switch is at least 36 high with a radius of 18, which makes its ends round. Its hitSlop of 8
 * on each side raises the touch height to 52, still within the row's 56.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  texts: { flex: 1, gap: 1 },
  label: { fontSize: 17, color: T.label },
  state: { fontSize: 13 },
  switch: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 18,
  },
  pressed: { opacity: 0.5 },
  action: { fontSize: 14, fontWeight: '600' },
});
