/*
 * Draws the two pieces that head an announcement: a tinted chip with its kind and audience, and a
 * byline with the author's avatar, name, age and reading time. Both take their colour from
 * announcementStyle, so the chip and the avatar of one announcement match. Neither keeps state;
 * what they show is worked out from the props by the announcement helpers at each render.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { SchoolBrand } from '@/data/school';
import { inLine } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';
import { Avatar, Icon } from '@/ui';

import {
  type Announcement,
  announcementAuthor,
  announcementStyle,
  audienceText,
  readingTime,
  sinceText,
} from '../announcement';

type ChipProps = { type: string | null; classNames: readonly string[] };

/** What kind of announcement it is, and for which classes. */
export function TypeChip({ type, classNames }: ChipProps) {
  const { t } = useTranslation();
  const { icon, color } = announcementStyle(type);
  // The fill is the text colour with "15" appended as hex alpha, 21 of 255 or about 8 %. This
  // needs color to be a six-digit hex string; a name or an rgb() value would give no valid colour.
  return (
    <View style={[styles.chip, { backgroundColor: `${color}15` }]}>
      <Icon name={icon} size={14} color={color} />
      <Text numberOfLines={2} style={[styles.type, { color: ink(color) }]}>
        {audienceText(type, classNames, t)}
      </Text>
    </View>
  );
}

type BylineProps = {
  announcement: Pick<Announcement, 'author' | 'announcement_type' | 'created_at' | 'body'>;
  toParent: boolean;
  school: SchoolBrand | null;
  size: number;
};

/** Who announces it, since when, and how long it takes to read. */
export function Byline({ announcement, toParent, school, size }: BylineProps) {
  const { t } = useTranslation();
  const { author, announcement_type, created_at, body } = announcement;
  const { name, picture, initials, isSchool } = announcementAuthor(author, toParent, school, t);
  // A person's picture is cropped into a circle, size 40 giving radius 20. A school's is shown
  // whole and leaves the radius to Avatar.
  return (
    <View style={styles.byline}>
      <Avatar
        uri={picture}
        initials={initials}
        size={size}
        color={announcementStyle(announcement_type).color}
        borderRadius={isSchool ? undefined : size / 2}
        fit={isSchool ? 'contain' : 'cover'}
      />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text style={styles.when}>{inLine(sinceText(created_at), readingTime(body))}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  chip: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 10,
  },
  type: {
    flexShrink: 1,
    fontSize: 12,
    fontWeight: '700',
    letterSpacing: 0.3,
    textTransform: 'uppercase',
  },
  byline: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, gap: 1 },
  name: { fontSize: 14, fontWeight: '600', color: T.label },
  when: { fontSize: 13, color: ink(T.placeholder) },
});
