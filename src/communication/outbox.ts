import { create } from 'zustand';

import { errorText } from '@/data/errors';
import { signGalleryUrl } from '@/data/gallery';
import { uploadPhotoToStorage } from '@/data/journal';
import { type PrivateMessage, sendMessage } from '@/data/messages';
import { failed, type Result } from '@/data/result';
import type { PickedPhoto } from '@/device/camera';
import { newId } from '@/device/newId';
import { compressImage } from '@/device/photos';
import { t } from '@/i18n';
import { getSchoolId, getUserId, onSignOut } from '@/session/useAuth';
import { showToast } from '@/ui';

import type { ThreadMessage } from './thread';

/**
 * What this phone sent since the app started. It outlives the screen: a message that failed while
 * its writer was elsewhere waits here to be sent again.
 */
export const useOutbox = create<{ sent: readonly ThreadMessage[] }>(() => ({ sent: [] }));

/** Photos that are not stored yet, by the id of their message. */
const photos = new Map<string, PickedPhoto>();

onSignOut(() => {
  photos.clear();
  useOutbox.setState({ sent: [] });
});

const find = (id: string) => useOutbox.getState().sent.find((one) => one.id === id);

const change = (id: string, changes: Partial<ThreadMessage>) =>
  useOutbox.setState(({ sent }) => ({
    sent: sent.map((one) => (one.id === id ? { ...one, ...changes } : one)),
  }));

async function storePhoto(schoolId: string, { uri, base64 }: PickedPhoto): Promise<Result<string>> {
  const photo = await compressImage(uri, base64);
  if (!photo.base64) return failed(t('journal.photosIllisibles', { count: 1 }));
  const stored = await uploadPhotoToStorage(schoolId, photo.base64, `chat_${Date.now()}.jpg`);
  if (stored.error === null) await signGalleryUrl(stored.data);
  return stored;
}

/** A photo that is stored already is not stored again by a second try. */
async function send(message: ThreadMessage): Promise<Result<PrivateMessage>> {
  const { id } = message;
  let attachmentUrls = message.attachment_urls ?? undefined;
  const photo = photos.get(id);
  if (photo) {
    const stored = await storePhoto(message.school_id, photo);
    if (stored.error !== null) return stored;
    attachmentUrls = [stored.data];
    change(id, { attachment_urls: attachmentUrls });
    photos.delete(id);
  }
  return sendMessage({
    id,
    schoolId: message.school_id,
    senderId: message.sender_id,
    recipientId: message.recipient_id,
    body: message.body,
    attachmentUrls,
  });
}

async function deliver(id: string) {
  const message = find(id);
  // Whoever wrote it has signed out since.
  if (!message) return;
  const { data, error } = await send(message).catch(() => failed(t('common.error')));
  if (error === null) return change(id, { ...data, _pending: false });
  change(id, { _pending: false, _error: true });
  const refused = error.includes('row-level security');
  // The school closed these conversations while this one was open.
  showToast(refused ? t('messagerie.disabledBanner') : errorText(error), 'error');
}

let queue = Promise.resolve();

/** One after the other, so that messages arrive in the order in which they were written. */
const enqueue = (id: string) => {
  queue = queue.then(() => deliver(id));
};

/** Shows the message at once and sends it. */
export function post(recipientId: string, body: string, photo?: PickedPhoto) {
  const id = newId();
  const now = new Date().toISOString();
  const message: ThreadMessage = {
    id,
    school_id: getSchoolId(),
    sender_id: getUserId(),
    recipient_id: recipientId,
    subject: null,
    body,
    attachment_urls: null,
    is_read: false,
    read_at: null,
    created_at: now,
    updated_at: now,
    deleted_at: null,
    reply_to_id: null,
    _pending: true,
    _photo: photo?.uri,
  };
  if (photo) photos.set(id, photo);
  useOutbox.setState(({ sent }) => ({ sent: [...sent, message] }));
  enqueue(id);
}

export function postAgain(id: string) {
  if (!find(id)?._error) return;
  change(id, { _pending: true, _error: false });
  enqueue(id);
}

export function discard(id: string) {
  photos.delete(id);
  useOutbox.setState(({ sent }) => ({ sent: sent.filter((one) => one.id !== id) }));
}
