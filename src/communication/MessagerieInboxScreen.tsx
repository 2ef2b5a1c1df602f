/*
 * Lists the signed-in person's conversations, either as a screen of its own or inside a tab. The
 * search text settles into a query that useInbox takes, and the rows it returns feed the list,
 * with further pages loaded at its end. Opening a row goes to the chat and marks the entry as
 * opened. Whether a new message may be started depends on the person's role and the messaging
 * switches.
 */
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isParent } from '@/session/roles';
import type { InboxEntry } from '@/data/conversations';
import { useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  LoadList,
  NextPage,
  ScreenHeader,
  SearchField,
  SkeletonSec,
  TabHeader,
  useOpen,
  useSettled,
} from '@/ui';

import { ComposeButton } from './parts/ComposeButton';
import { EntryRow, RowSeparator } from './parts/ConversationRow';
import { useFaces } from './people';
import { useInbox } from './useInbox';

/**
 * The number of rows in the unsearched list from which the search field is shown.
 */
const WORTH_SEARCHING = 3;

/** The signed-in person's conversations, the latest first. */
export function MessagerieInboxScreen({ tab = false }) {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const openScreen = useOpen();
  const meId = useAuth(({ profile }) => profile?.id ?? '');
  const parent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const { parentToDirector, parentToTeacher } = useAuth(({ msgConfig }) => msgConfig);
  // The switches bind parents alone. A parent with both off gets neither the pen nor the button in
  // the empty list; one switch on is enough for both.
  const mayCompose = !parent || parentToDirector || parentToTeacher;
  const faceOf = useFaces();
  const [search, setSearch] = useState('');
  const query = useSettled(search.trim());
  const inbox = useInbox(query);
  const { rows, markOpened } = inbox;
  // Told by the whole list alone: a search may find less.
  const [many, setMany] = useState(false);
  const isMany = (rows?.length ?? 0) >= WORTH_SEARCHING;
  // State set while rendering: React renders again at once, and the many !== isMany test ends the
  // loop. With 5 rows many becomes true; a search that then finds 1 row leaves it alone because
  // query is not '', so the field stays.
  if (rows && query === '' && many !== isMany) setMany(isMany);

  const compose = () => openScreen('/messagerie-nouveau');
  const open = useCallback(
    (entry: InboxEntry) => {
      // Passes on the name and picture as faceOf gives them, so the chat receives what the row was
      // drawn from.
      const { name, uri } = faceOf(entry);
      openScreen({
        pathname: '/messagerie-chat',
        params: {
          recipientId: entry.user_id,
          recipientName: name,
          recipientAvatar: uri ?? '',
          recipientRole: entry.role_name ?? '',
        },
      });
      markOpened(entry);
    },
    [openScreen, faceOf, markOpened],
  );

  // Three unread add " (3)" to the title; none adds nothing.
  const title = t('messagerie.title') + (inbox.unread > 0 ? ` (${inbox.unread})` : '');
  const pen = mayCompose && <ComposeButton onPress={compose} />;
  // The top inset is added only in the tab form. In the empty list the raw search text decides, so
  // a search without results doesn't invite the person to write a first message.
  return (
    <View style={[styles.screen, tab && { paddingTop: top }]}>
      {tab ? (
        <TabHeader title={title}>{pen}</TabHeader>
      ) : (
        <ScreenHeader title={title} right={pen} />
      )}
      {(many || search !== '') && (
        <SearchField
          placeholder={t('common.search')}
          value={search}
          onChangeText={setSearch}
          boxStyle={styles.search}
        />
      )}
      <LoadList
        load={inbox.load}
        data={rows}
        onEndReached={inbox.loadMore}
        ListFooterComponent={<NextPage {...inbox} />}
        keyExtractor={({ user_id }) => user_id}
        renderItem={({ item }) => (
          <EntryRow entry={item} faceOf={faceOf} meId={meId} onOpen={open} />
        )}
        ItemSeparatorComponent={RowSeparator}
        contentContainerStyle={styles.list}
        skeleton={<SkeletonSec cells={5} />}
        empty={
          search !== '' ? (
            <EmptyState icon="search-outline" title={t('common.empty')} />
          ) : (
            <EmptyState
              icon="chatbubbles-outline"
              iconColor={T.blue}
              title={t('messagerie.emptyTitle')}
              subtitle={t(parent ? 'messagerie.emptyParentCta' : 'messagerie.emptyStaffCta')}
              ctaLabel={mayCompose ? t('messagerie.newTitle') : undefined}
              onCta={compose}
            />
          )
        }
      />
    </View>
  );
}

/** The same as one of the parents' tabs. */
export const MessagerieTab = () => <MessagerieInboxScreen tab />;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  search: { marginHorizontal: 16, marginTop: 16 },
  list: { paddingVertical: 10 },
});
