/*
 * Draws a modal card with one announcement large and, when there are several, a strip with all of
 * them below it. Card holds the choice: a press in the strip changes the chosen id at once, and
 * useFading lets the large one follow when it has faded out. Hero and Thumb report the proportions
 * of the pictures they load to one map in Card, from which Hero takes its height. The card stores
 * nothing beyond its own state, so opening, closing and putting off are left to the callbacks of
 * its owner.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';

import { announcementImage } from '@/data/announcementRecord';
import type { AnnouncementPopupItem } from '@/data/announcements';
import type { SchoolBrand } from '@/data/school';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  Button,
  Icon,
  IconButton,
  Layer,
  PhotoViewer,
  schoolInitials,
} from '@/ui';

import { announcementAuthor, announcementStyle, sinceText } from './announcement';
import { TypeChip } from './parts/AnnouncementHead';
import { WrittenText } from './parts/WrittenText';

/**
 * Items may hold announcements already seen, so unseenCount comes separately and serves the
 * heading only. The strip shows whatever items contains, in the order given.
 */
type Props = {
  visible: boolean;
  items: readonly AnnouncementPopupItem[];
  initialId: string;
  unseenCount: number;
  brand: SchoolBrand | null;
  viewerIsParent: boolean;
  onOpen: (id: string) => void;
  onClose: () => void;
  onRemindLater: () => void;
};

/**
 * Used twice in useFading, for the animation and for the timer that swaps the content. Both must
 * keep the same length, or the swap would show before the fade has ended.
 */
const FADE_OUT_MS = 110;
const FADE_IN_MS = 200;
const EASING = Easing.out(Easing.quad);

/** The announcements not seen yet: one large, the others below it. */
export default function AnnouncementPopup({ visible, ...card }: Props) {
  const { t } = useTranslation();
  return (
    <Layer
      aria-label={t('annonces.popupNouvelle')}
      transparent
      animationType="fade"
      visible={visible}
      onRequestClose={card.onClose}
    >
      <View accessibilityViewIsModal style={styles.layer}>
        <Card {...card} />
      </View>
    </Layer>
  );
}

/** Changes what is shown while it cannot be seen. */
function useFading<Shown>(wanted: Shown) {
  // What is drawn lags behind what is wanted. The two are equal at rest and differ only during a
  // fade-out.
  const [shown, setShown] = useState(wanted);
  // Starts at 1, so the first content is there at once and does not fade in.
  const opacity = useSharedValue(1);
  useEffect(() => {
    // Reached after the swap, and also when the wanted value returns to the one still drawn. In
    // that second case the cleanup has stopped the timer, and this brings the half-faded content
    // back to full opacity.
    if (shown === wanted) {
      opacity.set(withTiming(1, { duration: FADE_IN_MS, easing: EASING }));
      return;
    }
    // With A drawn and B wanted, opacity falls for 110 ms, the timer then draws B, and the changed
    // state runs this effect again to fade in for 200 ms. The whole change takes about 310 ms.
    opacity.set(withTiming(0, { duration: FADE_OUT_MS, easing: EASING }));
    const timer = setTimeout(() => setShown(wanted), FADE_OUT_MS);
    // If C is wanted while A is still fading out for B, B's timer is dropped and B is never drawn.
    // Without this, the late timer would put B on the screen for a moment.
    return () => clearTimeout(timer);
  }, [wanted, shown, opacity]);
  // Reads the shared value inside the animated style, so the frames of a fade need no render of
  // the card.
  const fading = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return [shown, fading] as const;
}

/**
 * Lays out a fixed header, a scrolling middle and a fixed footer. Everything that must outlive a
 * change of the large announcement is kept here, because Hero is mounted anew for each id.
 */
function Card({
  items,
  initialId,
  unseenCount,
  brand,
  viewerIsParent,
  onOpen,
  onClose,
  onRemindLater,
}: Omit<Props, 'visible'>) {
  const { t } = useTranslation();
  const window = useWindowDimensions();
  // Leaves 16 on either side and stops growing at 440: a window of 390 gives 358, one of 1024
  // gives 440. The large picture gets this width less the 16 of padding on both sides.
  const width = Math.min(window.width - 32, 440);
  // Takes initialId as a starting value only. While the card stays mounted, a later change of that
  // prop does not move the choice.
  const [chosen, setChosen] = useState(initialId);
  // The strip marks the chosen id and so answers a press at once, while the large part uses
  // heroId, which changes after the fade-out.
  const [heroId, fading] = useFading(chosen);
  const [ratios, setRatios] = useState<Record<string, number>>({});
  // The first ratio known for a picture is kept, so a second load cannot change the height under
  // the reader. Returning the same object also spares a render. A ratio of 0 or NaN, as from 0 /
  // 0, becomes 16 / 9 because Hero divides by it.
  const measure = (uri: string, ratio: number) =>
    setRatios((now) => (uri in now ? now : { ...now, [uri]: ratio || 16 / 9 }));

  const arrival = useSharedValue(0);
  // The shared value keeps its identity between renders, so this runs once per mount and a change
  // of choice does not replay the arrival.
  useEffect(() => {
    arrival.set(withSpring(1, { damping: 18, stiffness: 220, mass: 0.9 }));
  }, [arrival]);
  // Goes from 94% to full size. The damping of 18 is below the critical value of about 28 (2 ×
  // √(220 × 0.9)), so the spring passes 1 slightly before it settles.
  const arriving = useAnimatedStyle(() => ({
    opacity: arrival.get(),
    transform: [{ scale: 0.94 + 0.06 * arrival.get() }],
  }));

  // An id that is not among the items falls back to the first one. With no items at all the card
  // draws nothing, and that return has to stay below the hooks so that their order is the same in
  // every render.
  const hero = items.find(({ id }) => id === heroId) ?? items[0];
  if (!hero) return null;
  return (
    <Animated.View style={[styles.card, { width, maxHeight: window.height * 0.88 }, arriving]}>
      <View style={styles.header}>
        <Avatar
          uri={brand?.logo_url}
          initials={schoolInitials(brand?.name ?? authorOf(hero, viewerIsParent, brand, t).name)}
          size={30}
          color={T.orange}
          fit="contain"
        />
        <Text accessibilityRole="header" numberOfLines={1} style={styles.heading}>
          {unseenCount > 1
            ? t('annonces.popupNouvelles', { n: unseenCount })
            : t('annonces.popupNouvelle')}
        </Text>
        <IconButton
          icon="close"
          label={t('common.close')}
          size={20}
          color={T.secondary}
          hitSlop={8}
          onPress={onClose}
          style={styles.close}
        />
      </View>
      <ScrollView bounces={false} style={styles.scroll} contentContainerStyle={styles.content}>
        <Animated.View style={[styles.hero, fading]}>
          <Hero
            key={hero.id}
            item={hero}
            author={authorOf(hero, viewerIsParent, brand, t).name}
            width={width - 32}
            ratios={ratios}
            onMeasure={measure}
            onOpen={() => onOpen(hero.id)}
          />
        </Animated.View>
        {items.length > 1 && (
          <View>
            <Text style={styles.caption}>{t('annonces.recentes')}</Text>
            <ScrollView
              horizontal
              showsHorizontalScrollIndicator={false}
              contentContainerStyle={styles.strip}
            >
              {items.map((item) => (
                <Thumb
                  key={item.id}
                  item={item}
                  selected={item.id === chosen}
                  onMeasure={measure}
                  onPress={() => setChosen(item.id)}
                />
              ))}
            </ScrollView>
          </View>
        )}
      </ScrollView>
      <View style={styles.footer}>
        <Button
          icon="time-outline"
          label={t('annonces.rappelerPlusTard')}
          color={T.bg}
          textColor={T.secondary}
          onPress={onRemindLater}
          style={styles.button}
        />
        <Button
          label={t('common.close')}
          color={T.bg}
          textColor={T.secondary}
          onPress={onClose}
          style={styles.button}
        />
      </View>
    </Animated.View>
  );
}

/**
 * Turns the flat author columns of an item into the nested shape that announcementAuthor takes.
 * Without a first name it passes null, even if a last name or role is there, and leaves the name
 * to that function.
 */
const authorOf = (
  { author_first_name, author_last_name, author_role }: AnnouncementPopupItem,
  ...reader: Reader
) =>
  announcementAuthor(
    author_first_name
      ? {
          first_name: author_first_name,
          last_name: author_last_name,
          role: { name: author_role },
        }
      : null,
    ...reader,
  );
/**
 * The parameters of announcementAuthor after the first. Taking them from the function itself means
 * that a change to its signature shows up as a type error where authorOf is called.
 */
type Reader = Parameters<typeof announcementAuthor> extends [unknown, ...infer Rest] ? Rest : never;

type Measured = { onMeasure: (uri: string, ratio: number) => void };
type HeroProps = Measured & {
  item: AnnouncementPopupItem;
  author: string;
  width: number;
  ratios: Record<string, number>;
  onOpen: () => void;
};

/**
 * The picture, the texts and the button below them all open the announcement; only the small
 * button over the picture enlarges it. Card gives this a key by id, so the enlarged state starts
 * closed for each announcement.
 */
function Hero({ item, author, width, ratios, onMeasure, onOpen }: HeroProps) {
  const { t } = useTranslation();
  const window = useWindowDimensions();
  const [enlarged, setEnlarged] = useState(false);
  const picture = announcementImage(item);
  const { color } = announcementStyle(item.announcement_type);
  // Undefined until some load has reported this picture, be it here or in the strip. The height is
  // then a guess.
  const ratio = picture && ratios[picture];
  // At a width of 326 and a window height of 800, a 4:3 picture gets 244.5, while a 3:4 one would
  // need about 435 and is held at 368. Before the ratio is known the height is about 202. Held at
  // 368, the 3:4 picture is drawn 276 wide, so its box shows at both sides.
  const height = ratio ? Math.min(width / ratio, window.height * 0.46) : width * 0.62;
  return (
    <>
      {picture ? (
        <View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={item.title}
            onPress={onOpen}
            style={[styles.box, { height }]}
          >
            <Image
              accessibilityLabel=""
              source={picture}
              contentFit="contain"
              onLoad={({ source }) => onMeasure(picture, source.width / source.height)}
              onError={() => onMeasure(picture, 16 / 9)}
              style={{ height, width: ratio ? Math.min(width, height * ratio) : width }}
            />
          </Pressable>
          <IconButton
            icon="expand-outline"
            label={t('annonces.agrandirImage')}
            size={16}
            color={T.card}
            hitSlop={8}
            onPress={() => setEnlarged(true)}
            style={styles.enlarge}
          />
          <PhotoViewer
            visible={enlarged}
            photos={[picture]}
            onClose={() => setEnlarged(false)}
            zoomable
          />
        </View>
      ) : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={item.title}
          onPress={onOpen}
          style={[styles.box, styles.noPicture, { backgroundColor: `${color}15` }]}
        >
          <Icon name="megaphone-outline" size={44} color={color} />
        </Pressable>
      )}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={item.title}
        onPress={onOpen}
        style={styles.texts}
      >
        <TypeChip type={item.announcement_type} classNames={item.class_names} />
        <WrittenText numberOfLines={3} style={styles.title}>
          {item.title}
        </WrittenText>
        {!!item.body && (
          <WrittenText numberOfLines={4} style={styles.body}>
            {item.body.replace(/\s+/g, ' ')}
          </WrittenText>
        )}
        <Text style={styles.meta}>{inLine(author, sinceText(item.created_at))}</Text>
      </Pressable>
      <AnimatedPress
        accessibilityRole="button"
        accessibilityLabel={item.title}
        onPress={onOpen}
        style={styles.read}
      >
        <Text style={styles.readText}>{t('annonces.lireAnnonce')}</Text>
        <Icon name="chevron-forward" size={18} color={T.card} />
      </AnimatedPress>
    </>
  );
}

type ThumbProps = Measured & {
  item: AnnouncementPopupItem;
  selected: boolean;
  onPress: () => void;
};

/**
 * All thumbnails are mounted with the card, so their loads can give the ratio of a picture before
 * it is chosen, and Hero then opens at its final height. A failed load reports nothing here; the
 * fallback ratio for that comes from Hero.
 */
function Thumb({ item, selected, onMeasure, onPress }: ThumbProps) {
  const picture = announcementImage(item);
  // Appending 15 to a six-digit hex colour sets its alpha to 21 / 255, about 8%. The tint
  // therefore needs colours written in that form.
  const { color } = announcementStyle(item.announcement_type);
  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={item.title}
      accessibilityState={{ selected }}
      scaleDown={0.94}
      onPress={onPress}
      style={styles.thumb}
    >
      <View style={[styles.square, { backgroundColor: `${color}15` }, selected && styles.framed]}>
        {picture ? (
          <Image
            accessibilityLabel=""
            source={picture}
            contentFit="cover"
            onLoad={({ source }) => onMeasure(picture, source.width / source.height)}
            style={StyleSheet.absoluteFill}
          />
        ) : (
          <Icon name="megaphone-outline" size={26} color={color} />
        )}
      </View>
      {!item.seen && <View style={styles.dot} />}
      <Text
        numberOfLines={2}
        maxFontSizeMultiplier={1.4}
        style={[styles.thumbTitle, selected && styles.thumbChosen]}
      >
        {item.title}
      </Text>
    </AnimatedPress>
  );
}

/**
 * The scroll style may shrink but not grow: a short card is only as tall as its content, and at
 * its maximum height the middle scrolls while header and footer stay. The dot is a sibling of the
 * square, whose hidden overflow would cut it off.
 */
const styles = StyleSheet.create({
  layer: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  card: { borderRadius: 24, overflow: 'hidden', backgroundColor: T.card },
  header: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 16, paddingBottom: 12 },
  heading: { flex: 1, fontSize: 17, fontWeight: '700', color: T.label },
  close: {
    width: 36,
    height: 36,
    borderRadius: 18,
    backgroundColor: T.bg,
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { paddingBottom: 12 },
  hero: { gap: 12, paddingHorizontal: 16 },
  box: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.bg,
  },
  noPicture: { height: 120 },
  enlarge: {
    position: 'absolute',
    end: 10,
    bottom: 10,
    width: 32,
    height: 32,
    borderRadius: 16,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  texts: { gap: 7 },
  title: { fontSize: 20, lineHeight: 26, fontWeight: '800', color: T.label },
  body: { fontSize: 15, lineHeight: 22, color: T.secondary },
  meta: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  read: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 50,
    paddingHorizontal: 16,
    borderRadius: R.cell,
    backgroundColor: T.blue,
  },
  readText: { flexShrink: 1, fontSize: 16, fontWeight: '600', color: T.card },
  caption: {
    paddingHorizontal: 16,
    paddingTop: 18,
    fontSize: 12,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  // Room for the dots that stand over the corners.
  strip: { gap: 10, paddingHorizontal: 16, paddingTop: 10 },
  thumb: { width: 72, gap: 5 },
  square: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    overflow: 'hidden',
  },
  framed: { borderWidth: 2.5, borderColor: T.blue },
  dot: {
    position: 'absolute',
    top: -4,
    end: -4,
    width: 14,
    height: 14,
    borderWidth: 2,
    borderColor: T.card,
    borderRadius: 7,
    backgroundColor: T.blue,
  },
  thumbTitle: { fontSize: 12, lineHeight: 16, color: ink(T.placeholder) },
  thumbChosen: { fontWeight: '600', color: T.label },
  footer: {
    flexDirection: 'row',
    gap: 10,
    padding: 12,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  button: { flex: 1, paddingHorizontal: 10 },
});
