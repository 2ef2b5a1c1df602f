/*
 * Feeds generateContractHTML a small frozen snapshot and checks the French text that results for
 * unsigned, signed and paper contracts. Most checks go through page(), which removes the style
 * block and the tags and collapses white space, so they depend on wording and order but not on
 * layout. The check on Arabic names reads the raw HTML instead, because the tags are what it is
 * about.
 */
import type { Contract, ContractSnapshot } from '@/data/contracts';

import { generateContractHTML } from './contractDocument';

/**
 * The last name is markup on purpose: unescaped, it would be removed with the real tags by page(),
 * and the expected &lt;b&gt; would be missing. The null class and the single phone stand for data
 * a school may not have.
 */
const snapshot = {
  generated_at: '2026-09-01T08:00:00Z',
  student: { first_name: 'Adam', last_name: '<b>', birth_date: '2024-02-03', gender: 'M' },
  class: null,
  family: { phone_primary: '0600' },
  school: {
    name: 'Crèche',
    bank_rib: '0123',
    payment_modes: { cash: true, check: false, transfer: false, card: false },
  },
  contract_texts: { paiement: 'Le 5.\nMerci.', image: '', parents: '', reglement: '', version: 3 },
  image_consent: null,
} as unknown as ContractSnapshot;

/** What a reader sees, on one line. */
const page = (contract: Partial<Contract>, school: object = {}) =>
  generateContractHTML({
    status: 'envoye',
    content_snapshot: { ...snapshot, school: { ...snapshot.school, ...school } },
    ...contract,
  } as Contract)
    .replace(/<style>.*<\/style>/s, '')
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ');

test('an unsigned contract shows what was frozen, and room for a signature', () => {
  const text = page({});
  expect(text).toContain('Nom complet : Adam &lt;b&gt;');
  expect(text).toContain('Date de naissance : 03 février 2024');
  expect(text).toContain('Sexe : Garçon');
  expect(text).toContain('Le 5. Merci. Modes de paiement acceptés : Espèces');
  expect(text).toContain('Le parent autorise ou refuse');
  expect(text).toContain('Contrat en attente de signature');
  // The bank number is in the snapshot, yet 'RIB' must be absent because transfer is false; the
  // next check turns transfer on and expects it.
  for (const absent of ['Classe', 'Père', 'RIB', '✓', 'null', 'undefined'])
    expect(text).not.toContain(absent);
  expect(page({}, { payment_modes: { transfer: true } })).toContain('RIB : 0123');
});

// With an empty primary phone, the second must stand alone, without a leading slash.
test.each([
  [{ phone_primary: '0600', phone_secondary: '0700' }, '0600 / 0700'],
  [{ phone_primary: '', phone_secondary: '0700' }, '0700'],
])('prints whichever phones are known: %j', (family, phones) => {
  const known = { ...snapshot, family: { ...snapshot.family, ...family } };
  expect(page({ content_snapshot: known })).toContain(`Téléphone : ${phones} `);
});

test.each([
  [{ emergency_contact: 'Nadia', emergency_relation: 'Tante' }, 'Nadia (06 61 23 45 67) — Tante'],
  [
    { emergency_contact: 'نادية', emergency_relation: 'خالة' },
    '<bdi>نادية</bdi> (06 61 23 45 67) — <bdi>خالة</bdi>',
  ],
  [{ father_name: 'كريم', father_profession: 'Taxi 24' }, '<bdi>كريم</bdi> — Taxi 24'],
])('a number beside an Arabic name stays as it is: %j', (family, line) => {
  // The phone is added to each case, and the expected line runs from the closing label tag to the
  // end of the div, so nothing extra can slip in. Arabic parts are expected inside bdi, while
  // 'Nadia' and 'Taxi 24' stay bare.
  const known = { ...snapshot.family, emergency_phone: '06 61 23 45 67', ...family };
  const contract = { status: 'envoye', content_snapshot: { ...snapshot, family: known } };
  expect(generateContractHTML(contract as Contract)).toContain(`</b> ${line}</div>`);
});

// In the paper case the closing sentence follows the method directly, which shows that no
// signature code is printed between them. The apostrophe appears as &#39; because page() does not
// decode entities.
test.each<[Partial<Contract>, string, string]>([
  [
    { status: 'signe', signature_code: 'ABC123', signature_auth_method: 'session_active' },
    'Contrat signé électroniquement',
    'Méthode : Acceptation dans l&#39;application Code de signature ABC123',
  ],
  [
    { status: 'signe_papier', signature_auth_method: 'offline_scan' },
    'Contrat signé sur version papier',
    'Méthode : Scan uploadé par la direction Ce code certifie',
  ],
])('a contract with %j says how it was signed', (contract, title, method) => {
  const text = page(contract);
  expect(text).toContain(title);
  expect(text).toContain(method);
  expect(text).not.toContain('en attente');
});
