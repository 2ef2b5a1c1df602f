/*
 * Shows the introduction as pages of a horizontal scroll view and leads to the login after the
 * last one or on skip. The scroll position is the source of truth: the next button only scrolls,
 * and the scroll events set current once they have paused, whether a finger or the button moved
 * the page. current then drives the dots, the button and the return to the same slide after a
 * change of width. place translates between slide and page wherever the two meet.
 */
import { useRouter } from 'expo-router';
import { type ComponentRef, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  Platform,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isRTL } from '@/device/direction';
import { useSideInset } from '@/theme/insets';
import { ink, T } from '@/theme/tokens';
import { Button } from '@/ui';

import { markOnboardingDone } from './onboardingFlag';
import { SlideIllustration } from './parts/SlideIllustration';

/**
 * The order here is the order of the pages. `as const` keeps the keys and icon names as literal
 * types, so a misspelt one can be caught when compiling.
 */
const SLIDES = [
  {
    id: '1',
    titleKey: 'onboarding.slide1Title',
    subKey: 'onboarding.slide1Sub',
    icons: [
      { name: 'moon', color: T.indigo, bg: `${T.indigo}15`, size: 22 },
      { name: 'nutrition', color: T.orange, bg: `${T.orange}15`, size: 22 },
      { name: 'happy', color: T.yellow, bg: `${T.yellow}18`, size: 22 },
      { name: 'restaurant', color: T.green, bg: `${T.green}15`, size: 22 },
      { name: 'water', color: T.teal, bg: `${T.teal}15`, size: 22 },
    ],
  },
  {
    id: '2',
    titleKey: 'onboarding.slide2Title',
    subKey: 'onboarding.slide2Sub',
    icons: [
      { name: 'megaphone', color: T.blue, bg: `${T.blue}15`, size: 24 },
      { name: 'camera', color: T.pink, bg: `${T.pink}15`, size: 22 },
      { name: 'chatbubbles', color: T.purple, bg: `${T.purple}15`, size: 22 },
      { name: 'heart', color: T.red, bg: `${T.red}12`, size: 22 },
    ],
  },
  {
    id: '3',
    titleKey: 'onboarding.slide3Title',
    subKey: 'onboarding.slide3Sub',
    icons: [
      { name: 'globe', color: T.teal, bg: `${T.teal}15`, size: 26 },
      { name: 'checkmark-circle', color: T.green, bg: `${T.green}15`, size: 24 },
      { name: 'shield-checkmark', color: T.blue, bg: `${T.blue}15`, size: 22 },
    ],
  },
] as const;
const LAST = SLIDES.length - 1;

/** Longer than the pause between two scroll events. */
const REST_MS = 120;

/**
 * The place of a slide counted from where the scroll offset is 0, and the other way round: from right
 * to left a phone counts from the left edge all the same, and a browser counts below 0.
 */
const place = (slide: number) => {
  // The function is its own inverse, which is why show and follow can both use it. With three
  // slides from right to left, slide 0 is page 2 on a phone and page 2 is slide 0; in a browser
  // slide 1 is page -1, and page -1 is slide 1.
  if (!isRTL) return slide;
  return Platform.OS === 'web' ? -slide : LAST - slide;
};

export function OnboardingScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  // Each slide gets exactly this width, and show and follow multiply and divide by it. It has to
  // match the visible width of the pager, or offsets and slide numbers drift apart.
  const width = window.width - 2 * useSideInset();
  const pager = useRef<ComponentRef<typeof ScrollView>>(null);
  const [current, setCurrent] = useState(0);
  // The pending timer is kept in a ref because it must outlast renders and changing it should not
  // cause one.
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);

  // At a width of 360, slide 2 is at 720 from left to right, at 0 on a right-to-left phone and at
  // -720 in a right-to-left browser.
  const show = (slide: number, animated: boolean) =>
    pager.current?.scrollTo({ x: place(slide) * width, animated });

  // Each event cancels the timer of the one before, so current changes only 120 ms after the last
  // one. Without the wait, pages that are merely passed would become current for a moment.
  const follow = (offset: number) => {
    clearTimeout(rest.current);
    // An offset of 700 at a width of 360 gives 1.94 and is rounded to page 2. Math.abs also turns
    // the -0 that place(0) yields in a right-to-left browser into a plain 0.
    rest.current = setTimeout(
      () => setCurrent(Math.abs(place(Math.round(offset / width)))),
      REST_MS,
    );
  };

  const finish = async () => {
    // Where nothing can be written, the slides come again at the next start: better than no way in.
    await markOnboardingDone().catch(() => {});
    // Runs after the write has ended, well or badly. replace takes the slides out of the history,
    // so going back does not open them again.
    router.replace('/login');
  };

  // onContentSizeChange also fires after the first layout. From right to left on a phone this is
  // what brings slide 0 into view, as it lies at the far end of the offsets. The jump is not
  // animated, so a turned phone does not slide through pages. The skip button comes last in the
  // tree and is therefore drawn above the pager.
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        scrollEventThrottle={16}
        showsHorizontalScrollIndicator={false}
        // Also after the phone was turned.
        onContentSizeChange={() => show(current, false)}
        onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.x)}
      >
        {SLIDES.map(({ id, titleKey, subKey, icons }) => (
          <ScrollView
            key={id}
            showsVerticalScrollIndicator={false}
            style={{ width }}
            contentContainerStyle={[styles.slide, width > window.height && styles.lying]}
          >
            <SlideIllustration icons={icons} />
            <View style={styles.texts}>
              <Text accessibilityRole="header" style={styles.title}>
                {t(titleKey)}
              </Text>
              <Text style={styles.subtitle}>{t(subKey)}</Text>
            </View>
          </ScrollView>
        ))}
      </ScrollView>
      <View style={[styles.bottom, { paddingBottom: insets.bottom + 20 }]}>
        <View style={styles.dots}>
          {SLIDES.map(({ id }, slide) => (
            <View key={id} style={[styles.dot, slide === current && styles.currentDot]} />
          ))}
        </View>
        <Button
          color={T.green}
          label={t(current < LAST ? 'onboarding.next' : 'onboarding.start')}
          onPress={() => (current < LAST ? show(current + 1, true) : finish())}
          style={styles.button}
        />
      </View>
      <Pressable
        accessibilityRole="button"
        hitSlop={14}
        onPress={finish}
        style={({ pressed }) => [styles.skip, pressed && styles.pressed]}
      >
        <Text style={styles.skipText}>{t('onboarding.skip')}</Text>
      </Pressable>
    </View>
  );
}

/**
 * `lying` is laid over `slide` when a page is wider than the window is high, and puts the picture
 * beside the text. There flexShrink lets the text wrap where it would otherwise push past the
 * edge.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.card },
  skip: { position: 'absolute', top: 54, end: 20 },
  skipText: { fontSize: 16, fontWeight: '500', color: ink(T.placeholder) },
  pressed: { opacity: 0.5 },
  slide: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 40,
    paddingVertical: 56,
  },
  lying: { flexDirection: 'row', gap: 40, paddingVertical: 0 },
  texts: { flexShrink: 1 },
  title: { fontSize: 26, fontWeight: '700', textAlign: 'center', color: T.label },
  subtitle: {
    marginTop: 12,
    fontSize: 16,
    lineHeight: 23,
    textAlign: 'center',
    color: ink(T.placeholder),
  },
  bottom: { gap: 24, paddingHorizontal: 24, paddingTop: 12 },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: T.g4 },
  currentDot: { width: 24, backgroundColor: T.green },
  button: { minHeight: 54, borderRadius: 16 },
});
