/*
 * Turns stored announcement fields into what is displayed: labels, author, age, reading time and
 * attachments. The functions keep no state and tolerate missing values by falling back to a
 * default. Labels are translation keys until a function resolves them with the t it is given;
 * sinceText also depends on the clock and the current language.
 */
import { formatDistance } from 'date-fns';
import type { TFunction } from 'i18next';

import { announcementImage } from '@/data/announcementRecord';
import type { AnnouncementType, fetchAnnouncementById } from '@/data/announcements';
import { extensionOf } from '@/data/files';
import type { Answered } from '@/data/result';
import type { SchoolBrand } from '@/data/school';
import { getDateLocale } from '@/i18n';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { isDirectionRoleName } from '@/session/roles';
import { T } from '@/theme/tokens';
import { type IconName, initialsOf, nameOf, schoolInitials } from '@/ui';

export type Announcement = Answered<typeof fetchAnnouncementById>;

/**
 * `satisfies` makes the compiler demand an entry for each announcement type, while `as const`
 * keeps the literal keys and icon names.
 */
export const ANNOUNCEMENT_TYPES = {
  ecole: { label: 'annonces.ecole', color: T.green, icon: 'school-outline' },
  classe: { label: 'annonces.classe', color: T.indigo, icon: 'people-outline' },
  urgence: { label: 'annonces.urgent', color: T.red, icon: 'alert-circle-outline' },
} as const satisfies Record<AnnouncementType, { label: string; color: string; icon: IconName }>;

/**
 * The cast does not check anything: null or an unknown type finds no entry and gets the school's
 * style.
 */
export const announcementStyle = (type: string | null) =>
  ANNOUNCEMENT_TYPES[type as AnnouncementType] ?? ANNOUNCEMENT_TYPES.ecole;

/** "Classe · PS A, PS B", or the type alone. */
export function audienceText(type: string | null, classNames: readonly string[], t: TFunction) {
  const label = t(announcementStyle(type).label);
  if (type !== 'classe' || classNames.length === 0) return label;
  // Two classes are named, as in "PS A, PS B"; three become "3 classes", which keeps the line
  // short.
  const classes =
    classNames.length > 2
      ? t('annonces.nClasses', { n: classNames.length })
      : classNames.join(t('journal.listSeparator'));
  return inLine(label, classes);
}

/**
 * Null when the announcement has no author to show.
 */
type Author = {
  first_name: string | null;
  last_name: string | null;
  avatar_url?: string | null;
  role: { name: string } | null;
} | null;

/** To parents, the direction and the office speak as the school. */
export function announcementAuthor(
  author: Author,
  toParent: boolean,
  school: SchoolBrand | null,
  t: TFunction,
) {
  // Colleagues see the person whatever the role; parents do so only if the role is not one of the
  // direction's.
  if (author && !(toParent && isDirectionRoleName(author.role?.name))) {
    return {
      name: nameOf(author),
      picture: author.avatar_url,
      initials: initialsOf(author),
      isSchool: false,
    };
  }
  // `||` also passes over an empty school name. Staff get here only when there is no author: they
  // see the direction's label, with no picture and isSchool false.
  const name = (toParent && school?.name) || t('annonces.direction');
  return {
    name,
    picture: toParent ? school?.logo_url : null,
    initials: schoolInitials(name),
    isSchool: toParent,
  };
}

/** "il y a 3 jours". A phone whose clock is slow does not put it into the future. */
export function sinceText(moment: string) {
  // Read once, so that the cap and the comparison use the same instant. A moment two minutes ahead
  // becomes a distance of zero.
  const now = Date.now();
  return formatDistance(Math.min(Date.parse(moment), now), now, {
    addSuffix: true,
    locale: getDateLocale(),
  });
}

const CHARACTERS_PER_MINUTE = 800;

/**
 * Rounded up and never below one: an empty body gives 1 min, 800 characters 1 and 801 characters
 * 2.
 */
export const readingTime = (body: string) =>
  leftToRight(`${Math.max(1, Math.ceil(body.length / CHARACTERS_PER_MINUTE))} min`);

/** The files to list below the text: a picture that heads the announcement is not one of them. */
export function listedAttachments(
  announcement: Pick<Announcement, 'attachment_urls' | 'cover_photo_url'>,
) {
  const files = storedAttachments(announcement);
  // With a cover photo no attachment is used as the heading, so they are all listed.
  if (announcement.cover_photo_url) return files;
  const head = announcementImage(announcement);
  return files.filter((address) => address !== head);
}

/**
 * Keeps only addresses that begin with http, which includes https; null gives an empty list.
 */
export const storedAttachments = ({ attachment_urls }: Pick<Announcement, 'attachment_urls'>) =>
  (attachment_urls ?? []).filter((address) => address.startsWith('http'));

/** Its letters outside ASCII are stored as "=D9", and an address writes some as "%D9". */
export function attachmentName(address: string) {
  // Without a slash lastIndexOf gives -1, so the slice starts at 0 and keeps the whole text.
  const name = address.slice(address.lastIndexOf('/') + 1);
  try {
    // The lookahead replaces only the equals sign and leaves the digits: "f=C3=AAte.pdf" becomes
    // "f%C3%AAte.pdf" and then "fête.pdf".
    return decodeURIComponent(name.replace(/=(?=[\dA-F]{2})/g, '%'));
  } catch {
    // decodeURIComponent throws on a stray percent sign, as in "100%.docx"; the name is then shown
    // as stored.
    return name;
  }
}

/**
 * The first match wins. Patterns without anchors also cover longer forms, so /doc/ takes docx and
 * /xls/ takes xlsx.
 */
const FILE_KINDS: [extension: RegExp, icon: IconName, color: string][] = [
  [/jpg|jpeg|png|gif|webp/, 'image-outline', T.purple],
  [/^pdf$/, 'document-text-outline', T.red],
  [/doc/, 'document-outline', T.blue],
  [/xls/, 'grid-outline', T.green],
];

export function attachmentKind(name: string) {
  const extension = extensionOf(name);
  // An extension that matches nothing, or none at all as in "notes", gets the paper clip in
  // orange.
  const [, icon, color] = FILE_KINDS.find(([kind]) => kind.test(extension)) ?? [
    null,
    'attach-outline' as const,
    T.orange,
  ];
  return { extension, icon, color };
}
