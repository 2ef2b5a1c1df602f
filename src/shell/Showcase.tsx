/*
 * Draws the components of the kit on one page, filled with fixed sample texts in Arabic or French.
 * The button in the header changes the language of the app and draws the page again with the other
 * texts. One state names the sheet that is open: the buttons below set it, and closing a sheet
 * clears it. Made-up answers go through the kit's load hook, so that loading, failure, emptiness
 * and content can be seen without asking a backend.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { failed, ok, type Result } from '@/data/result';
import { i18n, speak } from '@/i18n';
import { MOMENT_RING_COLORS, T } from '@/theme/tokens';
import * as Kit from '@/ui';
import { Logo } from '@/ui/Logo';

import { ShowcaseChoices } from './parts/ShowcaseChoices';
import { ShowcaseRows } from './parts/ShowcaseRows';

/**
 * Left without "as const", so that its type asks for strings under these keys and not for these
 * very texts, which FRENCH could not satisfy.
 */
const ARABIC = {
  children: 'الأطفال',
  allergies: 'الحساسية والعلاجات',
  nap: 'قيلولة من الساعة الواحدة إلى الثانية والنصف بعد الظهر',
  meal: 'وجبة',
  present: 'حاضرون',
  name: 'ياسمين العلوي',
  initials: 'يع',
  long: 'تم حفظ وصول ياسمين، وأُرسل إشعار إلى والديها.',
};
/**
 * The annotation holds both sets to the same keys: one that is missing or misspelt here fails the
 * type check, so a text added to one set has to be added to the other.
 */
const FRENCH: typeof ARABIC = {
  children: 'Enfants',
  allergies: 'Allergies et traitements',
  nap: 'Sieste de 13 h à 14 h 30, endormie en dix minutes',
  meal: 'Repas',
  present: 'Présents',
  name: 'Yasmine El Alaoui',
  initials: 'YE',
  long: "L'arrivée de Yasmine est enregistrée, ses parents sont prévenus.",
};

/** The components of the kit, to look at them in both languages. */
export default function Showcase() {
  // Taken from i18n at each render and not kept in state. Whatever is not "ar" gets the French
  // texts, so with "en" the page would be in French too.
  const words = i18n.language === 'ar' ? ARABIC : FRENCH;
  // A copy of the language, because a change inside i18n does not by itself draw this component
  // again, while setting the copy does.
  const [language, setLanguage] = useState(i18n.language);
  // One value for all four sheets, so that two can never be open together; null means that none
  // is.
  const [open, setOpen] = useState<'sheet' | 'confirm' | 'success' | 'credentials' | null>(null);
  // Gives a sheet what it needs to show and to close itself. While open is "confirm",
  // sheet("confirm") is visible and the other three are not. It wants one of the four names: null
  // would count as visible just when nothing is open.
  const sheet = (name: typeof open) => ({ visible: open === name, onClose: () => setOpen(null) });

  // Goes from "ar" to "fr", and from any other language to "ar".
  const switchLanguage = async () => {
    // Awaited before the language is read back: read too early, it could still be the old one, and
    // setting a state to the value it has draws nothing new.
    await speak(language === 'ar' ? 'fr' : 'ar');
    // Takes what i18n holds now and not what was asked for, so the next press starts from the
    // language in use.
    setLanguage(i18n.language);
  };

  // The tinted cards append 15 to a colour token, which needs tokens in six-digit hex: the two
  // digits then are the opacity, 21 of 255 or about 8 percent. Rings take their progress as a
  // fraction, and 0 and 1 show both ends. The sheets stand beside the ScrollView and not inside
  // it, so they are no part of what scrolls.
  return (
    <View style={styles.screen}>
      <Kit.ScreenHeader
        title="Norvela"
        right={
          <Kit.AnimatedPress accessibilityLabel="language" hitSlop={12} onPress={switchLanguage}>
            <Kit.Icon name="language-outline" size={24} color={T.blue} />
          </Kit.AnimatedPress>
        }
      />
      <ScrollView contentContainerStyle={styles.content}>
        <Kit.Sec title={words.children}>
          <Kit.Cell
            icon="people"
            iconColor={T.blue}
            title={words.name}
            subtitle={words.nap}
            badge={3}
          />
          <Kit.Cell icon="medkit" iconColor={T.red} title={words.allergies} red />
          <Kit.Cell
            title={words.present}
            chevron={false}
            badge="12 / 14"
            badgeColor={T.green}
            last
          />
        </Kit.Sec>

        <Kit.Sec>
          <Kit.TL icon="restaurant" color={T.orange} title={words.meal} time="12:05" />
          <Kit.TL
            icon="moon"
            color={T.indigo}
            title={words.name}
            detail={words.nap}
            time="13:00"
            last
          />
        </Kit.Sec>

        <Kit.Sec flat>
          <View style={[styles.row, styles.inset]}>
            <Kit.KpiCard
              small
              icon="checkmark-circle"
              value={92}
              sub="%"
              label={words.present}
              color={T.green}
              bg={`${T.green}15`}
            />
            <Kit.KpiCard
              small
              icon="time"
              value={3}
              label={words.meal}
              color={T.orange}
              bg={`${T.orange}15`}
            />
          </View>
          <View style={styles.inset}>
            <Kit.Bar value={2} max={3} color={T.blue} />
          </View>
          <View style={[styles.row, styles.inset, styles.spread]}>
            <Kit.ProgressRing
              progress={0.75}
              color={T.green}
              icon="people"
              value="12"
              label={words.present}
            />
            <Kit.ProgressRing
              progress={0.3}
              color={T.orange}
              icon="restaurant"
              value="4"
              label={words.meal}
            />
            <Kit.ProgressRing progress={0} color={T.purple} icon="moon" value="0" label="0 %" />
            <Kit.ProgressRing progress={1} color={T.blue} icon="water" value="14" label="100 %" />
          </View>
          <View style={[styles.row, styles.inset, styles.spread]}>
            <Kit.Avatar initials={words.initials} />
            <Kit.Avatar initials={words.initials} size={56} color={T.purple} />
            <Kit.Avatar initials={words.initials} uri={PICTURE} size={56} />
            <Kit.ProfileAvatar initials={words.initials} />
            <Kit.ProfileAvatar
              initials={words.initials}
              uri={PICTURE}
              ringColors={[MOMENT_RING_COLORS[1], MOMENT_RING_COLORS[2]]}
            />
          </View>
          <View style={[styles.row, styles.inset, styles.spread]}>
            <Kit.NorvelaLogo />
            <Kit.NorvelaLogo size={52} showWordmark={false} />
            <Logo />
          </View>
        </Kit.Sec>

        <View style={[styles.inset, styles.buttons]}>
          <Kit.Button label="Toast" onPress={() => Kit.showToast(words.long)} />
          <Kit.Button
            label="Toast error"
            color={T.red}
            onPress={() => Kit.showToast(words.nap, 'error')}
          />
          <Kit.Button label="BottomSheet" onPress={() => setOpen('sheet')} />
          <Kit.Button label="ConfirmSheet" onPress={() => setOpen('confirm')} />
          <Kit.Button label="SuccessSheet" onPress={() => setOpen('success')} />
          <Kit.Button label="CredentialsSheet" onPress={() => setOpen('credentials')} />
          <Kit.Button loading label="loading" onPress={() => {}} />
          <Kit.Button disabled label="disabled" onPress={() => {}} />
        </View>

        <ShowcaseRows detail={words.nap} />
        <ShowcaseChoices />

        <States answer={() => new Promise(() => {})} />
        <States answer={async () => failed('Failed to fetch')} />
        <States answer={async () => ok([])} />
        <States answer={async () => ok([words.name])} />

        <Kit.Skeleton>
          <Kit.SkeletonHeader />
          <Kit.SkeletonRingsRow />
          <Kit.SkeletonQuickActions />
          <Kit.SkeletonFeedRow />
          <Kit.SkeletonFeedRow />
          <Kit.SkeletonSearchBox />
          <Kit.SkeletonFilterChips />
          <Kit.SkeletonKpiRow />
          <Kit.SkeletonSummaryRow />
          <Kit.SkeletonCalendar />
          <Kit.SkeletonChildCard />
          <Kit.SkeletonTL last />
          <Kit.SkeletonInvoiceCard />
          <Kit.SkeletonBubbles />
          <Kit.SkeletonDetail />
          <Kit.SkeletonMosaic />
        </Kit.Skeleton>
      </ScrollView>

      <Kit.BottomSheet {...sheet('sheet')} title={words.children}>
        <Kit.Cell title={words.name} subtitle={words.nap} />
        <Kit.Cell title={words.allergies} last />
      </Kit.BottomSheet>
      <Kit.ConfirmSheet
        {...sheet('confirm')}
        message={words.long}
        onConfirm={() => setOpen(null)}
      />
      <Kit.SuccessSheet
        {...sheet('success')}
        name={words.name}
        subtitle={words.long}
        actions={[
          { label: words.meal, onPress: () => setOpen(null) },
          { label: words.children, onPress: () => setOpen(null), variant: 'primary' },
        ]}
      />
      <Kit.CredentialsSheet
        {...sheet('credentials')}
        name={words.name}
        email="yasmine.elalaoui@example.org"
        password="Kx7-pQ2m"
        emailStatus={{ sent: true }}
      />
    </View>
  );
}

/**
 * Shows one answer in the form it leads to. The page uses it four times: a promise that never
 * settles stays at loading, failed(...) is the error, ok([]) the empty list, and ok([words.name])
 * a single row.
 */
function States({ answer }: { answer: () => Promise<Result<string[]>> }) {
  // The list of dependencies stays empty although answer is a new function at each render of
  // Showcase; named there, it would count as changed every time.
  const load = Kit.useLoad(answer, []);
  // Rows are keyed by their text and each is marked as last, which suits samples of one name.
  // Longer ones would need distinct names.
  return (
    <Kit.LoadStates
      load={load}
      skeleton={<Kit.SkeletonSec />}
      empty={<Kit.EmptyState icon="images-outline" title="EmptyState" subtitle="0" />}
    >
      {(names): ReactNode => (
        <Kit.Sec title="LoadStates">
          {names.map((name) => (
            <Kit.Cell key={name} title={name} last />
          ))}
        </Kit.Sec>
      )}
    </Kit.LoadStates>
  );
}

/**
 * May stand below the component that uses it, since it is read only at render, when the whole
 * module has run.
 */
const PICTURE = 'https://example.org/portrait.jpg';

/**
 * row, spread and inset set different properties, so they can be combined in any order without one
 * overriding another.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingVertical: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  spread: { justifyContent: 'space-between' },
  inset: { marginHorizontal: 16, marginBottom: 16 },
  buttons: { gap: 8 },
});
