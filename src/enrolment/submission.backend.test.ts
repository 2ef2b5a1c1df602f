/*
 * Runs both ways of enrolling through the real data functions and reads the stored rows back to
 * check them. Each test signs in first, because the school and family ids come from the session.
 * The accounts used must already exist, and the second parent must have exactly one file, waiting
 * for correction. That test sends the file again, so a new run needs the starting data restored.
 */
import { fetchGroups } from '@/data/classes';
import { fetchMyDossiers, updateEnrollmentDossier } from '@/data/enrolment';
import { fetchFamilyById, updateFamily } from '@/data/families';
import type { Result } from '@/data/result';
import { fetchStudents } from '@/data/students';
import { newId } from '@/device/newId';
import { getSchoolId, signIn, useAuth } from '@/session/useAuth';

import { startForm } from './enrolmentForm';
import { fetchPrices, type Prices } from './firstInvoice';
import { enrolChild, submitApplication } from './submission';

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');

/**
 * Fails the test at once when a request reports an error, so callers can use the data without
 * checking.
 */
async function read<T>(request: Promise<Result<T>>) {
  const { data, error } = await request;
  expect(error).toBeNull();
  return data as T;
}

/**
 * `fetchPrices` gives an object of named requests; they are awaited together and put back under
 * the same names.
 */
async function readPrices() {
  const parts = Object.entries(fetchPrices(getSchoolId()));
  const answers = parts.map(async ([name, part]) => [name, await read<unknown>(part)]);
  return Object.fromEntries(await Promise.all(answers)) as Prices;
}

test('a parent whose first try was taken without an answer sends the same file again', async () => {
  await enter('parent');
  const [schoolId, familyId] = [getSchoolId(), useAuth.getState().profile!.family_id!];
  const family = await read(fetchFamilyById(familyId));
  // Counted first, so that the test does not depend on how many files the family already has.
  const before = (await read(fetchMyDossiers(schoolId, familyId))).length;
  const form = {
    ...startForm({ feeTypes: [], reductions: [], family }),
    child_first_name: ' Sara ',
    child_last_name: 'Tazi',
    address: '3, rue Neuve',
  };
  // Both calls share this id. The second finds it taken, and `submitApplication` then updates that
  // file instead of adding another.
  const id = newId();
  const sent = { dossier: null, levelName: 'PS', family };
  await read(submitApplication(form, sent, id));
  await read(submitApplication({ ...form, health_allergies: ['Kiwi'] }, sent, id));

  const files = await read(fetchMyDossiers(schoolId, familyId));
  expect(files).toHaveLength(before + 1);
  // Expects the new file to come first in the list. 'Kiwi' was only in the second call, so it
  // proves that the later form was stored.
  expect(files[0]).toMatchObject({
    status: 'soumis',
    child_first_name: 'Sara',
    health_allergies: ['Kiwi'],
  });
  expect((await read(fetchFamilyById(familyId))).address).toBe('3, rue Neuve');
});

test('a corrected file goes back to the direction with all that it held, also from the other phone', async () => {
  await enter('parent2');
  const [schoolId, familyId] = [getSchoolId(), useAuth.getState().profile!.family_id!];
  const [dossier] = await read(fetchMyDossiers(schoolId, familyId));
  expect(dossier!.status).toBe('correction_demandee');
  const family = await read(fetchFamilyById(familyId));
  // The form and `sent` must be made before the two updates below: they are the older copy, which
  // the sending has to bring together with what was changed meanwhile.
  const form = startForm({ feeTypes: [], reductions: [], family, dossier });
  const sent = { dossier: dossier!, levelName: 'Crèche', family };
  // Meanwhile, on the other parent's phone.
  await read(updateFamily(familyId, { emergency_contact: 'Hind', emergency_phone: '0611111111' }));
  // The form still holds the allergies as they were opened, so the other phone's entry must
  // survive, next to the doctor typed here.
  await read(updateEnrollmentDossier(dossier!.id, { health_allergies: ['Arachides'] }));
  await read(submitApplication({ ...form, health_doctor_name: 'Dr Alami' }, sent, newId()));
  expect(await read(fetchFamilyById(familyId))).toMatchObject({
    emergency_contact: 'Hind',
    emergency_phone: '0611111111',
  });

  // Takes the two times out of the comparison; the other columns must come back as they were,
  // except those named below.
  const { updated_at, submitted_at, ...kept } = dossier!;
  expect(await read(fetchMyDossiers(schoolId, familyId))).toMatchObject([
    {
      ...kept,
      status: 'soumis',
      correction_message: null,
      health_doctor_name: 'Dr Alami',
      health_allergies: ['Arachides'],
    },
  ]);
});

test('the staff enrols once, and learns when the parent got no account', async () => {
  await enter('directrice');
  const prices = await readPrices();
  const group = (await read(fetchGroups(getSchoolId())))[0]!;
  const form = {
    ...startForm({ ...prices, classId: group.id }),
    father_name: 'Karim Tazi',
    phone_primary: '0612345678',
    child_first_name: 'Yanis',
    child_last_name: 'Tazi',
    email: 'parent@ecole.test',
  };
  const ids = { child: newId(), account: newId() };
  // Without `whose`, calls share the same child and account ids and so count as tries of one
  // enrolment.
  const enrol = (email: string, whose = ids) =>
    enrolChild({ ...form, email }, prices, group.level_id, whose);
  const enrolled = async () =>
    (await read(fetchStudents(getSchoolId()))).filter((one) => one.first_name === 'Yanis');

  // The address is checked before anything is written, which is why no child is found afterwards.
  expect((await enrol('parent@ecole.test')).error).toContain('déjà utilisé');
  expect(await enrolled()).toEqual([]);

  // The password gets lost on its way.
  const { fetch } = globalThis;
  // The request reaches the server and only its reply is dropped, so the account exists while the
  // app sees a network failure. The real `fetch` is put back before throwing, so that the second
  // try inside `enrolChild` gets through.
  globalThis.fetch = async (address, options) => {
    const reply = await fetch(address, options);
    if (!String(address).includes('create-user-account')) return reply;
    globalThis.fetch = fetch;
    throw new TypeError('Network request failed');
  };
  const first = await read(enrol('karim.tazi@exemple.ma'));
  expect(first.account!.temp_password).toBeTruthy();
  // The whole enrolment again, with the same ids: the invoice stays the same, the password is a
  // new one, and there is still one child.
  const again = await read(enrol('karim.tazi@exemple.ma'));
  expect(again.invoiceId).toBe(first.invoiceId);
  expect(again.account!.temp_password).not.toBe(first.account!.temp_password);
  expect(await enrolled()).toMatchObject([{ status: 'paiement_requis' }]);

  // New ids make this another child. A refused account does not undo the enrolment: the result is
  // still a success, with the reason in `problem`.
  const another = { child: newId(), account: newId() };
  expect(await read(enrol('no address', another))).toMatchObject({
    account: null,
    problem: expect.stringContaining('Pas de compte'),
  });
});
