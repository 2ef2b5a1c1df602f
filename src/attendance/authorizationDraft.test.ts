/*
 * Checks when a draft may be sent and which columns it becomes.
 */
import { speak, t } from '@/i18n';

import { type AuthorizationDraft, columnsOf, emptyDraft, isComplete } from './authorizationDraft';

/**
 * The blanks around the name are deliberate: the stored name must come out trimmed.
 */
const named: AuthorizationDraft = { ...emptyDraft('qr'), name: ' Karim Idrissi ' };

test.each<[string, Partial<AuthorizationDraft>, boolean]>([
  ['a name is enough for a code', {}, true],
  ['nobody is named', { name: '  ' }, false],
  ['another relation is not told', { relation: 'autre', otherRelation: ' ' }, false],
  ['another relation is told', { relation: 'autre', otherRelation: 'nounou' }, true],
  ['a card has no number', { method: 'cin', cin: ' ' }, false],
  ['a card has its number', { method: 'cin', cin: 'BE512874' }, true],
])('%s', (_, values, complete) => {
  expect(isComplete({ ...named, ...values })).toBe(complete);
});

test('the relation is stored in the words of the parent, a card number only for a card', async () => {
  await speak('ar');
  // The method is still 'qr', so the card number is dropped although it was filled in; the
  // relation is the draft's default, 'oncle', in Arabic.
  expect(columnsOf({ ...named, cin: 'BE512874' }, t)).toEqual({
    method: 'qr',
    authorized_name: 'Karim Idrissi',
    authorized_relation: 'عم أو خال',
    cin: null,
  });
});
