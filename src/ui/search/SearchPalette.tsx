/*
 * A full-screen palette that searches the entries a role may use and opens the chosen one. The
 * engine is built from role, language and billing visibility; the engine, the query and the recent
 * ids together give the sections of the list. Each opening, told apart by user, empties the query,
 * reads that user's recents and focuses the field a little later. A choice is stored as recent,
 * closes the palette and opens its screen.
 */
import type { Href } from 'expo-router';
import { type ComponentRef, useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, SectionList, StyleSheet, Text, TextInput, View } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isRTL } from '@/device/direction';
import { useAuth } from '@/session/useAuth';
import { useSideInset } from '@/theme/insets';
import { ink, R, T } from '@/theme/tokens';

import { DISMISS } from '../AboveKeyboard';
import { AnimatedPress } from '../AnimatedPress';
import { useKeyboardHeight } from '../BottomSheet';
import { EmptyState } from '../EmptyState';
import { Icon } from '../Icon';
import { IconTile } from '../IconTile';
import { Layer } from '../Layer';
import { useOpened } from '../layers';
import { SearchField } from '../SearchField';
import { useOpen } from '../useOpen';
import { clearRecents, getRecents, pushRecent } from './recents';
import { buildSearchEngine, searchSections } from './searchEngine';
import type { SearchEntry, SearchRole } from './searchIndex';

type Props = {
  visible: boolean;
  onClose: () => void;
  role: SearchRole;
  /** False when the school is known to show its parents no money. */
  billingVisible?: boolean;
};

/**
 * In milliseconds, counted from the effect that follows the opening.
 */
const FOCUS_AFTER_MS = 120;

/** Finds any screen or task that the role may use, and opens it. */
export default function SearchPalette({ visible, onClose, role, billingVisible }: Props) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const openScreen = useOpen();
  const insets = useSafeAreaInsets();
  const side = useSideInset();
  const keyboard = useKeyboardHeight();
  const lessMotion = useReducedMotion();
  const shown = useOpened(visible);
  const userId = useAuth((state) => state.profile?.id ?? '');

  const input = useRef<ComponentRef<typeof TextInput>>(null);
  const [query, setQuery] = useState('');
  // Ids as stored for the user, not entries; `searchSections` gets them along with the engine.
  const [recents, setRecents] = useState<readonly string[]>([]);
  // `t` changes with the language, whose titles are searched.
  const engine = useMemo(
    () => buildSearchEngine(role, t, billingVisible),
    [role, t, billingVisible],
  );
  const sections = useMemo(
    () => searchSections(engine, role, query, recents),
    [engine, role, query, recents],
  );

  // While drawing, so that the last query is not seen when the palette opens again.
  const opening = visible ? userId : null;
  // The user for whom the palette was last drawn open, or null while it is closed. A change of
  // user while it is open therefore counts as a new opening.
  const [opened, setOpened] = useState<string | null>(null);
  // Storing `opening` ends the repetition: the next pass finds both equal. The query is emptied on
  // opening and left alone on closing.
  if (opening !== opened) {
    setOpened(opening);
    if (opening !== null) setQuery('');
  }
  useEffect(() => {
    // Compared with null, which stands for closed.
    if (opening === null) return;
    // Read at each opening, so choices stored since the last time show up.
    getRecents(opening).then(setRecents);
    const focusing = setTimeout(() => input.current?.focus(), FOCUS_AFTER_MS);
    // Closing within the delay cancels the focus, so the keyboard does not come up for a palette
    // that is gone.
    return () => clearTimeout(focusing);
  }, [opening]);

  const choose = ({ id, route, params }: SearchEntry) => {
    // The list that comes back replaces the state, so the choice is among the recents without
    // another read. Closing and opening the screen do not wait for it.
    pushRecent(userId, id).then(setRecents);
    onClose();
    // Entries without `params` are opened by their bare route. The cast is for the type checker
    // and checks nothing at run time.
    openScreen((params ? { pathname: route, params } : route) as Href);
  };

  // The app's direction is the phone's; in Arabic the palette runs from right to left on any phone.
  const turned = language === 'ar' && !isRTL;
  // False when nothing is to be turned, which React Native skips in a style list. On a phone that
  // already runs from right to left, rows are mirrored by the system, and reversing them here
  // would undo that.
  const row = turned && styles.turned;
  const text = turned && styles.right;

  // The empty state needs a query that is not blank; with a blank one the list is drawn even
  // without sections. The keyboard's height is padding on the whole screen, so the last rows stay
  // reachable above it. Taps are handled with the keyboard up, so one press on a row is enough.
  // 'recents' and 'suggestions' have texts of their own, while other section keys are looked up
  // among the groups.
  return (
    <Layer
      animationType={lessMotion ? 'none' : 'fade'}
      aria-label={t('search.placeholder')}
      visible={shown}
      onRequestClose={onClose}
    >
      <View
        style={[
          styles.screen,
          { paddingTop: insets.top + 8, paddingBottom: keyboard, paddingHorizontal: side },
        ]}
      >
        <View style={[styles.top, row]}>
          <SearchField
            ref={input}
            placeholder={t('search.placeholder')}
            submitBehavior="submit"
            value={query}
            onChangeText={setQuery}
            style={text}
            boxStyle={[styles.box, row]}
          />
          <Pressable
            accessibilityRole="button"
            hitSlop={12}
            onPress={onClose}
            style={({ pressed }) => pressed && styles.pressed}
          >
            <Text style={styles.link}>{t('search.cancel')}</Text>
          </Pressable>
        </View>
        {query.trim() !== '' && sections.length === 0 ? (
          <EmptyState
            icon="search-outline"
            title={t('search.empty')}
            subtitle={t('search.emptyHint')}
          />
        ) : (
          <SectionList
            sections={sections}
            keyExtractor={(item) => item.entry.id}
            keyboardShouldPersistTaps="handled"
            keyboardDismissMode={DISMISS}
            stickySectionHeadersEnabled={false}
            contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}
            renderSectionHeader={({ section: { key } }) => (
              <View style={[styles.header, row]}>
                <Text accessibilityRole="header" style={[styles.sectionTitle, text]}>
                  {key === 'recents' || key === 'suggestions'
                    ? t(`search.${key}`)
                    : t(`search.groups.${key}`)}
                </Text>
                {key === 'recents' && (
                  <Pressable
                    accessibilityRole="button"
                    hitSlop={14}
                    onPress={() => {
                      // The stored list is cleared without waiting, and the state is emptied
                      // beside it so that the section goes at once.
                      clearRecents(userId);
                      setRecents([]);
                    }}
                    style={({ pressed }) => pressed && styles.pressed}
                  >
                    <Text style={styles.clear}>{t('search.clear')}</Text>
                  </Pressable>
                )}
              </View>
            )}
            renderItem={({ item: { entry, title } }) => (
              <AnimatedPress
                accessibilityRole="button"
                accessibilityLabel={title}
                onPress={() => choose(entry)}
                style={[styles.row, row]}
              >
                <IconTile icon={entry.icon} color={entry.color} size={34} />
                <Text numberOfLines={1} style={[styles.title, text]}>
                  {title}
                </Text>
                <Icon name={turned ? 'chevron-back' : 'chevron-forward'} size={16} color={T.g3} />
              </AnimatedPress>
            )}
          />
        )}
      </View>
    </Layer>
  );
}

/**
 * `turned` and `right` have to come after the row and text styles in a list, as the later style
 * wins.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  turned: { flexDirection: 'row-reverse' },
  right: { textAlign: 'right' },
  top: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingBottom: 8,
  },
  box: { flex: 1 },
  pressed: { opacity: 0.5 },
  link: { fontSize: 16, color: ink(T.blue) },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingTop: 18,
    paddingBottom: 8,
  },
  sectionTitle: {
    flex: 1,
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  clear: { fontSize: 14, color: ink(T.blue) },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    marginHorizontal: 16,
    marginBottom: 6,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  title: { flex: 1, fontSize: 16, lineHeight: 24, color: T.label },
});
