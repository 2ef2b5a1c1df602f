/*
 * Draws one reply to an announcement with its writer, the time since it was written and its text.
 * Where teacher_reply is filled, it follows as an indented block under its own heading.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { fetchAnnouncementRepliesWithAuthor } from '@/data/announcements';
import type { Answered } from '@/data/result';
import { ink, R, T } from '@/theme/tokens';
import { Avatar, initialsOf, nameOf } from '@/ui';

import { sinceText } from '../announcement';

import { WrittenPage } from './WrittenText';

/**
 * Taken from what the fetch function answers, as one element of its list, so a change to that
 * query shows up here as a type error.
 */
export type Reply = Answered<typeof fetchAnnouncementRepliesWithAuthor>[number];

export const ReplyRow = memo(function ReplyRow({ reply }: { reply: Reply }) {
  const { t } = useTranslation();
  // Not every shape of a reply has a parent. Without one the avatar falls back to '?' and the name
  // is left out, so the time stands alone on its line.
  const writer = 'parent' in reply ? reply.parent : null;
  return (
    <View style={styles.row}>
      <Avatar
        uri={writer?.avatar_url}
        initials={writer ? initialsOf(writer) : '?'}
        size={32}
        borderRadius={16}
      />
      <View style={styles.texts}>
        <Text style={styles.name}>
          {writer && `${nameOf(writer)}  `}
          <Text style={styles.when}>{sinceText(reply.created_at)}</Text>
        </Text>
        <WrittenPage selectable style={styles.body}>
          {reply.body}
        </WrittenPage>
        {reply.teacher_reply && (
          <View style={styles.answer}>
            <Text style={styles.name}>{t('annonces.direction')}</Text>
            <WrittenPage selectable style={styles.body}>
              {reply.teacher_reply}
            </WrittenPage>
          </View>
        )}
      </View>
    </View>
  );
});

/**
 * The answer's stripe and padding use start and end, so they change sides in right-to-left
 * languages.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, paddingHorizontal: 16, paddingTop: 14 },
  texts: { flex: 1, gap: 3 },
  name: { fontSize: 14, lineHeight: 20, fontWeight: '600', color: T.label },
  when: { fontSize: 13, fontWeight: '400', color: ink(T.placeholder) },
  body: { fontSize: 15, lineHeight: 22, color: T.secondary },
  answer: {
    gap: 2,
    marginTop: 6,
    paddingStart: 12,
    paddingEnd: 10,
    paddingVertical: 8,
    borderStartWidth: 3,
    borderStartColor: T.blue,
    borderRadius: R.icon,
    backgroundColor: `${T.blue}0A`,
  },
});
