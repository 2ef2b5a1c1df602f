/*
 * Draws one announcement as a pressable card: picture, kind, title, start of the text, number of
 * attachments and byline. The picture decides the layout, since an urgent announcement that has
 * one is marked by a badge upon it, and otherwise by the chip above the title. The row keeps no
 * state and reports a press through onOpen with the announcement's id.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { announcementClassNames, announcementImage } from '@/data/announcementRecord';
import type { SchoolBrand } from '@/data/school';
import { ink, R, S, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { type Announcement, listedAttachments } from '../announcement';

import { Byline, TypeChip } from './AnnouncementHead';
import { WrittenText } from './WrittenText';

type Props = {
  announcement: Announcement;
  toParent: boolean;
  school: SchoolBrand | null;
  /**
   * Takes the id, so one function can serve all rows. It should keep its identity between renders,
   * as memo compares props shallowly and a new function would redraw the row.
   */
  onOpen: (id: string) => void;
};

/** An announcement as the feed lists it. */
export const AnnouncementRow = memo(function AnnouncementRow({
  announcement,
  toParent,
  school,
  onOpen,
}: Props) {
  const { t } = useTranslation();
  const { id, title, body, announcement_type: type } = announcement;
  const picture = announcementImage(announcement);
  const attachments = listedAttachments(announcement).length;
  // Badge and chip exclude each other. With a picture and type 'urgence' the badge is drawn and
  // the chip, class names included, is left out; with the same type and a null picture this is
  // false and the chip stays. The badge is positioned absolutely at the top of the card, so
  // without a picture it would cover the title.
  const badged = picture !== null && type === 'urgence';
  // recyclingKey makes expo-image drop the former picture when a list reuses the view for another
  // announcement. Runs of white space in the body become one space, "a\n\nb" turning into "a b",
  // so blank lines don't use up the three lines of the excerpt. The attachment count is compared
  // with 0 because a bare 0 would itself be rendered, and React Native allows no text outside a
  // Text.
  return (
    <AnimatedPress accessibilityRole="button" onPress={() => onOpen(id)} style={styles.card}>
      {picture && (
        <Image
          accessibilityLabel=""
          source={picture}
          contentFit="cover"
          transition={120}
          recyclingKey={id}
          style={styles.picture}
        />
      )}
      {badged && (
        <View style={styles.badge}>
          <Icon name="alert-circle" size={14} color={T.card} />
          <Text style={styles.urgent}>{t('annonces.urgent')}</Text>
        </View>
      )}
      <View style={styles.content}>
        {!badged && <TypeChip type={type} classNames={announcementClassNames(announcement)} />}
        <WrittenText numberOfLines={2} style={styles.title}>
          {title}
        </WrittenText>
        <WrittenText numberOfLines={3} style={styles.body}>
          {body.replace(/\s+/g, ' ')}
        </WrittenText>
        {attachments > 0 && (
          <View style={styles.attachments}>
            <Icon name="document-attach-outline" size={16} color={T.orange} />
            <Text style={styles.count}>{t('annonces.nPiecesJointes', { count: attachments })}</Text>
          </View>
        )}
        <View style={styles.footer}>
          <Byline announcement={announcement} toParent={toParent} school={school} size={40} />
          <Icon name="chevron-forward" size={16} color={T.g3} />
        </View>
      </View>
    </AnimatedPress>
  );
});

/**
 * The card's overflow cuts the picture to the rounded corners. The badge uses start, not left, so
 * it changes sides in right-to-left layouts.
 */
const styles = StyleSheet.create({
  card: {
    marginHorizontal: 16,
    marginBottom: 14,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  picture: { width: '100%', aspectRatio: 16 / 9, backgroundColor: T.g5 },
  badge: {
    position: 'absolute',
    top: 12,
    start: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 10,
    backgroundColor: T.red,
  },
  urgent: { fontSize: 13, fontWeight: '700', color: T.card },
  content: { gap: 8, padding: 16 },
  title: { fontSize: 18, lineHeight: 24, fontWeight: '700', color: T.label },
  body: { fontSize: 15, lineHeight: 22, color: T.secondary },
  attachments: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  count: { flexShrink: 1, fontSize: 13, fontWeight: '500', color: ink(T.orange) },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 4,
    paddingTop: 12,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
});
