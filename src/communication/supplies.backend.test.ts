/*
 * Runs the supply calls against a backend with fixed accounts and checks what a family, a teacher
 * and the direction may do and see. The helpers read as whoever is signed in at that moment, so
 * each call to enter decides what the lines after it mean. The first two tests put the time in
 * their labels to keep rows of earlier runs out of the results.
 */
import { fetchAccessibleClasses } from '@/data/classes';
import {
  acknowledgeSupplyRequest,
  createSupplyItemType,
  createSupplyRequest,
  deleteSupplyItemType,
  fetchSupplyItemTypes,
  fetchSupplyRequestsBySchool,
  fetchSupplyRequestsForFamily,
  resolveSupplyRequest,
  updateSupplyItemType,
} from '@/data/supplies';
import { newId } from '@/device/newId';
import { getSchoolId, getUserId, signIn, signOut, useAuth } from '@/session/useAuth';

import { newSupplyDraft, requestsOf, typedItem } from './supplyDraft';

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
// Runs after a failed test too, so no session is carried into the next one.
afterEach(() => signOut());

/**
 * Accepts a label because the family does not know the new request's id at first; later lookups
 * use the id. The account must have a family_id.
 */
const asFamily = async (idOrThing: string) => {
  const family = useAuth.getState().profile!.family_id!;
  const { data } = await fetchSupplyRequestsForFamily(family, { includeAll: true });
  return data!.find(({ id, item_label_snapshot }) => [id, item_label_snapshot].includes(idOrThing));
};
/**
 * Returns every request with exactly this label, so a test can also check that there is one or
 * none.
 */
const asStaff = async (thing: string) => {
  const { data } = await fetchSupplyRequestsBySchool(getSchoolId());
  return data!.filter(({ item_label_snapshot }) => item_label_snapshot === thing);
};

test("one family's answer for a whole class leaves the request open for the others", async () => {
  const thing = `Boîte ${Date.now()}`;
  await enter('directrice');
  const { data: classes } = await fetchAccessibleClasses(getSchoolId(), getUserId());
  // Borrows the class of a request that must already exist in the data. Both families below have
  // to see requests for that class.
  const [shared] = await asStaff('Casquette');
  const draft = { ...newSupplyDraft(undefined, shared!.class_id!), items: [typedItem(thing, 2)] };
  const author = { school_id: getSchoolId(), reported_by: getUserId() };
  // One item for one class gives one row. The class must be among those fetched, otherwise
  // requestsOf falls back to the first of them.
  const requests = requestsOf(draft, classes!, author, newId);
  expect((await createSupplyRequest(...requests)).error).toBeNull();

  await enter('famille14');
  const asked = (await asFamily(thing))!;
  expect(asked).toMatchObject({ status: 'pending', qty_label: '2' });
  await acknowledgeSupplyRequest(asked.id);
  expect(await asFamily(asked.id)).toMatchObject({ status: 'acknowledged' });
  // Called by a family, this settles the request for that family alone, as the other family's
  // reading below shows.
  expect((await resolveSupplyRequest(asked.id)).error).toBeNull();
  expect(await asFamily(asked.id)).toMatchObject({ status: 'resolved' });
  // A family that has resolved its request cannot step back to acknowledged; the call is refused
  // with a code at the start of the message.
  expect((await acknowledgeSupplyRequest(asked.id)).error).toMatch(/^REQUEST_CLOSED/);

  await enter('famille15');
  expect(await asFamily(asked.id)).toMatchObject({ status: 'pending' });

  await enter('enseignante');
  // The array also demands exactly one row. Staff read "acknowledged" although one family has
  // already resolved it, since another has not answered.
  expect(await asStaff(thing)).toMatchObject([{ status: 'acknowledged' }]);
  // The same call made by staff closes the request for the whole class, including the family that
  // never answered.
  expect((await resolveSupplyRequest(asked.id)).error).toBeNull();
  await enter('famille15');
  expect(await asFamily(asked.id)).toMatchObject({ status: 'resolved' });
});

test('a request that is refused lets none of its kind through', async () => {
  const thing = `Refus ${Date.now()}`;
  await enter('enseignante');
  const request = {
    school_id: getSchoolId(),
    reported_by: getUserId(),
    item_label_snapshot: thing,
    item_icon_snapshot: 'cube-outline',
  };
  // Differs from the valid request only in its reporter, who is not the signed-in user. Both go in
  // one call, so the empty result afterwards shows that the valid one was not kept either.
  const foreign = { ...request, reported_by: crypto.randomUUID() };
  expect((await createSupplyRequest(request, foreign)).error).not.toBeNull();
  expect(await asStaff(thing)).toEqual([]);
});

test('the direction keeps the catalogue; what leaves it can come back', async () => {
  const item = { label: 'Bavoir', icon: 'cube-outline', color: '#007AFF', sort_order: 99 };
  // Asks without the second argument, which leaves out the items that were removed.
  const offered = async () =>
    (await fetchSupplyItemTypes(getSchoolId())).data!.some(({ label }) => label === item.label);

  await enter('enseignante');
  const school_id = getSchoolId();
  expect((await createSupplyItemType({ ...item, school_id })).error).not.toBeNull();

  await enter('directrice');
  const { data } = await createSupplyItemType({ ...item, school_id });
  expect(await offered()).toBe(true);
  expect((await deleteSupplyItemType(data!.id)).error).toBeNull();
  expect(await offered()).toBe(false);
  // Deleting only switches is_active off: the full list still holds the row with its other fields
  // unchanged. That is why the update below can bring it back.
  expect((await fetchSupplyItemTypes(school_id, true)).data).toContainEqual({
    ...data,
    is_active: false,
  });
  await updateSupplyItemType(data!.id, { is_active: true });
  expect(await offered()).toBe(true);
  // Takes the item out of the offer again, since its label is the same on each run.
  await deleteSupplyItemType(data!.id);
});
