import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';

import { startBackend } from '../../local/testing.ts';
import { id, refusal, school } from './demo.ts';

let backend: Awaited<ReturnType<typeof startBackend>>;
let direction: Awaited<ReturnType<typeof backend.signIn>>;
let teacher: typeof direction;
let parent: typeof direction;

before(async () => {
  backend = await startBackend();
  direction = await backend.signIn('directrice@ecole.test');
  teacher = await backend.signIn('enseignante@ecole.test');
  parent = await backend.signIn('parent@ecole.test');
});
after(() => backend.close());

const otherSchool = id(1, 2);

test('members read their school alone, and only the direction changes it', async () => {
  const tables = [
    'schools',
    'school_config',
    'school_years',
    'levels',
    'classes',
    'roles',
  ] as const;
  for (const table of tables) {
    const { data } = await parent.from(table).select().throwOnError();
    const schools = data.map((row) => ('school_id' in row ? row.school_id : row.id));
    assert.deepEqual([...new Set(schools)], [school], table);
  }
  const change = async (client: typeof direction, schoolId: string) => [
    (await client.from('schools').update({ phone: '0522000000' }).eq('id', schoolId).select()).data
      ?.length,
    (
      await client
        .from('school_config')
        .update({ geo_radius_m: 200 })
        .eq('school_id', schoolId)
        .select()
    ).data?.length,
  ];
  assert.deepEqual(await change(direction, school), [1, 1]);
  assert.deepEqual(await change(direction, otherSchool), [0, 0]);
  assert.deepEqual(await change(teacher, school), [0, 0]);

  const negative = await direction
    .from('school_config')
    .update({ cantine_occasionnel_prix: -1 })
    .eq('school_id', school);
  assert.equal(negative.error?.code, '23514');
  const moments = await direction
    .from('school_config')
    .update({ moments_enabled: true })
    .eq('school_id', school);
  assert.equal(moments.error?.code, '42501');
});

test('the contract texts are kept as typed and get a new version', async () => {
  const texts = {
    p_school_id: school,
    p_paiement: ' a\n',
    p_image: 'b',
    p_parents: 'c',
    p_reglement: 'd',
  };
  assert.equal(refusal(await teacher.rpc('rpc_update_contract_texts', texts)), 'ACCESS_DENIED');
  const other = { ...texts, p_school_id: otherSchool };
  assert.equal(refusal(await direction.rpc('rpc_update_contract_texts', other)), 'ACCESS_DENIED');
  assert.equal((await direction.rpc('rpc_update_contract_texts', texts)).data, 2);
  const { data } = await parent.from('school_config').select('contract_paiement_text').single();
  assert.equal(data?.contract_paiement_text, ' a\n');
});

test('a school has years in order, of which one is active', async () => {
  const year = {
    school_id: school,
    name: 'Prochaine',
    start_date: '2040-09-01',
    end_date: '2041-07-31',
  };
  assert.equal((await teacher.from('school_years').insert(year)).error?.code, '42501');
  const { data } = await direction
    .from('school_years')
    .insert(year)
    .select()
    .single()
    .throwOnError();
  assert.equal(data.status, 'draft');
  const change = (changes: object) =>
    direction.from('school_years').update(changes).eq('id', data.id);
  assert.equal(refusal(await change({ end_date: '2040-09-01' })), 'BAD_DATES');
  assert.equal((await change({ status: 'active' })).error?.code, '23505');
});

test('a class goes only when no child is left in it', async () => {
  const full = id(3, 3);
  const { data: model } = await direction
    .from('classes')
    .select('school_year_id, level_id')
    .eq('id', full)
    .single()
    .throwOnError();
  const group = { school_id: school, name: 'Nouveau', ...model };
  assert.equal((await teacher.from('classes').insert(group)).error?.code, '42501');
  const { data: added } = await direction
    .from('classes')
    .insert(group)
    .select('id')
    .single()
    .throwOnError();

  assert.equal(
    (await teacher.from('classes').delete().eq('id', added.id).select()).data?.length,
    0,
  );
  assert.equal(
    refusal(await direction.from('classes').delete().eq('id', full)),
    'CLASS_HAS_STUDENTS',
  );
  assert.equal(
    (await direction.from('classes').delete().eq('id', added.id).select()).data?.length,
    1,
  );
});

test('the switches of the service are read by members, the update policy by everybody', async () => {
  const stranger = backend.client();
  const policy = await stranger.rpc('get_app_update_policy', { p_platform: 'android' });
  assert.deepEqual(policy.data, {
    enabled: false,
    latest: null,
    min: null,
    store_url: null,
    apk_url: null,
    message_fr: null,
    message_ar: null,
  });
  assert.equal((await stranger.rpc('get_maintenance_status')).error?.code, '42501');
  assert.deepEqual((await parent.rpc('get_maintenance_status')).data, {
    enabled: false,
    message: '',
  });
  assert.deepEqual((await parent.rpc('get_globally_disabled_modules')).data, []);
});

test('the operator opens a school whose director finds it ready', async () => {
  const account = { email: 'fondateur@nouvelle.test', password: 'Ecole2027', email_confirm: true };
  await backend.service().auth.admin.createUser(account);
  await backend.db.query('select private.open_school($1, $2, $3, $4)', [
    'Nouvelle école',
    'Fondateur@nouvelle.test',
    'Nora',
    'Idrissi',
  ]);
  const director = await backend.signIn(account.email);
  const { data: schools } = await director.from('schools').select('name').throwOnError();
  assert.deepEqual(schools, [{ name: 'Nouvelle école' }]);
  const { data: levels } = await director
    .from('levels')
    .select('name')
    .order('sort_order')
    .throwOnError();
  assert.deepEqual(
    levels.map(({ name }) => name),
    ['Crèche', 'PS', 'MS', 'GS'],
  );
  const change = director
    .from('school_config')
    .update({ geo_radius_m: 80 })
    .gt('geo_radius_m', 0)
    .select();
  assert.equal((await change).data?.length, 1);
});
