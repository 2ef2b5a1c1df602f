/*
 * Checks the texts, file lists and icons derived from announcements, using the real translations.
 * The expected strings are French, so the tests rely on that being the current language.
 */
import { speak, t } from '@/i18n';

import {
  announcementAuthor,
  attachmentKind,
  attachmentName,
  audienceText,
  listedAttachments,
  readingTime,
  sinceText,
} from './announcement';

test('to parents the direction and the office speak as the school, to colleagues as themselves', () => {
  const school = { name: 'Crèche Les Jasmins', logo_url: 'logo' };
  const by = (role: string) => ({ first_name: 'Nadia', last_name: 'B', role: { name: role } });
  const name = (author: ReturnType<typeof by> | null, toParent: boolean) =>
    announcementAuthor(author, toParent, school, t).name;
  // A secretary is replaced by the school for parents, an educator is not, and a missing author
  // also becomes the school.
  expect(name(by('Secrétaire'), true)).toBe('Crèche Les Jasmins');
  expect(name(by('Éducatrice'), true)).toBe('Nadia B');
  expect(name(by('Directrice'), false)).toBe('Nadia B');
  expect(name(null, true)).toBe('Crèche Les Jasmins');
  // Without a school record there is no name to borrow, so the general label is used.
  expect(announcementAuthor(by('Directrice'), true, null, t).name).toBe('Direction');
});

test('the classes stand beside the type, and are counted from three on', () => {
  expect(audienceText('classe', ['PS A', 'PS B'], t)).toBe('Classe · PS A, PS B');
  expect(audienceText('classe', ['1', '2', '3'], t)).toBe('Classe · 3 classes');
  expect(audienceText('urgence', ['PS A'], t)).toBe('Urgent');
  expect(audienceText(null, [], t)).toBe('École');
});

test('a picture that heads the announcement is not listed again', () => {
  const files = [
    'https://x/plan.pdf',
    'https://x/Mer.JPG?v=1',
    'file:///secret',
    'https://x/b.png',
  ];
  const listed = (cover_photo_url: string | null) =>
    listedAttachments({ attachment_urls: files, cover_photo_url });
  expect(listed(null)).toEqual([files[0], files[3]]);
  expect(listed('https://x/cover.jpg')).toEqual([files[0], files[1], files[3]]);
  expect(listedAttachments({ attachment_urls: null, cover_photo_url: null })).toEqual([]);
});

// The lone percent sign in '100%.docx' cannot be decoded, so that name must come back unchanged.
test.each([
  ['https://x/1_f%C3%AAte.pdf', '1_fête.pdf', 'document-text-outline'],
  ['https://x/100%.docx', '100%.docx', 'document-outline'],
  ['liste.XLS', 'liste.XLS', 'grid-outline'],
  ['notes', 'notes', 'attach-outline'],
])('the file %s', (address, name, icon) => {
  expect(attachmentName(address)).toBe(name);
  expect(attachmentKind(name).icon).toBe(icon);
});

test('reading time and age', async () => {
  // slice removes the invisible direction mark at each end of the text. 800 characters still fit
  // one minute; 801 need two.
  expect([10, 800, 801].map((length) => readingTime('a'.repeat(length)).slice(1, -1))).toEqual([
    '1 min',
    '1 min',
    '2 min',
  ]);
  const ago = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();
  expect(sinceText(ago(180))).toBe('il y a environ 3 heures');
  // A moment two minutes ahead is treated as now.
  expect(sinceText(ago(-2))).toBe('il y a moins d’une minute');
  await speak('ar');
  expect(sinceText(ago(5))).toMatch(/^منذ/);
  // The language is shared state, so it is put back to French.
  await speak('fr');
});
