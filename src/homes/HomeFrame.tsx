/*
 * Gives the homes their common page: a list whose header holds the logo, search, greeting, bell
 * and the home's own content. The search and the announcements lie beside the list, not in it. The
 * caller owns the load and the rows, which pass straight through to `LoadList`; only the open
 * state of the search is kept here. The greeting reads the profile and the clock itself, so it
 * needs no loaded day.
 */
import { type ComponentProps, type ReactElement, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ListRenderItem, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { localDay } from '@/data/day';
import { inWords } from '@/i18n/dates';
import { useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  AnnouncementPopupHost,
  Icon,
  type Load,
  LoadList,
  NorvelaLogo,
  SearchButton,
  SearchPalette,
  useNow,
  useOpen,
} from '@/ui';

/**
 * `Item` ties the rows to their renderer and key, so a home may mix kinds of row through a union.
 */
type Props<Item> = {
  /** Whose screens the search finds. */
  role: ComponentProps<typeof SearchPalette>['role'];
  /**
   * Only for the bell; 0 leaves out the badge.
   */
  unread: number;
  /**
   * `update` is not asked for, so a load without it fits. The frame itself uses `error`, to hide
   * the children, and `reload`, after an announcement has been seen.
   */
  load: Omit<Load<unknown>, 'update'>;
  /**
   * Undefined as long as there is no answer, unlike an empty list, which is one.
   */
  data: readonly Item[] | undefined;
  renderItem: ListRenderItem<Item>;
  keyExtractor: (item: Item) => string;
  skeleton: ReactNode;
  empty: ReactNode;
  onEndReached?: () => void;
  ListFooterComponent?: ReactElement;
  /** Between the greeting and the list. */
  children: ReactNode;
};

/** The page that every home fills: the greeting at once, the day below it once it is loaded. */
export function HomeFrame<Item>({ role, unread, children, ...list }: Props<Item>) {
  // The page has no navigation header here, so it keeps clear of the status bar itself.
  const { top } = useSafeAreaInsets();
  const [searching, setSearching] = useState(false);
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <LoadList
        {...list}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <>
            <View style={styles.row}>
              <NorvelaLogo size={28} />
              <SearchButton onPress={() => setSearching(true)} />
            </View>
            <View style={styles.row}>
              <Greeting />
              <Bell unread={unread} />
            </View>
            {/* A failed load leaves the page to its error. */}
            {list.load.error === null && children}
          </>
        }
      />
      <SearchPalette role={role} visible={searching} onClose={() => setSearching(false)} />
      {/* The parents' home has popups of its own, which wait for this one. */}
      {role !== 'parent' && <AnnouncementPopupHost onSeen={list.load.reload} />}
    </View>
  );
}

/**
 * Returns a text key, not the text. Hours 0 to 11 are morning, 12 to 17 afternoon and 18 to 23
 * evening: 11 still gives the first key, 12 the second, 18 the third.
 */
function greetingAt(hour: number) {
  if (hour < 12) return 'home.bonjour_matin';
  return hour < 18 ? 'home.bonjour_apresmidi' : 'home.bonsoir';
}

function Greeting() {
  const { t } = useTranslation();
  // Selects the name alone, so other changes in the session do not redraw the greeting.
  const firstName = useAuth((state) => state.profile?.first_name);
  const today = useNow(localDay);
  const greeting = useNow(() => greetingAt(new Date().getHours()));
  // `filter(Boolean)` drops a missing or empty first name, so that the greeting does not end in a
  // separator.
  return (
    <View style={styles.texts}>
      <Text style={styles.date}>{inWords(today, 'EEEE d MMMM').toUpperCase()}</Text>
      <Text accessibilityRole="header" numberOfLines={2} style={styles.greeting}>
        {[t(greeting), firstName].filter(Boolean).join(t('journal.listSeparator'))}
      </Text>
    </View>
  );
}

/** Leads to the notifications and counts the unread ones. */
export function Bell({ unread }: { unread: number }) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // 99 is written out and 100 becomes 99+, which keeps the badge narrow. The spoken label uses the
  // same text and leaves it out at 0.
  const count = unread > 99 ? '99+' : String(unread);
  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={`${t('profil.notifications')}${unread > 0 ? ` ${count}` : ''}`}
      hitSlop={4}
      scaleDown={0.9}
      onPress={() => openScreen('/notifications')}
      style={styles.bell}
    >
      <Icon name="notifications-outline" size={22} color={T.label} />
      {unread > 0 && (
        <View style={styles.badge}>
          <Text maxFontSizeMultiplier={1.2} style={styles.count}>
            {count}
          </Text>
        </View>
      )}
    </AnimatedPress>
  );
}

/**
 * The badge hangs 2 points over the bell's edge, and `end` moves it to the other side in
 * right-to-left languages. Its least width equals its height, 20, so one digit sits in a circle
 * while 99+ may widen it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 8, paddingBottom: 40 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 6,
  },
  texts: { flex: 1, gap: 2 },
  date: { fontSize: 13, fontWeight: '600', letterSpacing: 0.3, color: ink(T.placeholder) },
  greeting: { fontSize: 26, fontWeight: '800', letterSpacing: -0.4, color: T.label },
  bell: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
  },
  badge: {
    position: 'absolute',
    top: -2,
    end: -2,
    minWidth: 20,
    height: 20,
    paddingHorizontal: 5,
    borderRadius: R.icon + 3,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.red,
  },
  count: { fontSize: 11, fontWeight: '700', color: T.card },
});
