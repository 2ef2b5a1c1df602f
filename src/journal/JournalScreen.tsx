import { useRouter } from 'expo-router';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { localDay } from '@/data/day';
import { isDirection, isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { F, R, T } from '@/theme/tokens';
import { AnimatedPress, EmptyState, Icon, LoadList, SkeletonTL, useLoad, useNow } from '@/ui';

import { fetchMyDay, timelineOf } from './journalDay';
import { ChildSearch } from './parts/ChildSearch';
import { EntryGrid } from './parts/EntryGrid';
import { TimelineRow } from './parts/TimelineRow';

/** The day's entries and the ways to add one. Parents find their own children's day. */
export function JournalScreen() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const router = useRouter();
  const role = useAuth(({ profile }) => profile?.role_name ?? '');
  const today = useNow(localDay);
  const day = useLoad(() => fetchMyDay(today), [today]);
  const entries = useMemo(() => day.data && timelineOf(day.data), [day.data]);

  const openEntry = useCallback(
    (id: string) => router.push({ pathname: '/journal-detail', params: { id } }),
    [router],
  );

  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <LoadList
        load={day}
        data={entries}
        keyExtractor={({ id }) => id}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <>
            <View style={styles.header}>
              <View style={styles.titles}>
                <Text style={styles.count}>
                  {entries ? t('home.todayEntries', { count: entries.length }) : t('common.today')}
                </Text>
                <Text accessibilityRole="header" style={styles.title}>
                  {t('journal.title')}
                </Text>
              </View>
              {!isParent(role) && (
                <AnimatedPress
                  accessibilityRole="button"
                  onPress={() =>
                    router.push(isDirection(role) ? '/directeur-a-apporter' : '/prof-a-apporter')
                  }
                  style={styles.supplies}
                >
                  <Icon name="cube-outline" size={18} color={T.purple} />
                  <Text style={styles.suppliesLabel}>{t('supply.title')}</Text>
                </AnimatedPress>
              )}
            </View>
            {/* A failed load leaves the page to its error. */}
            {day.error === null && (
              <>
                <ChildSearch
                  onOpen={({ id }) => router.push({ pathname: '/enfant', params: { id } })}
                />
                {!isParent(role) && (
                  <EntryGrid
                    onOpen={(type) =>
                      router.push(
                        type === 'nap'
                          ? '/sieste'
                          : { pathname: '/journal-form', params: { type } },
                      )
                    }
                  />
                )}
                <Text accessibilityRole="header" style={F.sectionTitle}>
                  {t('journal.historique')}
                </Text>
              </>
            )}
          </>
        }
        renderItem={({ item, index }) => (
          <TimelineRow
            record={item}
            first={index === 0}
            last={index === entries!.length - 1}
            onOpen={openEntry}
          />
        )}
        // Three screens ahead and behind: ten, as by default, would be most of a long day.
        windowSize={7}
        skeleton={
          <View style={styles.bones}>
            {[0, 1, 2, 3, 4].map((row) => (
              <SkeletonTL key={row} last={row === 4} />
            ))}
          </View>
        }
        empty={<EmptyState icon="book-outline" title={t('common.noData')} iconColor={T.indigo} />}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 8, paddingBottom: 32 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingBottom: 12,
  },
  titles: { flex: 1, gap: 2 },
  count: { fontSize: 13, fontWeight: '600', color: T.placeholder },
  title: { fontSize: 28, fontWeight: '800', letterSpacing: -0.4, color: T.label },
  supplies: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 44,
    paddingHorizontal: 14,
    borderRadius: 22,
    backgroundColor: T.card,
  },
  suppliesLabel: { fontSize: 14, fontWeight: '600', color: T.label },
  bones: {
    marginHorizontal: 16,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
});
