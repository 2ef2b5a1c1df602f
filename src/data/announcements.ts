/*
 * Reads and writes announcements, their replies, the popup and the attached files. The queries
 * share the select fragments below, so the feed, the list and a single announcement carry author
 * and classes in the same shape. Database answers come back as results whose `error` is checked
 * before `data` is used. A file goes to storage first, under a path made of school, time and
 * spelled name, and the upload answers its public address.
 */
import { supabase } from './client';
import type { Json, TablesInsert } from './database.types';
import { contentTypeOf, store } from './files';
import { deleteOnce, insertOnce } from './once';
import { beyond, type Last } from './pages';
import { counted, failed, mapped, ok, type Result, wrap } from './result';
import { uploadFromUri } from './uploadFromUri';
import { fetchUsersPublic, type PublicUser } from './users';

const AUTHOR = 'author:users(first_name, last_name, role_id, avatar_url, role:roles(name))';
const TARGETS = 'targets:announcement_classes(class_id, class:classes(name))';
const SCOPE_CLASS = 'scope_class:classes!announcements_scope_class_id_fkey(name)';
const REPLIES = 'replies:announcement_replies(count)';

export type AnnouncementType = 'ecole' | 'classe' | 'urgence';

/** Without an id it is a new one, which takes `newId`. */
export const saveAnnouncement = (
  id: string | null,
  announcement: {
    title: string;
    body: string;
    announcement_type: AnnouncementType;
    /**
     * Sent only for the type 'classe'; for the other types an empty list goes out, even when
     * classes are still selected here.
     */
    class_ids: string[];
    /**
     * Null is sent as null; the cast in the call only satisfies the argument type.
     */
    cover_photo_url: string | null;
    attachment_urls: string[] | null;
    allow_comments: boolean;
    publish: boolean;
  },
  newId?: string,
) =>
  wrap(
    supabase.rpc('rpc_save_announcement', {
      p_id: id as string,
      p_title: announcement.title,
      p_body: announcement.body,
      p_type: announcement.announcement_type,
      p_class_ids: announcement.announcement_type === 'classe' ? announcement.class_ids : [],
      p_cover_photo_url: announcement.cover_photo_url as string,
      p_attachment_urls: announcement.attachment_urls as string[],
      p_allow_comments: announcement.allow_comments,
      p_publish: announcement.publish,
      p_new_id: newId,
    }),
  );

/**
 * Both the type of `snooze` and the check of the server's answer derive from this list, so a new
 * duration has to be added here to get through.
 */
const SNOOZES = ['1h', '3h', '6h', 'tomorrow'] as const;

export type AnnouncementPopupItem = {
  id: string;
  title: string;
  body: string;
  announcement_type: AnnouncementType;
  class_names: string[];
  author_first_name: string;
  author_last_name: string;
  author_role: string;
  created_at: string;
  seen: boolean;
  cover_photo_url: string | null;
  attachment_urls: string[] | null;
};
export type AnnouncementPopupData = {
  snooze: (typeof SNOOZES)[number];
  items: AnnouncementPopupItem[];
};

export const fetchAnnouncementPopup = (limit = 5): Promise<Result<AnnouncementPopupData>> =>
  mapped(wrap(supabase.rpc('get_announcement_popup', { p_limit: limit })), (data: Json) => {
    // A null answer becomes an empty object and so ends as a popup without items instead of an
    // exception.
    const popup = (data ?? {}) as Record<string, unknown>;
    // A snooze outside the list, say "2h", turns into "3h", and `items` that is not an array turns
    // into an empty list.
    return {
      snooze: SNOOZES.find((snooze) => snooze === popup.snooze) ?? '3h',
      items: Array.isArray(popup.items) ? popup.items : [],
    };
  });

/**
 * Makes no request for an empty list, and tells the caller nothing about the outcome.
 */
export async function markAnnouncementsSeen(ids: string[]): Promise<void> {
  if (ids.length > 0) await supabase.rpc('mark_announcements_seen', { p_ids: ids });
}

/**
 * Gives back the query before it is sent, which lets `fetchAnnouncementsSince` add its own
 * condition to the same list.
 */
const published = (schoolId: string) =>
  supabase
    .from('announcements')
    .select(`*, ${AUTHOR}, ${SCOPE_CLASS}, ${TARGETS}, ${REPLIES}`)
    .eq('school_id', schoolId)
    .eq('is_published', true)
    .order('created_at', { ascending: false });

export const fetchAnnouncements = (schoolId: string) => wrap(published(schoolId));
export const fetchAnnouncementsFallback = fetchAnnouncements;

/** What the feed shows the caller, page after page: those for everybody and for the own classes. */
export function fetchAnnouncementFeed(type: AnnouncementType | 'all', limit: number, last?: Last) {
  // The id breaks ties between announcements of the same moment. Without it their order could
  // change from one request to the next, and a page boundary between them could repeat or skip
  // one.
  const feed = supabase
    .rpc('announcements_for_me')
    .select(`*, ${AUTHOR}, ${SCOPE_CLASS}, ${TARGETS}`)
    .order('created_at', { ascending: false })
    .order('id', { ascending: false })
    .limit(limit);
  const ofType = type === 'all' ? feed : feed.eq('announcement_type', type);
  // The order is descending, so the next page holds what is less than `last`, hence 'lt'; a change
  // of the order above has to change this too. Without `last` the first page comes.
  return wrap(last ? ofType.or(beyond('lt', last)) : ofType);
}

/**
 * Goes by the time of publishing, and by that of creation only where the former is null. With
 * `since` at 5 May, an announcement written on 1 May and published on 10 May is included. The
 * quotes keep the punctuation of a timestamp from being read as part of the filter.
 */
export const fetchAnnouncementsSince = (schoolId: string, since: string) =>
  wrap(
    published(schoolId).or(
      `published_at.gte."${since}",and(published_at.is.null,created_at.gte."${since}")`,
    ),
  );

export async function fetchAnnouncementById(announcementId: string) {
  const announcement = await wrap(
    supabase
      .from('announcements')
      .select(`*, ${AUTHOR}, ${SCOPE_CLASS}, ${TARGETS}`)
      .eq('id', announcementId)
      .maybeSingle(),
  );
  if (announcement.error !== null) return announcement;
  // `maybeSingle` answers null without an error when no row fits; here that becomes a failure, so
  // a successful result holds an announcement.
  return announcement.data ? ok(announcement.data) : failed('NOT_FOUND');
}

export const deleteAnnouncement = (announcementId: string) =>
  deleteOnce('announcements', announcementId);

export const fetchAnnouncementReplies = (announcementId: string) =>
  wrap(
    supabase
      .from('announcement_replies')
      .select()
      .eq('announcement_id', announcementId)
      .order('created_at'),
  );

/** A reply whose author cannot be read has no `parent`. */
export async function fetchAnnouncementRepliesWithAuthor(announcementId: string) {
  const replies = await fetchAnnouncementReplies(announcementId);
  if (replies.error !== null) return replies;
  // One request fetches the writers of the whole list, instead of one for each reply. An id occurs
  // twice when somebody has replied twice.
  const users = await fetchUsersPublic(replies.data.map((reply) => reply.parent_user_id));
  const byId = new Map(users.map((user) => [user.id, user]));
  return ok(
    replies.data.map((reply) => {
      const user = byId.get(reply.parent_user_id);
      return user ? { ...reply, parent: writerOf(user) } : reply;
    }),
  );
}

/**
 * Copies just the three fields shown beside a reply, so the rest of the user's record does not
 * travel with it.
 */
const writerOf = ({ first_name, last_name, avatar_url }: PublicUser) => ({
  first_name,
  last_name,
  avatar_url,
});

/**
 * With `head` the server sends the count and no rows.
 */
export const countAnnouncementReplies = (announcementId: string) =>
  counted(
    supabase
      .from('announcement_replies')
      .select('id', { count: 'exact', head: true })
      .eq('announcement_id', announcementId),
  );

export const createAnnouncementReply = (
  reply: Pick<
    TablesInsert<'announcement_replies'>,
    'id' | 'announcement_id' | 'school_id' | 'parent_user_id' | 'body'
  >,
) => insertOnce('announcement_replies', reply);

const BUCKET = 'announcements';

/** In the letters that storage takes; each byte of the others as "=D9". */
const spelled = (text: string) =>
  encodeURIComponent(text).replaceAll('%20', ' ').replaceAll('~', '%7E').replaceAll('%', '=');

/** Families read the name that the file had on the phone: `attachmentName` reads it back. */
function storedName(fileName: string) {
  // A dot and up to eight plain letters, digits or underscores at the end; a name without them
  // gets an empty extension.
  const [extension = ''] = /\.\w{1,8}$/.exec(fileName) ?? [];
  // `Array.from` splits by whole characters, so an emoji is not cut into halves that
  // `encodeURIComponent` would throw on. Each element is one spelled character, and dropping the
  // last never leaves a torn "=D9" behind.
  const letters = Array.from(fileName.slice(0, fileName.length - extension.length), spelled);
  // Phones keep a file under at most 255 letters.
  while (letters.join('').length > 220) letters.pop();
  // The extension is added after the shortening and so survives it: at most 220 + 9 = 229 letters.
  // An Arabic letter takes six, as in "=D9=85", so 36 of them remain from a longer name.
  return letters.join('') + extension;
}

/**
 * The time in front keeps two files of the same name apart.
 */
const pathOf = (schoolId: string, fileName: string) =>
  `${schoolId}/${Date.now()}_${storedName(fileName)}`;
/**
 * Puts the address together locally, without a request, and does not check that the file exists.
 */
const addressOf = (path: string) => supabase.storage.from(BUCKET).getPublicUrl(path).data.publicUrl;

export const uploadAnnouncementFile = (schoolId: string, base64: string, fileName: string) =>
  mapped(store(BUCKET, pathOf(schoolId, fileName), base64), addressOf);

/** For files too large to be held in memory; rejects when the file cannot be read or sent. */
export const uploadAnnouncementFileFromUri = (schoolId: string, uri: string, fileName: string) =>
  mapped(
    uploadFromUri(BUCKET, pathOf(schoolId, fileName), uri, contentTypeOf(fileName)),
    addressOf,
  );
