/*
 * Checks which child is shown to a parent, and that the choice is remembered per family. setKids
 * shows a child at once, while the stored choice arrives later, so the tests look both before and
 * after waiting.
 */
import type { Student } from '@/data/students';
import { storage } from '@/device/storage';
import { useAuth } from '@/session/useAuth';

import { reset, select, selectedKid, setKids, useParentKids } from './parentKids';

const child = (id: string) =>
  ({ id, first_name: id, class: { name: 'PS A', level: { name: 'PS' } } }) as Student;
const [adam, lina, rayan] = ['adam', 'lina', 'rayan'].map(child) as [Student, Student, Student];

const shown = () => selectedKid(useParentKids.getState())?.id;
/**
 * A timer fires after the promise callbacks already waiting, which lets the read from storage
 * finish.
 */
const settled = () => new Promise((done) => setTimeout(done));
const signedInWith = (family_id: string | null) =>
  useAuth.setState({ profile: family_id ? ({ id: 'p', family_id } as never) : null });

beforeEach(() => signedInWith('f'));

test('the child chosen last comes back after a restart; the first one shows until then', async () => {
  setKids('f', [adam, lina]);
  expect(shown()).toBe('adam');
  select('lina');
  // An id that isn't among the children leaves the choice as it was.
  select('a stranger');
  expect(shown()).toBe('lina');
  setKids('f', [adam, lina, rayan]);
  expect(shown()).toBe('lina');

  // This plays the restart: the store forgets, but the storage still holds 'lina'.
  reset();
  setKids('f', [adam, lina]);
  expect(shown()).toBe('adam');
  await settled();
  expect(shown()).toBe('lina');
});

test('a child who has left is no longer chosen', async () => {
  await storage.setItem('parent_selected_kid_f', 'lina');
  setKids('f', [adam, lina]);
  await settled();
  // Lina is missing from the new list, so the first child shows again.
  setKids('f', [adam, rayan]);
  await settled();
  expect(shown()).toBe('adam');
});

test("nobody sees the children of whoever was signed in before, nor that person's choice", async () => {
  await storage.setItem('parent_selected_kid_f', 'lina');
  setKids('f', [adam, lina]);
  signedInWith(null);
  expect(useParentKids.getState().kids).toEqual([]);
  signedInWith('g');
  // Family g has a lina too. If the choice of family f were carried over, she would show in place
  // of rayan.
  setKids('g', [rayan, lina]);
  await settled();
  expect(shown()).toBe('rayan');
});
