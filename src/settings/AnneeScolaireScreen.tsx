/*
 * Shows the active school year and, where the build names a console, the way to the web page where
 * that year is closed. The years are fetched for the session's school and handed by LoadScroll to
 * a render function, which picks the active one. The card below depends on the build setting
 * alone, not on the years. Nothing is written here: the one way onward is the button that passes
 * the address to openExternalUrl.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInDown } from 'react-native-reanimated';

import { fetchSchoolYears } from '@/data/schoolYears';
import { buildSetting } from '@/device/appInfo';
import { openExternalUrl } from '@/device/links';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import { Button, IconTile, LoadScroll, ScreenHeader, Sec, SkeletonSec, useLoad } from '@/ui';

import { YearRow } from './parts/YearRow';

/**
 * Shown in this order and numbered by index + 1, so the first key stands beside 1 and moving an
 * entry renumbers the rest. Each string is also the React key of its row, so none may appear
 * twice.
 */
const STEPS = [
  'anneeScolaire.consoleStep1',
  'anneeScolaire.consoleStep2',
  'anneeScolaire.consoleStep3',
] as const;

/** Where the active year is closed: in a web console, which not every school has. */
export function AnneeScolaireScreen() {
  const { t } = useTranslation();
  // The school's id is read inside the loader, so each run uses the id of that moment instead of
  // one kept from the first render.
  const load = useLoad(async () => fetchSchoolYears(getSchoolId()), []);
  const console = buildSetting('consoleUrl');
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('anneeScolaire.cloture')} />
      <LoadScroll
        load={load}
        skeleton={
          <>
            <SkeletonSec cells={1} />
            <SkeletonSec cells={3} />
          </>
        }
      >
        {(years) => {
          // Undefined when no year is active or the list is empty; the section is then left out
          // and the card still shows.
          const active = years.find(({ status }) => status === 'active');
          return (
            <>
              {active && (
                <Animated.View entering={FadeInDown.duration(220)}>
                  <Sec title={t('anneeScolaire.anneeActive')}>
                    <YearRow last year={active} />
                  </Sec>
                </Animated.View>
              )}
              <Animated.View entering={FadeInDown.duration(260).delay(60)} style={styles.card}>
                <IconTile icon="desktop-outline" color={T.blue} size={56} />
                <Text accessibilityRole="header" style={styles.title}>
                  {t(console ? 'anneeScolaire.consoleTitle' : 'anneeScolaire.cloturerAnnee')}
                </Text>
                {!console && <Text style={styles.text}>{t('anneeScolaire.sansConsole')}</Text>}
                {console && (
                  <>
                    <Text style={styles.text}>{t('anneeScolaire.consoleText')}</Text>
                    {STEPS.map((step, index) => (
                      <View key={step} style={styles.step}>
                        <Text style={styles.number}>{index + 1}</Text>
                        <Text style={styles.stepText}>{t(step)}</Text>
                      </View>
                    ))}
                    <Text selectable style={styles.address}>
                      {console.replace(/^https:\/\//, '')}
                    </Text>
                    <Button
                      role="link"
                      icon="open-outline"
                      label={t('anneeScolaire.ouvrirConsole')}
                      onPress={() => openExternalUrl(console)}
                      style={styles.open}
                    />
                  </>
                )}
              </Animated.View>
            </>
          );
        }}
      </LoadScroll>
    </View>
  );
}

/**
 * The number's circle comes from a radius of 13, half its side of 26, and a line height equal to
 * that side centres the digit. Its background appends two hex digits of opacity to the colour: 12
 * is 18 of 255, about 7%. That works only while T.blue is a six-digit hex colour.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  card: {
    alignItems: 'center',
    marginHorizontal: 16,
    padding: 20,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  title: {
    marginTop: 14,
    fontSize: 18,
    fontWeight: '700',
    textAlign: 'center',
    color: T.label,
  },
  text: {
    marginTop: 8,
    marginBottom: 6,
    fontSize: 15,
    lineHeight: 21,
    textAlign: 'center',
    color: T.secondary,
  },
  step: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 10,
  },
  number: {
    width: 26,
    height: 26,
    borderRadius: 13,
    overflow: 'hidden',
    fontSize: 14,
    lineHeight: 26,
    fontWeight: '700',
    textAlign: 'center',
    color: ink(T.blue),
    backgroundColor: `${T.blue}12`,
  },
  stepText: { flex: 1, fontSize: 15, color: T.label },
  address: { marginTop: 18, fontSize: 15, fontWeight: '600', color: ink(T.blue) },
  open: { alignSelf: 'stretch', marginTop: 12 },
});
