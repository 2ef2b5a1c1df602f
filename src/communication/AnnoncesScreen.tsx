/*
 * Shows the feed of announcements, filtered by type and read page by page. The chosen type is the
 * one piece of state: it marks the pressed filter and is part of what `usePages` depends on, so
 * choosing another starts a new feed. A press on a row leads to the announcement in full, and
 * everyone but parents also gets a button to write one.
 */
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type AnnouncementType, fetchAnnouncementFeed } from '@/data/announcements';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { ink, S, T } from '@/theme/tokens';
import {
  EmptyState,
  IconButton,
  LoadList,
  NextPage,
  SkeletonBox,
  TabHeader,
  useOpen,
  usePages,
  useSchoolBrand,
} from '@/ui';

import { ANNOUNCEMENT_TYPES } from './announcement';
import { AnnouncementRow } from './parts/AnnouncementRow';

/**
 * `Object.entries` gives its keys as plain strings, hence the cast back to the type. The filters
 * appear in the order in which `ANNOUNCEMENT_TYPES` lists its entries, and a type added there gets
 * its filter without a change here.
 */
const TYPES = Object.entries(ANNOUNCEMENT_TYPES).map(([id, { label, color }]) => ({
  id: id as AnnouncementType,
  label,
  color,
}));
/**
 * 'all' is no announcement type but a choice of this screen, placed before the others. `as const`
 * keeps its id literal, so that `setType` accepts the id of every filter.
 */
const FILTERS = [{ id: 'all', label: 'common.all', color: T.blue } as const, ...TYPES];

/**
 * Handed to `usePages` as the page size, which comes back as the `limit` of the fetch.
 */
const PAGE = 10;

/** What the school and the classes announce, for every role. */
export function AnnoncesScreen() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const openScreen = useOpen();
  const toParent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const school = useSchoolBrand();
  const [type, setType] = useState<AnnouncementType | 'all'>('all');
  // `type` stands in the dependencies because the fetch uses it: rows of one type must not be
  // continued with a page of another. `last` is the row after which the next page begins.
  const pages = usePages((limit, last) => fetchAnnouncementFeed(type, limit, last), [type], PAGE);
  // Stays the same function between renders as long as `openScreen` does, so a change of filter or
  // a new page does not give the rows a different `onOpen`.
  const open = useCallback(
    (id: string) => openScreen({ pathname: '/annonce-detail', params: { id } }),
    [openScreen],
  );

  // The top inset is added here as padding, which keeps the header clear of the status bar. The
  // filters stand outside the list, so they stay in place while it scrolls and remain usable when
  // it is loading or empty.
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <TabHeader title={t('annonces.title')}>
        {!toParent && (
          <IconButton
            icon="add"
            label={t('annonces.nouvelle')}
            size={26}
            color={T.card}
            onPress={() => openScreen('/annonce-new')}
            style={styles.add}
          />
        )}
      </TabHeader>
      <View style={styles.filters}>
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.row}
        >
          {FILTERS.map(({ id, label, color }) => (
            <Pressable
              key={id}
              accessibilityRole="button"
              accessibilityState={{ selected: id === type }}
              onPress={() => setType(id)}
              style={({ pressed }) => [
                styles.filter,
                id === type && { borderBottomColor: color },
                pressed && styles.pressed,
              ]}
            >
              <Text style={[styles.label, id === type && [styles.chosen, { color: ink(color) }]]}>
                {t(label)}
              </Text>
            </Pressable>
          ))}
        </ScrollView>
      </View>
      <LoadList
        load={pages.load}
        data={pages.rows}
        onEndReached={pages.loadMore}
        ListFooterComponent={<NextPage {...pages} />}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <AnnouncementRow announcement={item} toParent={toParent} school={school} onOpen={open} />
        )}
        initialNumToRender={4}
        skeleton={[0, 1, 2].map((row) => (
          <SkeletonBox key={row} height={210} borderRadius={16} style={styles.bone} />
        ))}
        empty={<EmptyState icon="newspaper-outline" title={t('common.noData')} />}
      />
    </View>
  );
}

/**
 * Each filter has a bottom border of 2.5 points that is transparent until chosen. Only its colour
 * changes then, so the label does not move. `flexGrow` on both the row and the filters spreads
 * them over the width when they are few or short; when they need more room, the row scrolls
 * sideways.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  add: {
    width: 44,
    height: 44,
    borderRadius: 22,
    backgroundColor: T.blue,
  },
  pressed: { opacity: 0.6 },
  filters: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  row: { flexGrow: 1, paddingHorizontal: 8 },
  filter: {
    flexGrow: 1,
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderBottomWidth: 2.5,
    borderBottomColor: 'transparent',
  },
  label: { fontSize: 15, color: ink(T.placeholder) },
  chosen: { fontWeight: '700' },
  bone: { marginHorizontal: 16, marginBottom: 14, width: 'auto' },
});
