/*
 * Checks that `papersOf` drops papers with nothing stored.
 */
import { papersOf } from './dossier';

test('a paper that is missing leaves no link, and the others keep their place', () => {
  // 'third' keeps place 3 although the second is empty: numbering comes before dropping.
  const papers = papersOf({
    doc_carnet_sante: 'carnet',
    doc_carte_identite: '',
    doc_certificat_naissance: null,
    doc_photo_enfant: 'school/photos/1.jpg',
    doc_autres: ['first', '', 'third'],
  });
  expect(papers.map(({ stored, place }) => [stored, place])).toEqual([
    ['carnet', null],
    ['school/photos/1.jpg', null],
    ['first', 1],
    ['third', 3],
  ]);
});
