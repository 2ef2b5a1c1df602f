/*
 * Turns the state from useAppUpdate into one of three outcomes: nothing, a sheet that can be put
 * off, or a cover over the whole app when the update is required. The decision's kind picks the
 * branch, and the parent hears through onRequired whether the cover is up. Both views share the
 * emblem, the message chosen by language and the update button, which opens the address from the
 * state and shows a notice when there is none or opening it fails.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Linking, StyleSheet, Text, View } from 'react-native';

import { useSideInset } from '@/theme/insets';
import { ink, T } from '@/theme/tokens';
import { BottomSheet, Button, ByItself, Icon, NorvelaLogo } from '@/ui';

import { type UpdateState, useAppUpdate } from './useAppUpdate';

type Props = {
  /** Told while nothing but the update is left to do. */
  onRequired: (required: boolean) => void;
};

/** Advises an update, or stands before the whole app until there is one. */
export function AppUpdateGate({ onRequired }: Props) {
  const { t, i18n } = useTranslation();
  const { state, snooze } = useAppUpdate();
  const required = state?.decision.kind === 'required';
  const side = useSideInset();

  // The cleanup runs before each new run and on unmount, so the parent is not left with an old
  // true once the gate is gone. A callback that is new on every render would make the parent hear
  // false and then true each time, so it should keep its identity.
  useEffect(() => {
    onRequired(required);
    return () => onRequired(false);
  }, [onRequired, required]);

  // The hooks have to run on every render, so this return may not move above them. It also narrows
  // the decision to the kinds that carry `latest`.
  if (!state || state.decision.kind === 'none') return null;
  const { latest: version } = state.decision;
  // A language such as 'ar' or 'ar-MA' takes the Arabic message, every other one the French. If
  // the chosen one is null or undefined, both views fall back to a translated text that names the
  // version.
  const message = i18n.language.startsWith('ar') ? state.messageAr : state.messageFr;
  const versions = state.current
    ? t('appUpdate.yourVersion', { current: state.current, latest: version })
    : null;

  if (required) {
    return (
      <View
        accessibilityViewIsModal
        aria-modal
        role="dialog"
        style={[styles.cover, { paddingHorizontal: side + 32 }]}
      >
        <Emblem size={72} />
        <Text accessibilityRole="header" style={styles.title}>
          {t('appUpdate.requiredTitle')}
        </Text>
        <Text style={[styles.text, styles.centred]}>
          {message ?? t('appUpdate.requiredText', { version })}
        </Text>
        {versions && <Text style={[styles.versions, styles.centred]}>{versions}</Text>}
        <UpdateButton url={state.url} />
      </View>
    );
  }
  // Closing the sheet and pressing the later button both end in snooze, so there is one way of
  // putting the update off.
  return (
    <ByItself due layer="advice">
      {(visible) => (
        <BottomSheet visible={visible} title={t('appUpdate.advisedTitle')} onClose={snooze}>
          <View style={styles.advice}>
            <View style={styles.row}>
              <Emblem size={52} />
              <View style={styles.words}>
                <Text style={styles.text}>
                  {message ?? t('appUpdate.advisedText', { version })}
                </Text>
                {versions && <Text style={styles.versions}>{versions}</Text>}
              </View>
            </View>
            <UpdateButton url={state.url} />
            <Button
              label={t('appUpdate.later')}
              color={T.card}
              textColor={T.blue}
              onPress={snooze}
            />
          </View>
        </BottomSheet>
      )}
    </ByItself>
  );
}

/**
 * The badge grows with the logo: 28.8 at size 72 and 20.8 at size 52.
 */
const Emblem = ({ size }: { size: number }) => (
  <View>
    <NorvelaLogo size={size} showWordmark={false} />
    <View style={styles.badge}>
      <Icon name="arrow-up-circle" size={size * 0.4} color={T.green} />
    </View>
  </View>
);

function UpdateButton({ url }: Pick<UpdateState, 'url'>) {
  const { t } = useTranslation();
  const [failed, setFailed] = useState(false);
  // An earlier failure is cleared first, so the notice goes until the new attempt fails too.
  // Without a url nothing is opened, and the notice is there from the start.
  const open = () => {
    setFailed(false);
    if (url) Linking.openURL(url).catch(() => setFailed(true));
  };
  return (
    <View style={styles.action}>
      <Button icon="arrow-down-circle" label={t('appUpdate.update')} onPress={open} />
      {(!url || failed) && (
        <Text accessibilityLiveRegion="polite" style={[styles.versions, styles.centred]}>
          {t('appUpdate.noLink')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    paddingVertical: 32,
    backgroundColor: T.bg,
  },
  badge: { position: 'absolute', bottom: -6, end: -6, borderRadius: 99, backgroundColor: T.card },
  title: { marginTop: 8, fontSize: 22, fontWeight: '700', color: T.label, textAlign: 'center' },
  text: { fontSize: 15, lineHeight: 21, color: T.secondary },
  versions: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  centred: { textAlign: 'center' },
  advice: { gap: 12 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 18, marginBottom: 4 },
  words: { flex: 1, gap: 4 },
  action: { alignSelf: 'stretch', gap: 8 },
});
