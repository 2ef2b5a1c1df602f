import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { createAnnouncementReply } from '@/data/announcements';
import { errorText } from '@/data/errors';
import { useAuth } from '@/session/useAuth';
import { Avatar, initialsOf, showToast } from '@/ui';

import { Composer } from './Composer';

type Props = { announcementId: string; focused: boolean; onSent: () => void };

/** Writes a reply. What could not be sent stays in the box. */
export function ReplyBar({ announcementId, focused, onSent }: Props) {
  const { t } = useTranslation();
  const profile = useAuth((state) => state.profile);
  const [text, setText] = useState('');
  const [sending, setSending] = useState(false);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);

  async function send() {
    if (!profile || taken.current) return;
    taken.current = true;
    setSending(true);
    const { error } = await createAnnouncementReply({
      announcement_id: announcementId,
      school_id: profile.school_id,
      parent_user_id: profile.id,
      body: text.trim(),
    });
    taken.current = false;
    setSending(false);
    if (error !== null) return showToast(errorText(error), 'error');
    setText('');
    showToast(t('journal.enregistre'));
    onSent();
  }

  return (
    <Composer
      value={text}
      onChange={setText}
      onSend={send}
      placeholder={t('annonces.repondre')}
      autoFocus={focused}
      sending={sending}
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
