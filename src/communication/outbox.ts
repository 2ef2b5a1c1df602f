import { create } from 'zustand';

import { errorText, isOffline } from '@/data/errors';
import { signGalleryUrl } from '@/data/gallery';
import { uploadPhotoToStorage } from '@/data/journal';
import { sendMessage } from '@/data/messages';
import { failed, mapped, type Result } from '@/data/result';
import type { PickedPhoto } from '@/device/camera';
import { newId } from '@/device/newId';
import { compressImage } from '@/device/photos';
import { t } from '@/i18n';
import { getSchoolId, getUserId, onSignOut, refreshProfile } from '@/session/useAuth';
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

type Step = (message: ThreadMessage) => Promise<Result<Partial<ThreadMessage>>>;

/** A photo that is stored already is not stored again by a second try. */
const upload: Step = async ({ id, school_id }) => {
  const stored = await storePhoto(school_id, photos.get(id)!);
  if (stored.error === null) photos.delete(id);
  return mapped(Promise.resolve(stored), (path) => ({ attachment_urls: [path] }));
};

const send: Step = (message) =>
  mapped(
    sendMessage({
      id: message.id,
      schoolId: message.school_id,
      senderId: message.sender_id,
      recipientId: message.recipient_id,
      body: message.body,
      attachmentUrls: message.attachment_urls ?? undefined,
    }),
    (row) => ({ ...row, _pending: false }),
  );

/** Tells whether it went well. Nothing is done for a writer who has signed out since. */
async function attempt(step: Step, id: string) {
  const message = find(id);
  if (!message) return false;
  const { data, error } = await step(message).catch(() => failed(t('common.error')));
  change(id, data ?? { _pending: false, _error: true });
  if (error === null) return true;
  showToast(errorText(error), 'error');
  // The school may have closed its messages, or this account.
  if (!isOffline(error)) void refreshProfile();
  return false;
}

/** The end of each queue. */
const queues = new Map<string, Promise<boolean>>();

function inTurn(queue: string, step: Step, id: string) {
  const turn = (queues.get(queue) ?? Promise.resolve()).then(() => attempt(step, id));
  queues.set(queue, turn);
  return turn;
}

/**
 * One after the other, so that messages of one conversation arrive in the order in which they were
 * written. Its photos are stored in a queue of their own: a slow one holds up no text.
 */
async function enqueue({ id, recipient_id: recipient }: ThreadMessage) {
  if (photos.has(id) && !(await inTurn(`photos ${recipient}`, upload, id))) return;
  inTurn(recipient, send, id);
}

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
  enqueue(message);
}

export function postAgain(id: string) {
  const message = find(id);
  if (!message?._error) return;
  change(id, { _pending: true, _error: false });
  enqueue(message);
}

export function discard(id: string) {
  photos.delete(id);
  useOutbox.setState(({ sent }) => ({ sent: sent.filter((one) => one.id !== id) }));
}
