/*
 * Draws a screen with two views of the school's messages, switched by a pair of buttons: the
 * signed-in person's own inbox, and a list of conversation pairs across the school. The outer
 * component holds the inbox and the school-wide counts, because both buttons carry an unread badge
 * whichever view is open, and passes each to the view that needs it. The supervision view adds its
 * own paged list, narrowed by a search and an unread filter. Tapping a row in either view opens a
 * chat route with the people's details packed into string parameters.
 */
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { type ConversationPair, type InboxEntry, sidesOf } from '@/data/conversations';
import { countSchoolConversations, fetchSchoolConversations } from '@/data/messages';
import { type Answered, mapped } from '@/data/result';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  EmptyState,
  Icon,
  type Load,
  LoadList,
  NextPage,
  ScreenHeader,
  SearchField,
  SkeletonSec,
  useLoad,
  useOpen,
  usePages,
  useSettled,
  withHead,
  nameOf,
} from '@/ui';

import { ComposeButton } from './parts/ComposeButton';
import { countText, EntryRow, PairRow, RowSeparator } from './parts/ConversationRow';
import { useFaces } from './people';
import { useInbox, useIncoming } from './useInbox';

/**
 * Each id serves three ends: the value of the view state, the React key, and the key into the
 * unread counts. A view added here needs an entry in that object too.
 */
const VIEWS = [
  { id: 'mine', label: 'messagerie.mesConversations', icon: 'chatbubbles-outline' },
  { id: 'supervision', label: 'messagerie.supervision', icon: 'eye-outline' },
] as const;

/** The direction's own conversations, and everybody's. */
export function DirecteurMessagerieScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Lives only as long as the screen, so each new visit starts on the person's own conversations.
  const [view, setView] = useState<'mine' | 'supervision'>('mine');
  const inbox = useInbox();
  // Loaded here rather than in Supervision, so that the badge can show while the other view is
  // open. Being async, the loader turns a throw from getSchoolId into a rejected promise.
  const counts = useLoad(async () => countSchoolConversations(getSchoolId()), []);
  // Registered at this level, so that it stays in force when Supervision is unmounted.
  useIncoming(counts.reload);
  // Until the counts arrive supervision stands at 0, and since a badge needs more than 0, none is
  // drawn meanwhile.
  const unread = { mine: inbox.unread, supervision: counts.data?.unread ?? 0 };
  const compose = () => openScreen('/messagerie-nouveau');

  // Only the chosen view is mounted. Leaving Supervision therefore drops its search text, filter
  // and pages, while the inbox outlives the switch because its hook runs in this component.
  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={t('messagerie.dashboardTitle')}
        right={view === 'mine' && <ComposeButton color={T.purple} onPress={compose} />}
      />
      <View style={styles.views}>
        {VIEWS.map(({ id, label, icon }) => {
          const chosen = id === view;
          const color = chosen ? T.card : T.secondary;
          return (
            <Pressable
              key={id}
              accessibilityRole="button"
              accessibilityState={{ selected: chosen }}
              onPress={() => setView(id)}
              style={({ pressed }) => [
                styles.view,
                chosen && styles.chosen,
                pressed && styles.pressed,
              ]}
            >
              <Icon name={icon} size={17} color={color} />
              <Text maxFontSizeMultiplier={1.2} style={[styles.viewLabel, { color: ink(color) }]}>
                {t(label)}
              </Text>
              {unread[id] > 0 && (
                <Text maxFontSizeMultiplier={1.2} style={styles.count}>
                  {countText(unread[id])}
                </Text>
              )}
            </Pressable>
          );
        })}
      </View>
      {view === 'mine' ? (
        <Mine inbox={inbox} onCompose={compose} />
      ) : (
        <Supervision counts={counts} />
      )}
    </View>
  );
}

/**
 * The whole result of useInbox is handed down, so that the badge and the list read the same state.
 */
type MineProps = { inbox: ReturnType<typeof useInbox>; onCompose: () => void };

function Mine({ inbox, onCompose }: MineProps) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const meId = useAuth(({ profile }) => profile?.id ?? '');
  const faceOf = useFaces();
  const { rows, markOpened } = inbox;

  // Keeps its identity while openScreen and markOpened keep theirs, so rows are not handed a new
  // onOpen at each render.
  const open = useCallback(
    (entry: InboxEntry) => {
      // Route parameters travel as strings, so a null avatar or role becomes ''. The chat screen
      // reads '' as unknown: an entry with no role_name leads it to look the person up by
      // recipientId.
      openScreen({
        pathname: '/messagerie-chat',
        params: {
          recipientId: entry.user_id,
          recipientName: nameOf(entry),
          recipientAvatar: entry.avatar_url ?? '',
          recipientRole: entry.role_name ?? '',
        },
      });
      markOpened(entry);
    },
    [openScreen, markOpened],
  );

  return (
    <LoadList
      load={inbox.load}
      data={rows}
      onEndReached={inbox.loadMore}
      ListFooterComponent={<NextPage {...inbox} />}
      keyExtractor={({ user_id }) => user_id}
      renderItem={({ item }) => (
        <EntryRow entry={item} faceOf={faceOf} meId={meId} color={T.purple} onOpen={open} />
      )}
      ItemSeparatorComponent={RowSeparator}
      contentContainerStyle={styles.list}
      skeleton={<SkeletonSec cells={6} />}
      empty={
        <EmptyState
          icon="chatbubbles-outline"
          iconColor={T.purple}
          title={t('messagerie.emptyTitle')}
          subtitle={t('messagerie.emptyStaffCta')}
          ctaLabel={t('messagerie.newTitle')}
          onCta={onCompose}
        />
      }
    />
  );
}

/**
 * The parent's load is passed in, so that the filter counts here and the badge above cannot
 * disagree.
 */
type SupervisionProps = { counts: Load<Answered<typeof countSchoolConversations>> };

function Supervision({ counts }: SupervisionProps) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Left undefined when there is no profile, unlike in Mine, and passed on to sidesOf as it is.
  const meId = useAuth(({ profile }) => profile?.id);
  const [onlyUnread, setOnlyUnread] = useState(false);
  const [search, setSearch] = useState('');
  // The trimmed text is what settles, so typing a space after "ali" changes the field but not the
  // query, and asks for no new page.
  const query = useSettled(search.trim());
  // Both the search and the unread filter are applied by the fetch, not to the rows already
  // loaded, so they reach conversations on later pages. Each pair is given an id and a created_at,
  // copied from pair_id and last_message_at; the list below takes its keys from that id. The
  // dependencies name both filters, since a page fetched under one filter must not be continued
  // under another.
  const pairs = usePages(
    (limit, last) =>
      mapped(
        fetchSchoolConversations(getSchoolId(), { query, unread: onlyUnread, limit, last }),
        (page) =>
          page.map((pair) => ({ ...pair, id: pair.pair_id, created_at: pair.last_message_at })),
      ),
    [query, onlyUnread],
  );
  const { reload } = pairs.load;
  // Covers the list alone; the counts have their own registration in the parent.
  useIncoming(reload);
  const { data } = counts;

  const open = useCallback(
    (pair: ConversationPair) => {
      // A pair has no fixed order for this route, which wants the parent on one side and the other
      // person on the other. sidesOf decides that from the pair and the reader's id. Only the
      // other side's role is passed on.
      const { parent, other } = sidesOf(pair, meId);
      openScreen({
        pathname: '/directeur-messagerie-chat',
        params: {
          parentId: parent.id,
          parentName: nameOf(parent),
          parentAvatar: parent.avatar_url ?? '',
          otherId: other.id,
          otherName: nameOf(other),
          otherAvatar: other.avatar_url ?? '',
          otherRole: other.role_name ?? '',
        },
      });
    },
    [openScreen, meId],
  );

  // A search takes precedence over the unread filter: with "ali" typed and the filter on, the
  // title is the general one for no results. It tests the raw text, so it changes at once, before
  // the query settles.
  const emptyTitle = () => {
    if (search !== '') return t('common.empty');
    return t(onlyUnread ? 'messagerie.aucunNonLu' : 'messagerie.aucuneConversationEcole');
  };
  // The filters wait for the counts, and so do the rows, which are withheld until data is there.
  // The search field goes by the school's total, not by the rows found: with 2 conversations it is
  // absent, with 3 it appears, and it stays when a search finds only one. withHead joins both
  // loads into the one state the list shows.
  return (
    <>
      {data && (
        <View style={styles.filters}>
          {[
            { label: t('common.all'), count: data.total, value: false },
            { label: t('messagerie.nonLu'), count: data.unread, value: true },
          ].map(({ label, count, value }) => (
            <Pressable
              key={label}
              accessibilityRole="button"
              accessibilityState={{ selected: value === onlyUnread }}
              hitSlop={4}
              onPress={() => setOnlyUnread(value)}
              style={({ pressed }) => [
                styles.filter,
                value === onlyUnread && styles.chosen,
                pressed && styles.pressed,
              ]}
            >
              <Text style={[styles.filterLabel, value === onlyUnread && styles.chosenText]}>
                {inLine(label, count)}
              </Text>
            </Pressable>
          ))}
        </View>
      )}
      {(data?.total ?? 0) >= 3 && (
        <SearchField
          placeholder={t('common.search')}
          value={search}
          onChangeText={setSearch}
          boxStyle={styles.search}
        />
      )}
      <LoadList
        load={withHead(counts, pairs.load)}
        data={data && pairs.rows}
        onEndReached={pairs.loadMore}
        ListFooterComponent={<NextPage {...pairs} />}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <PairRow pair={item} onOpen={open} />}
        ItemSeparatorComponent={RowSeparator}
        contentContainerStyle={styles.list}
        skeleton={<SkeletonSec cells={6} />}
        empty={
          <EmptyState
            icon={search !== '' || onlyUnread ? 'search-outline' : 'chatbubbles-outline'}
            title={emptyTitle()}
          />
        }
      />
    </>
  );
}

/**
 * chosen and pressed are shared by the view buttons and the filter pills. In both style arrays
 * they come after the base style, and have to, since chosen replaces its backgroundColor.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  views: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingTop: 16 },
  view: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    minHeight: 44,
    paddingHorizontal: 4,
    paddingVertical: 6,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  chosen: { backgroundColor: T.purple },
  chosenText: { color: T.card },
  pressed: { opacity: 0.7 },
  viewLabel: { flexShrink: 1, fontSize: 14, fontWeight: '600', textAlign: 'center' },
  // Over the corner: beside the label there is no room for it.
  count: {
    position: 'absolute',
    top: -7,
    end: -3,
    minWidth: 20,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 10,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '700',
    textAlign: 'center',
    color: T.card,
    backgroundColor: T.red,
  },
  filters: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingTop: 10 },
  filter: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 18,
    backgroundColor: T.card,
  },
  filterLabel: { fontSize: 14, fontWeight: '600', color: T.secondary },
  search: { marginHorizontal: 16, marginTop: 10 },
  list: { paddingVertical: 10 },
});
