/*
 * Shows one announcement with its attachments and replies, and lets its author or the direction
 * edit or delete it. The article and the replies are two separate loads: the screen waits for the
 * article, while the replies fill the list below it on their own. Sending a reply reloads only the
 * replies, and each new thread marks the announcement as seen once more. `Actions` is independent
 * of both loads and needs just the id.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { announcementClassNames, announcementImage } from '@/data/announcementRecord';
import {
  deleteAnnouncement,
  fetchAnnouncementById,
  fetchAnnouncementRepliesWithAuthor,
  markAnnouncementsSeen,
} from '@/data/announcements';
import { errorText } from '@/data/errors';
import { openExternalUrl } from '@/device/links';
import { isDirection, isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { ink, R, S, T } from '@/theme/tokens';
import {
  AboveKeyboard,
  BottomSheet,
  Cell,
  ConfirmSheet,
  EmptyState,
  Icon,
  IconButton,
  type Load,
  LoadList,
  LoadStates,
  ScreenHeader,
  showToast,
  SkeletonBox,
  useLoad,
  useOpen,
  useSave,
  useSchoolBrand,
  withRest,
} from '@/ui';

import { type Announcement, attachmentName, listedAttachments } from './announcement';
import { Byline, TypeChip } from './parts/AnnouncementHead';
import { AttachmentRow } from './parts/AttachmentRow';
import { ReplyBar } from './parts/ReplyBar';
import { type Reply, ReplyRow } from './parts/ReplyRow';
import { WholePicture } from './parts/WholePicture';
import { WrittenPage, WrittenText } from './parts/WrittenText';

/**
 * `reply` set to '1' opens the screen with the reply bar focused; any other value, or none, does
 * not.
 */
type Params = { id?: string; reply?: string };

/** One announcement in full, with the replies to it. */
export function AnnonceDetailScreen() {
  const { t } = useTranslation();
  const { id = '', reply } = useLocalSearchParams<Params>();
  const article = useLoad(() => fetchAnnouncementById(id), [id]);
  const replies = useLoad(() => fetchAnnouncementRepliesWithAuthor(id), [id]);

  // Undefined until the article has come, so an announcement that fails to load or does not exist
  // is not marked as seen.
  const seen = article.data?.id;
  const thread = replies.data;
  // Again with each load of the replies: the bell tells of those that came meanwhile.
  useEffect(() => {
    // `thread` is not used in here but belongs to the dependencies: a reload gives a new list,
    // which runs this again. A failure is swallowed, as it concerns only the bell and not what is
    // being read; the next load of the replies tries again.
    if (seen) markAnnouncementsSeen([seen]).catch(() => {});
  }, [seen, thread]);

  // True for the author whatever the role, and for the direction with any announcement. `seen` is
  // asked for in the second case because a role alone would already show the menu before there is
  // an announcement to act on.
  const mayManage = useAuth(
    ({ profile }) =>
      !!profile &&
      (profile.id === article.data?.author_id || (!!seen && isDirection(profile.role_name))),
  );
  // `withRest` is given the two loads in both orders: article first for the screen as a whole,
  // replies first for the list inside it. The reply bar appears only where the announcement allows
  // comments, but existing replies are listed either way.
  return (
    <View style={styles.screen}>
      <ScreenHeader title="" right={mayManage && <Actions id={id} />} />
      <LoadStates
        load={withRest(article, replies)}
        skeleton={<Bones />}
        empty={<EmptyState icon="newspaper-outline" title={t('annonces.err_NOT_FOUND')} />}
      >
        {(announcement) => (
          <AboveKeyboard>
            <Article announcement={announcement} replies={withRest(replies, article)} />
            {announcement.allow_comments && (
              <ReplyBar
                announcementId={announcement.id}
                focused={reply === '1'}
                reload={replies.reload}
              />
            )}
          </AboveKeyboard>
        )}
      </LoadStates>
    </View>
  );
}

type ArticleProps = { announcement: Announcement; replies: Load<Reply[]> };

/**
 * Draws the article as the header of the list of replies, so that both scroll as one. The header
 * does not depend on the replies having come: only the heading of the thread waits for them, empty
 * until their number is known.
 */
function Article({ announcement, replies }: ArticleProps) {
  const { t } = useTranslation();
  const toParent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const school = useSchoolBrand();
  const { title, body, announcement_type, allow_comments } = announcement;
  // The address serves as the picture's key as well, so another picture mounts a new
  // `WholePicture` instead of reusing the state of the old one.
  const picture = announcementImage(announcement);
  // Their number stands in the heading, and with none the whole block is left out. Each address is
  // also the row's key, so the list must not hold the same one twice.
  const attachments = listedAttachments(announcement);
  // The text for an empty thread is given only where comments are allowed; elsewhere `empty` is
  // false and nothing is drawn there.
  return (
    <LoadList
      load={replies}
      data={replies.data}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <ReplyRow reply={item} />}
      contentContainerStyle={styles.content}
      ListHeaderComponent={
        <>
          {picture && <WholePicture key={picture} uri={picture} />}
          <View style={styles.article}>
            <TypeChip type={announcement_type} classNames={announcementClassNames(announcement)} />
            <WrittenText accessibilityRole="header" selectable style={styles.title}>
              {title}
            </WrittenText>
            <Byline announcement={announcement} toParent={toParent} school={school} size={36} />
            <View style={styles.divider} />
            <WrittenPage selectable style={styles.body}>
              {body}
            </WrittenPage>
            {attachments.length > 0 && (
              <View style={styles.attachments}>
                <View style={styles.heading}>
                  <Icon name="attach" size={16} color={T.placeholder} />
                  <Text accessibilityRole="header" style={styles.headingText}>
                    {`${t('annonces.piecesJointes')} (${attachments.length})`}
                  </Text>
                </View>
                {attachments.map((address) => (
                  <AttachmentRow
                    key={address}
                    name={attachmentName(address)}
                    onPress={() => openExternalUrl(address)}
                  />
                ))}
              </View>
            )}
            <View style={styles.divider} />
            <Text accessibilityRole="header" style={styles.thread}>
              {replies.data && t('annonces.reponses', { count: replies.data.length })}
            </Text>
          </View>
        </>
      }
      skeleton={<SkeletonBox height={44} borderRadius={R.cell} style={styles.bone} />}
      empty={allow_comments && <Text style={styles.none}>{t('common.noData')}</Text>}
    />
  );
}

/** For the author and the direction. */
function Actions({ id }: { id: string }) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // One value for both sheets, so at most one is open. Choosing deletion goes from 'actions' to
  // 'removal' in a single step, without a moment in which both are shown.
  const [open, setOpen] = useState<'actions' | 'removal' | null>(null);
  const close = () => setOpen(null);
  const removal = useSave({ message: `${t('common.delete')} ✓`, leaveAfter: 0 });

  // Runs only from the confirmation sheet, whose `loading` follows the state of this save.
  const remove = () =>
    removal.save(async () => {
      const answer = await deleteAnnouncement(id);
      // Comes after the answer, so the confirmation stays open and shows its progress while the
      // deletion runs. It closes on failure, too, and trying again means opening the menu anew.
      close();
      // With the sheet closed, a toast is what tells of the failure. The answer is still returned,
      // so that `save` can tell a deletion that failed from one that succeeded.
      if (answer.error !== null) showToast(errorText(answer.error), 'error');
      return answer;
    });

  // The menu button is disabled once the deletion is saved, so a deleted announcement cannot be
  // opened for editing or deleted again while the screen is still there.
  return (
    <>
      <IconButton
        icon="ellipsis-horizontal"
        label={t('annonces.actions')}
        disabled={removal.state === 'saved'}
        onPress={() => setOpen('actions')}
      />
      <BottomSheet visible={open === 'actions'} onClose={close} title={t('annonces.actions')}>
        <Cell
          icon="create-outline"
          iconColor={T.blue}
          title={t('enfant.modifier')}
          onPress={() => {
            // Closed first, because this screen may stay mounted under the form and would
            // otherwise still show the sheet on the way back.
            close();
            // `editId` is what makes the form screen change this announcement instead of starting
            // a new one.
            openScreen({ pathname: '/annonce-new', params: { editId: id } });
          }}
        />
        <Cell
          icon="trash-outline"
          iconColor={T.red}
          title={t('common.delete')}
          red
          chevron={false}
          last
          onPress={() => setOpen('removal')}
        />
      </BottomSheet>
      <ConfirmSheet
        visible={open === 'removal'}
        onClose={close}
        title={t('common.delete')}
        message={t('annonces.confirmDelete')}
        confirmLabel={t('common.delete')}
        cancelLabel={t('common.cancel')}
        loading={removal.state === 'saving'}
        onConfirm={remove}
      />
    </>
  );
}

/**
 * Takes the shape of the article while it loads: it shares the `article` style for its margins and
 * gaps, and its round box has the 36 points that `Byline` is given as its size.
 */
const Bones = () => (
  <View style={styles.article}>
    <SkeletonBox width={90} height={26} borderRadius={10} />
    <SkeletonBox width="85%" height={28} />
    <View style={styles.byline}>
      <SkeletonBox width={36} height={36} borderRadius={18} />
      <SkeletonBox width="45%" height={14} />
    </View>
    {[0, 1, 2, 3].map((line) => (
      <SkeletonBox key={line} height={16} />
    ))}
  </View>
);

/**
 * `thread` has a minimum height because its text is empty until the replies have come. Without it,
 * the heading would grow on their arrival and push down what is drawn below.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 0, paddingBottom: 24 },
  article: { gap: 14, paddingHorizontal: 16, paddingTop: 18 },
  title: { fontSize: 25, lineHeight: 32, fontWeight: '800', letterSpacing: -0.3, color: T.label },
  body: { fontSize: 17, lineHeight: 26, color: T.label },
  divider: { height: S.separator, marginVertical: 2, backgroundColor: T.g4 },
  attachments: { gap: 8, marginTop: 6 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  headingText: {
    flexShrink: 1,
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  thread: { minHeight: 24, fontSize: 17, fontWeight: '700', color: T.label },
  none: { paddingHorizontal: 16, paddingTop: 12, fontSize: 15, color: ink(T.placeholder) },
  bone: { marginHorizontal: 16, marginTop: 12, width: 'auto' },
  byline: { flexDirection: 'row', alignItems: 'center', gap: 10 },
});
