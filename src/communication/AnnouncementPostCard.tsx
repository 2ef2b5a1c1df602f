/*
 * Draws an announcement as a card in a feed: author, scope and badge on top, then title, text and
 * an optional picture, with a row of actions below. Data and callbacks all come from the props;
 * the one thing it remembers is whether a long text has been unfolded. Pressing the post and
 * pressing the first action both call onOpen, while unfolding stays within the card.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, S, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, Icon, type IconName } from '@/ui';

import { WrittenPage, WrittenText } from './parts/WrittenText';

type Props = {
  authorName: string;
  authorAvatarUrl?: string | null;
  authorInitials: string;
  /** The picture is a logo. */
  authorIsSchool: boolean;
  /**
   * Shown as given. The flag beside it changes the look only, turning the plain label into a
   * tinted one for a class.
   */
  scopeLabel: string;
  scopeIsClass: boolean;
  /**
   * Ready-made text: the card does not work out or refresh it as time passes.
   */
  time: string;
  urgent: boolean;
  title: string;
  body: string;
  photoUrl?: string | null;
  /**
   * Shown after the reply label when above 0, so it goes unseen when onReply is null.
   */
  replies: number;
  /** Null where nobody may reply. */
  onReply: (() => void) | null;
  onOpen: () => void;
};

/**
 * The longest text shown whole, counted in code points: 140 are shown in full, while 141 are cut
 * to 140, trimmed at the end and followed by an ellipsis and the link.
 */
const EXCERPT = 140;

/** An announcement as a post among the news of the day. */
export default function AnnouncementPostCard({
  authorName,
  authorAvatarUrl,
  authorInitials,
  authorIsSchool,
  scopeLabel,
  scopeIsClass,
  time,
  urgent,
  title,
  body,
  photoUrl,
  replies,
  onReply,
  onOpen,
}: Props) {
  const { t } = useTranslation();
  // Goes one way only: the link that sets it disappears with the cut text. The state belongs to
  // the mounted card, so a card mounted again starts folded.
  const [expanded, setExpanded] = useState(false);
  // Not cut within an emoji.
  const characters = [...body];
  // Colour, icon and label are chosen together so that they cannot disagree. The same colour is
  // used three ways: plain for the icon, through ink for the label, and with 15 appended for the
  // background, which gives a six-digit hex colour an alpha of about 8%.
  const badge = urgent
    ? ({ color: T.red, icon: 'alert-circle-outline', label: t('annonces.urgent') } as const)
    : ({ color: T.orange, icon: 'megaphone-outline', label: t('home.annBadge') } as const);
  // The actions are a sibling of the pressable post, not a child, so pressing one neither shrinks
  // the post nor counts as a press on it. The link to unfold does lie inside the post and has its
  // own press handler, which takes the touch before the post.
  return (
    <View style={styles.card}>
      <AnimatedPress
        accessibilityRole="button"
        accessibilityLabel={`${t('home.annBadge')} · ${title}`}
        scaleDown={0.99}
        onPress={onOpen}
        style={styles.post}
      >
        <View style={styles.head}>
          <Avatar
            uri={authorAvatarUrl}
            initials={authorInitials}
            size={36}
            color={T.orange}
            borderRadius={10}
            fit={authorIsSchool ? 'contain' : 'cover'}
          />
          <View style={styles.texts}>
            <Text numberOfLines={1} style={styles.author}>
              {authorName}
            </Text>
            <View style={styles.scopeRow}>
              <Text numberOfLines={1} style={[styles.scope, scopeIsClass && styles.classScope]}>
                {scopeLabel}
              </Text>
              <Text style={styles.time}>·</Text>
              <Text style={styles.time}>{time}</Text>
            </View>
          </View>
          <View style={[styles.badge, { backgroundColor: `${badge.color}15` }]}>
            <Icon name={badge.icon} size={13} color={badge.color} />
            <Text style={[styles.badgeText, { color: ink(badge.color) }]}>{badge.label}</Text>
          </View>
        </View>
        <WrittenText style={styles.title}>{title}</WrittenText>
        {expanded || characters.length <= EXCERPT ? (
          <WrittenPage style={styles.body}>{body}</WrittenPage>
        ) : (
          <WrittenText
            style={styles.body}
            end={
              <Text accessibilityRole="link" onPress={() => setExpanded(true)} style={styles.more}>
                {t('home.annVoirPlus')}
              </Text>
            }
          >
            {`${characters.slice(0, EXCERPT).join('').trimEnd()}… `}
          </WrittenText>
        )}
        {photoUrl && (
          <Image
            accessibilityLabel=""
            source={photoUrl}
            contentFit="cover"
            transition={120}
            style={styles.photo}
          />
        )}
      </AnimatedPress>
      <View style={styles.actions}>
        <Action icon="book-outline" label={t('home.annLire')} onPress={onOpen} />
        {onReply && (
          <>
            <View style={styles.line} />
            <Action
              icon="chatbubble-outline"
              label={`${t('home.annRepondre')}${replies > 0 ? ` · ${replies}` : ''}`}
              onPress={onReply}
            />
          </>
        )}
      </View>
    </View>
  );
}

/**
 * The label is the finished text, with any reply count already in it, and it is the only text in
 * the button.
 */
type ActionProps = { icon: IconName; label: string; onPress: () => void };

/**
 * Each action takes an equal share of the row. When replies are not allowed, the one that is left
 * fills the whole width.
 */
const Action = ({ icon, label, onPress }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.action, pressed && styles.pressed]}
  >
    <Icon name={icon} size={18} color={T.blue} />
    <Text style={styles.actionText}>{label}</Text>
  </Pressable>
);

/**
 * The card clips its content to the rounded corners, so the action row needs no radius of its own.
 * The scope may shrink and is cut to one line, which keeps the time beside it visible when a label
 * is long.
 */
const styles = StyleSheet.create({
  card: {
    marginHorizontal: 16,
    marginBottom: 10,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  post: { gap: 8, padding: 14 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, gap: 2 },
  author: { fontSize: 15, fontWeight: '700', color: T.label },
  scopeRow: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  scope: { flexShrink: 1, fontSize: 13, color: ink(T.placeholder) },
  classScope: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 7,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
    color: ink(T.indigo),
    backgroundColor: `${T.indigo}15`,
  },
  time: { fontSize: 13, fontVariant: ['tabular-nums'], color: ink(T.placeholder) },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 9,
  },
  badgeText: { fontSize: 12, fontWeight: '700' },
  title: { fontSize: 17, lineHeight: 23, fontWeight: '700', color: T.label },
  body: { fontSize: 15, lineHeight: 22, color: T.secondary },
  more: { fontWeight: '600', color: ink(T.blue) },
  photo: {
    width: '100%',
    aspectRatio: 16 / 9,
    marginTop: 4,
    borderRadius: R.cell,
    backgroundColor: T.g5,
  },
  actions: { flexDirection: 'row', borderTopWidth: S.separator, borderTopColor: T.separator },
  line: { width: S.separator, marginVertical: 10, backgroundColor: T.g4 },
  action: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
    minHeight: 48,
    paddingHorizontal: 8,
    paddingVertical: 8,
  },
  pressed: { opacity: 0.6 },
  actionText: { flexShrink: 1, fontSize: 14, fontWeight: '600', color: ink(T.blue) },
});
