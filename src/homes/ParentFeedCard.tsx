/*
 * Draws one card of a parent's feed, choosing by its kind between an announcement post, a photo
 * post and a block of journal rows. The memoised outer component spreads the card's fields and the
 * remaining props into the component for that kind, which works out the texts, author and picture.
 * Presses go back to the caller as ids; nothing here navigates.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';

import { toParentKid } from '@/children/parentKids';
import { announcementAuthor } from '@/communication/announcement';
import { announcementClassNames, announcementImage } from '@/data/announcementRecord';
import type { RecordWithStudent } from '@/data/journal';
import type { SchoolBrand } from '@/data/school';
import type { Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { PhotoPostCard } from '@/journal/PhotoPostCard';
import { hourMinute, journalDetailLine, journalIcon, journalTitle } from '@/journal/vocabulary';
import { R, T } from '@/theme/tokens';
import { AnnouncementPostCard, Avatar, initialsOf, TL } from '@/ui';

import type { Announcement } from './parentDay';
import type { FeedCard } from './parentFeed';

type Props = {
  card: FeedCard<RecordWithStudent, Announcement>;
  /**
   * The family's children: their number decides whether rows carry a name, and a photo's child is
   * looked up among them.
   */
  kids: readonly Student[];
  school: SchoolBrand | null;
  onOpenRecord: (recordId: string) => void;
  /**
   * reply is true when the reply action was pressed; ParentHome turns it into a route parameter.
   */
  onOpenAnnouncement: (announcementId: string, reply?: boolean) => void;
};

/** One piece of the family's day: a photo, an announcement, or the entries between them. */
export const ParentFeedCard = memo(function ParentFeedCard({ card, ...rest }: Props) {
  // It keeps its own distance.
  if (card.kind === 'announcement') return <AnnouncementCard {...card} {...rest} />;
  return (
    <View style={styles.place}>
      {card.kind === 'photo' && <PhotoCard {...card} {...rest} />}
      {card.kind === 'rows' && <RowsCard {...card} {...rest} />}
    </View>
  );
});

/**
 * The props for one kind of card: the shared ones plus the fields of the matching union member,
 * laid flat. Card<'photo'>, for example, has record beside kids and onOpenRecord, so the component
 * needn't narrow the kind again.
 */
type Card<Kind extends Props['card']['kind']> = Omit<Props, 'card'> &
  Extract<Props['card'], { kind: Kind }>;

/**
 * With a single child the name would say nothing new, so inLine gets false instead of it. The rows
 * touch each other, and the card's hidden overflow clips them to its rounded corners.
 */
function RowsCard({ rows, kids, onOpenRecord }: Card<'rows'>) {
  const { t } = useTranslation();
  return (
    <View style={styles.rows}>
      {rows.map((record, index) => (
        <Pressable
          key={record.id}
          accessibilityRole="button"
          onPress={() => onOpenRecord(record.id)}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <TL
            time={hourMinute(record.time)}
            title={inLine(journalTitle(record, t), kids.length > 1 && record.student.first_name)}
            detail={journalDetailLine(record, t)}
            last={index === rows.length - 1}
            {...journalIcon(record)}
          />
        </Pressable>
      ))}
    </View>
  );
}

function PhotoCard({ record, kids, onOpenRecord }: Card<'photo'>) {
  const { t } = useTranslation();
  // Undefined when the record's student is not among the kids. The initials and the name come from
  // the record itself, so only the picture and the class label are missing then.
  const child = kids.find(({ id }) => id === record.student_id);
  return (
    <PhotoPostCard
      rec={record}
      onPress={() => onOpenRecord(record.id)}
      author={{
        avatar: (
          <Avatar
            uri={child?.photo_url}
            initials={initialsOf(record.student)}
            size={34}
            borderRadius={17}
            color={T.indigo}
          />
        ),
        title: inLine(record.student.first_name, t('journal.photo')),
        subtitle: inLine(child && toParentKid(child).classLabel, hourMinute(record.time)),
      }}
    />
  );
}

function AnnouncementCard({
  announcement,
  time,
  school,
  onOpenAnnouncement,
}: Card<'announcement'>) {
  const { t } = useTranslation();
  const { id, title, body, announcement_type, allow_comments, replies } = announcement;
  const author = announcementAuthor(announcement.author, true, school, t);
  const classes = announcementClassNames(announcement);
  // No classes means the whole school, one or two are named, and three or more are only counted,
  // which keeps the label short.
  const scope = () => {
    if (classes.length === 0) return t('home.annToutEcole');
    if (classes.length > 2) return t('annonces.nClasses', { n: classes.length });
    return inLine(t('annonces.classe'), classes.join(t('journal.listSeparator')));
  };
  // The reply count sits in the first element of replies, and an empty list counts as 0. A null
  // onReply stands for an announcement that takes no comments.
  return (
    <AnnouncementPostCard
      authorName={author.name}
      authorAvatarUrl={author.picture}
      authorInitials={author.initials}
      authorIsSchool={author.isSchool}
      scopeLabel={scope()}
      scopeIsClass={classes.length > 0}
      time={time}
      urgent={announcement_type === 'urgence'}
      title={title}
      body={body}
      photoUrl={announcementImage(announcement)}
      replies={replies[0]?.count ?? 0}
      onOpen={() => onOpenAnnouncement(id)}
      onReply={allow_comments ? () => onOpenAnnouncement(id, true) : null}
    />
  );
}

const styles = StyleSheet.create({
  place: { marginHorizontal: 16, marginBottom: 10 },
  rows: { borderRadius: R.card, overflow: 'hidden', backgroundColor: T.card },
  pressed: { opacity: 0.6 },
});
