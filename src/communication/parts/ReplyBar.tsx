/*
 * Holds the text of a reply and sends it for the signed-in profile through useOneAction, which
 * also receives the reload function. The running action is passed to the composer as its sending
 * state, and the box is emptied in the done callback.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { createAnnouncementReply } from '@/data/announcements';
import { useAuth } from '@/session/useAuth';
import { Avatar, initialsOf, useOneAction } from '@/ui';

import { Composer } from './Composer';

type Props = { announcementId: string; focused: boolean; reload: () => Promise<void> };

/** Writes a reply. What could not be sent stays in the box. */
export function ReplyBar({ announcementId, focused, reload }: Props) {
  const { t } = useTranslation();
  const profile = useAuth((state) => state.profile);
  const [text, setText] = useState('');
  const { running, run } = useOneAction({ reload, wording: 'annonces.err_' });

  // Does nothing while there is no profile, since the request takes the school and the user from
  // it. Trimming applies to the body alone: ' Merci ' goes out as 'Merci' while the box keeps what
  // was typed.
  const send = () =>
    profile &&
    run(
      'reply',
      (idOf) =>
        createAnnouncementReply({
          id: idOf(),
          announcement_id: announcementId,
          school_id: profile.school_id,
          parent_user_id: profile.id,
          body: text.trim(),
        }),
      { success: t('journal.enregistre'), done: () => setText('') },
    );

  return (
    <Composer
      value={text}
      onChange={setText}
      onSend={send}
      placeholder={t('annonces.repondre')}
      autoFocus={focused}
      sending={running !== null}
    >
      <View style={styles.me}>
        <Avatar
          uri={profile?.avatar_url}
          initials={profile ? initialsOf(profile) : '?'}
          size={30}
          borderRadius={15}
        />
      </View>
    </Composer>
  );
}

// Level with a field of one line.
const styles = StyleSheet.create({ me: { paddingHorizontal: 4, paddingBottom: 7 } });
