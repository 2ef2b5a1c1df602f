import type { TFunction } from 'i18next';

import { announcementClassIds } from '@/data/announcementRecord';
import {
  type AnnouncementType,
  fetchAnnouncementById,
  saveAnnouncement,
  uploadAnnouncementFileFromUri,
} from '@/data/announcements';
import { failed, mapped, ok, type Result } from '@/data/result';
import { saveTyped } from '@/data/saveTyped';
import { getSchoolId } from '@/session/useAuth';

import { type Announcement, attachmentName, storedAttachments } from './announcement';

export type DraftFile = {
  name: string;
  /** On the phone, or its address once it is stored. */
  uri: string;
  stored: boolean;
};

type Content = Parameters<typeof saveAnnouncement>[1];

export type Draft = {
  /** Null until it has been saved. */
  id: string | null;
  /** What it held when it was opened or last saved. */
  opened: Content | null;
  type: AnnouncementType;
  /** Kept while another type is chosen. */
  classIds: string[];
  title: string;
  body: string;
  cover: DraftFile | null;
  attachments: DraftFile[];
  publish: boolean;
  allowReplies: boolean;
};

export const NEW_DRAFT: Draft = {
  id: null,
  opened: null,
  type: 'ecole',
  classIds: [],
  title: '',
  body: '',
  cover: null,
  attachments: [],
  publish: true,
  allowReplies: true,
};

const storedFile = (uri: string) => ({ name: attachmentName(uri), uri, stored: true });

const contentOf = (draft: Draft): Content => ({
  title: draft.title.trim(),
  body: draft.body.trim(),
  announcement_type: draft.type,
  class_ids: draft.classIds,
  cover_photo_url: draft.cover?.uri ?? null,
  attachment_urls: draft.attachments.filter(({ stored }) => stored).map(({ uri }) => uri),
  allow_comments: draft.allowReplies,
  publish: draft.publish,
});

export function draftOf(announcement: Announcement): Draft {
  const draft: Draft = {
    id: announcement.id,
    opened: null,
    type: announcement.announcement_type as AnnouncementType,
    classIds: announcementClassIds(announcement),
    title: announcement.title,
    body: announcement.body,
    cover: announcement.cover_photo_url ? storedFile(announcement.cover_photo_url) : null,
    attachments: storedAttachments(announcement).map(storedFile),
    publish: announcement.is_published,
    allowReplies: announcement.allow_comments,
  };
  return { ...draft, opened: contentOf(draft) };
}

export const isComplete = ({ title, body, type, classIds }: Draft) =>
  title.trim() !== '' && body.trim() !== '' && (type !== 'classe' || classIds.length > 0);

/** Takes a level's classes out when all are chosen, otherwise adds the missing ones. */
export function toggleClasses(chosen: string[], classIds: string[]) {
  return classIds.every((id) => chosen.includes(id))
    ? chosen.filter((id) => !classIds.includes(id))
    : [...chosen, ...classIds.filter((id) => !chosen.includes(id))];
}

async function store(file: DraftFile): Promise<Result<DraftFile>> {
  if (file.stored) return ok(file);
  const sent = await uploadAnnouncementFileFromUri(getSchoolId(), file.uri, file.name).catch(
    (reason: Error) => failed(reason.message),
  );
  return sent.error === null ? ok({ ...file, uri: sent.data, stored: true }) : sent;
}

/**
 * Sends the files, then the announcement, without those of several attachments that failed. The
 * answered draft knows what is stored and saved by now: the next try sends only the rest. `saved`
 * tells that the announcement stands, even with an error. A new one takes `newId`.
 */
export async function sendDraft(
  draft: Draft,
  newId: string,
  t: TFunction,
): Promise<{ draft: Draft; error: string | null; saved?: true }> {
  const cover = draft.cover && (await store(draft.cover));
  if (cover && cover.error !== null) {
    return { draft, error: cover.error || t('journal.erreurSauvegarde') };
  }

  const attachments: DraftFile[] = [];
  for (const file of draft.attachments) attachments.push((await store(file)).data ?? file);
  const sent = { ...draft, cover: cover && cover.data, attachments };
  const added = draft.attachments.filter(({ stored }) => !stored);
  const unsent = attachments.filter(({ stored }) => !stored).map(({ name }) => name);
  if (unsent.length > 0 && unsent.length === added.length) {
    return {
      draft: sent,
      error: `${t('journal.erreurSauvegarde')} (${unsent.join(t('journal.listSeparator'))})`,
    };
  }

  const { id, opened } = draft;
  const content = contentOf(sent);
  const saved = await (id && opened
    ? saveTyped({
        opened,
        typed: content,
        together: [['announcement_type', 'class_ids']],
        stored: mapped(fetchAnnouncementById(id), (row) => {
          const stored = contentOf(draftOf(row));
          // One for everybody keeps no classes, but nobody has taken any of them out.
          return stored.announcement_type === 'classe'
            ? stored
            : { ...stored, class_ids: opened.class_ids };
        }),
        write: (latest) => saveAnnouncement(id, latest),
      })
    : saveAnnouncement(null, content, newId));
  if (saved.error !== null) return { draft: sent, error: saved.error };
  return {
    draft: { ...sent, id: saved.data.id, opened: content },
    error:
      unsent.length > 0
        ? `${t('journal.erreurSauvegarde')}: ${unsent.join(t('journal.listSeparator'))}`
        : null,
    saved: true,
  };
}
