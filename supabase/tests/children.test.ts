/*
 * Checks the database rules around pupils by sending the same reads and writes as different
 * signed-in users and comparing what comes back. The clients come from one startDemo call and
 * share one database, so whatever a test changes is still there for the tests after it. The order
 * therefore matters: the search test finds a child as "lina el id", and the next test renames her
 * to Line. A forbidden action shows up either as a code picked out by refusal or as an empty
 * result, when the row was simply out of the client's reach.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, refusal, school, startDemo } from './demo.ts';

const { backend, direction, teacher, parent, otherParent } = await startDemo();

test('staff know every child, but health only of their own groups; parents their own', async () => {
  // Gives the number of visible students and the sorted, distinct class names behind the visible
  // health records. Neither query filters by user, so differences between clients come from the
  // database alone.
  const seen = async (client: typeof direction) => {
    const { data: children } = await client
      .from('students')
      .select('id, class:classes(name)')
      .throwOnError();
    const { data: health } = await client
      .from('health_records')
      .select('student:students(class:classes(name))')
      .throwOnError();
    return [
      children.length,
      [...new Set(health.map((record) => record.student.class?.name))].sort(),
    ];
  };
  const everyGroup = ['GS', 'Les Coccinelles', 'Les Papillons', 'MS', 'PS A', 'PS B'];
  assert.deepEqual(await seen(direction), [41, everyGroup]);
  assert.deepEqual(await seen(teacher), [41, ['PS A']]);
  assert.deepEqual(await seen(parent), [2, ['Les Coccinelles', 'PS A']]);
  assert.deepEqual(await seen(await backend.signIn('parent@autre.test')), [2, ['Les Étoiles']]);

  // A record that is missing is told from one that is hidden.
  const reads = async (client: typeof direction, group: string) => {
    // The child is looked up as direction, so its id is known whatever the tested client can see.
    // The inner join lets the filter on the class name remove students; with a plain embed it
    // would only blank the class, and limit(1) could return a child of another group.
    const { data: one } = await direction
      .from('students')
      .select('id, class:classes!inner()')
      .eq('class.name', group)
      .limit(1)
      .single()
      .throwOnError();
    return (await client.rpc('may_read_health', { p_student_id: one.id }).throwOnError()).data;
  };
  assert.deepEqual(
    [await reads(teacher, 'PS A'), await reads(teacher, 'MS'), await reads(direction, 'MS')],
    [true, false, true],
  );
});

test('families are found by whatever is known of them, page after page', async () => {
  const ours = { p_school_id: school };
  // The first family has no father name and an empty phone number; the second has a number full of
  // separators. The sorting and search checks below depend on both.
  await backend.db.exec(`
    insert into public.families (id, school_id, father_name, mother_name, phone_primary, phone_secondary, email) values
      ('${id(6, 401)}', '${school}', null, 'Zora', '', null, null),
      ('${id(6, 402)}', '${school}', 'Zaki Zemmouri', 'Zineb', '07.99-20 45 18', '0612', 'maison@zemmouri.test');`);
  const page = async (filter: object) =>
    (await direction.rpc('list_parent_accounts', { ...ours, p_limit: 7, ...filter }).throwOnError())
      .data;
  // Asks for the rows after the last id until a page holds fewer than 7. Fifteen families would
  // come as 7, 7 and 1; fourteen as 7, 7 and 0, where the empty page adds nothing.
  const whole = async (filter: object) => {
    const rows = await page(filter);
    // At the start last and rows are the same array. The body replaces last before the update
    // clause pushes it, so rows is not appended to itself, and at(-1) finds a row because the body
    // runs only after a full page.
    for (let last = rows; last.length === 7; rows.push(...last))
      last = await page({ ...filter, p_after: last.at(-1)!.id });
    return rows;
  };
  const all = await whole({});
  const { data: counts } = await direction
    .rpc('count_parent_accounts', ours)
    .single()
    .throwOnError();
  assert.equal(new Set(all.map((one) => one.id)).size, counts.families);
  // Families without a father name come last, behind Zaki. One of the two nulls is family 401 from
  // the insert above.
  assert.deepEqual(
    all.slice(-3).map((one) => one.father_name),
    ['Zaki Zemmouri', null, null],
  );
  assert.equal((await whole({ p_has_account: true })).length, counts.with_account);
  assert.equal(
    (await whole({ p_has_account: false })).length,
    counts.families - counts.with_account,
  );

  // Part of an address in the wrong case is enough to find the family. Its children are listed
  // with child 2 before child 1, so their order does not follow the numbers.
  const [omar] = await whole({ p_query: 'PARENT@ecole' });
  assert.deepEqual(
    [omar!.father_name, omar!.user_status, omar!.children],
    [
      'Omar El Idrissi',
      'actif',
      [
        {
          id: child(2),
          first_name: 'Adam',
          last_name: 'El Idrissi',
          class_name: 'Les Coccinelles',
        },
        { id: child(1), first_name: 'Lina', last_name: 'El Idrissi', class_name: 'PS A' },
      ],
    ],
  );
  // Phone numbers are compared by digits: "0799 204 518" and "07.99-20 45 18" both reduce to
  // 0799204518. "9920451806" runs from the primary number into the secondary one, 0799204518
  // followed by 0612, and still matches. "zemmouri zineb" likewise spans the father's and the
  // mother's names. A percent sign is taken literally instead of matching everything, and accents
  // count, so "zémmouri" finds nobody.
  for (const [p_query, found] of [
    ['zemmouri zineb', 1],
    ['maison@z', 1],
    ['0799 204 518', 1],
    ['lina el id', 1],
    ['%', 0],
    ['9920451806', 1],
    ['zémmouri', 0],
  ] as const)
    assert.equal((await whole({ p_query })).length, found, p_query);

  // The same function answers a parent without an error, but narrows the list to the parent's own
  // family.
  const { data: own } = await parent
    .rpc('list_parent_accounts', { ...ours, p_limit: 100 })
    .throwOnError();
  assert.deepEqual(
    own.map((one) => one.id),
    [id(6, 1)],
  );
});

test('a parent changes the early-years profile and the photo, whatever else is sent along', async () => {
  // The current values are read so that they can be sent back unchanged. The rule has to compare
  // old and new values; refusing a column because it is present would break the first update
  // below.
  const { data: lina } = await parent
    .from('students')
    .select('first_name, last_name, class_id, pe_profile, photo_url')
    .eq('id', child(1))
    .single()
    .throwOnError();
  // Gives the refusal code, or else the number of rows updated. Zero means that no row matched for
  // this client, which is not an error.
  const change = async (client: typeof direction, changes: object) => {
    const result = await client.from('students').update(changes).eq('id', child(1)).select('id');
    return refusal(result) ?? result.data?.length;
  };
  assert.equal(await change(parent, { ...lina, pe_profile: { sieste: false } }), 1);
  assert.equal(await change(parent, { ...lina, first_name: 'Line' }), 'ACCESS_DENIED');
  assert.equal(await change(parent, { status: 'inactif' }), 'ACCESS_DENIED');
  // Her parents see Lina's photo: another family's picture set as hers would show it to them.
  assert.equal(
    await change(parent, { photo_url: `${school}/photos/portrait_b01.jpg` }),
    'ACCESS_DENIED',
  );
  assert.equal(await change(otherParent, { pe_profile: {} }), 0);
  assert.equal(await change(teacher, { first_name: 'Line' }), 1);
  assert.equal(await change(teacher, { status: 'paiement_requis' }), 'ACCESS_DENIED');
  assert.equal(await change(direction, { status: 'paiement_requis' }), 1);
});

test('the health record is written by staff and parents of the child alone', async () => {
  // The upsert inserts a record for a child without one and updates it otherwise, so one helper
  // covers both paths. It returns undefined on success.
  const save = async (client: typeof direction, number: number) =>
    (
      await client
        .from('health_records')
        .upsert(
          { school_id: school, student_id: child(number), allergies: ['Fraises'] },
          { onConflict: 'student_id' },
        )
        .select('id')
    ).error?.code;
  assert.equal(await save(parent, 1), undefined);
  assert.equal(await save(teacher, 1), undefined);
  // Child 21 has no record yet, child 3 has one.
  assert.equal(await save(teacher, 21), undefined);
  // 42501 is PostgreSQL's code for insufficient privilege: these writes fail outright instead of
  // matching no row.
  assert.equal(await save(otherParent, 1), '42501');
  assert.equal(await save(teacher, 3), '42501');
});

test('vaccinations are changed by their place, which must still be there', async () => {
  // Returns the request without awaiting it, so that a caller can either chain throwOnError or
  // pass the result to refusal.
  const manage = (client: typeof direction, action: string, entry: object = {}) =>
    client.rpc('manage_vaccination', {
      p_school_id: school,
      p_student_id: child(7),
      p_action: action,
      ...entry,
    });
  const mother = await backend.signIn('famille5@ecole.test');
  const grippe = { p_name: ' Grippe ', p_date: '2026-10-01', p_status: 'a_faire' };
  // Adding the same entry twice must leave one, stored without the spaces around its name.
  await manage(mother, 'add', grippe).throwOnError();
  const { data: added } = await manage(mother, 'add', grippe).throwOnError();
  assert.deepEqual(added.vaccinations, [{ name: 'Grippe', date: '2026-10-01', status: 'a_faire' }]);
  const { data: changed } = await manage(mother, 'update', {
    ...grippe,
    p_index: 0,
    p_status: 'fait',
  }).throwOnError();
  assert.deepEqual(changed.vaccinations, [{ name: 'Grippe', date: '2026-10-01', status: 'fait' }]);

  assert.equal(refusal(await manage(mother, 'delete', { p_index: 1 })), 'VACCINATION_NOT_FOUND');
  // PostgreSQL's jsonb operators count negative positions from the end, so an unchecked -1 would
  // hit the last entry.
  assert.equal(refusal(await manage(mother, 'delete', { p_index: -1 })), 'VACCINATION_NOT_FOUND');
  assert.equal(
    refusal(await manage(mother, 'add', { ...grippe, p_status: 'x' })),
    'BAD_VACCINATION',
  );
  // PostgreSQL accepts "infinity" as a date, so a cast alone would let it through.
  assert.equal(refusal(await manage(mother, 'add', { ...grippe, p_date: 'infinity' })), 'BAD_DATE');
  // Position 0 is still filled here, so the refusal comes from the caller and not from a missing
  // entry.
  assert.equal(refusal(await manage(parent, 'delete', { p_index: 0 })), 'ACCESS_DENIED');
  const { data: emptied } = await manage(mother, 'delete', { p_index: 0 }).throwOnError();
  assert.deepEqual(emptied.vaccinations, []);
});

test('promotion never leaves a child without a class', async () => {
  const { data: year } = await direction
    .from('school_years')
    .insert({
      school_id: school,
      name: 'Suivante',
      start_date: '2040-09-01',
      end_date: '2041-07-01',
    })
    .select('id')
    .single()
    .throwOnError();
  const { data: levels } = await direction.from('levels').select('id, name').throwOnError();
  // The new year gets PS A, PS B and MS, but no GS.
  const { data: classes } = await direction
    .from('classes')
    .insert(
      [
        ['PS', 'PS A'],
        ['PS', 'PS B'],
        ['MS', 'MS'],
      ].map(([level, name]) => ({
        school_id: school,
        school_year_id: year.id,
        level_id: levels.find((one) => one.name === level)!.id,
        name: name!,
      })),
    )
    .select('id, name')
    .throwOnError();
  const promote = (client: typeof direction, decisions: object[]) =>
    client.rpc('execute_promotion', {
      p_school_id: school,
      p_target_year_id: year.id,
      p_decisions: JSON.stringify(decisions),
    });
  // Gives the class name once the child is in the new year and the raw class id before that, so
  // one value shows both the class and whether the child has moved.
  const classOf = async (number: number) => {
    const { data } = await direction
      .from('students')
      .select('class_id, school_year_id')
      .eq('id', child(number))
      .single()
      .throwOnError();
    return data.school_year_id === year.id
      ? classes.find((one) => one.id === data.class_id)?.name
      : data.class_id;
  };

  assert.equal(refusal(await promote(teacher, [])), 'ACCESS_DENIED');
  const first = { studentId: child(24), decision: 'promote' };
  // One unknown decision rejects the whole batch: child 24 must still be in its old class although
  // its own decision was valid.
  assert.equal(
    refusal(await promote(direction, [first, { studentId: child(26), decision: 'forget' }])),
    'BAD_DECISIONS',
  );
  assert.equal(await classOf(24), id(3, 4), 'all or nothing');

  // The parameter hides the outer year object and is a plain id. Sorting makes the lists of two
  // years comparable.
  const servicesOf = async (year: string) =>
    (
      await direction
        .from('student_services')
        .select('service')
        .eq('student_id', child(24))
        .eq('school_year_id', year)
        .eq('is_active', true)
        .order('service')
        .throwOnError()
    ).data;
  // Read before the promotion as the yardstick for the new year. Without the check that it is not
  // empty, two empty lists would pass as equal.
  const subscribed = await servicesOf(id(2, 1));
  assert.ok(subscribed.length > 0);
  // Sent twice, as when the first answer gets lost.
  for (const time of ['first', 'again']) {
    const { data } = await promote(direction, [
      first,
      { studentId: child(26), decision: 'repeat' },
      { studentId: child(12), decision: 'promote' },
      { studentId: child(201), decision: 'promote' },
    ]).throwOnError();
    // A repeated year counts as promoted, so children 24 and 26 make up the 2, while 12 and 201
    // are skipped. The second pass must give the same answer: child 24 stays in MS instead of
    // climbing again, and its services are not doubled.
    assert.deepEqual(data, { promoted: 2, skipped: 2 }, time);
    assert.deepEqual(
      [await classOf(24), await classOf(26), await classOf(12)],
      ['MS', 'PS B', id(3, 6)],
    );
    assert.deepEqual(await servicesOf(year.id), subscribed);
  }
});

test('teachers switch a child’s canteen and childcare, and change nothing else of the services', async () => {
  const { data: services } = await teacher
    .from('student_services')
    .select('id, school_id, student_id, school_year_id, service, fee_type_id, is_active')
    .eq('student_id', child(5))
    .throwOnError();
  // Sends the update for all of the child's services and returns the names of those the client
  // could really change; the others drop out without an error.
  const switchable = async (client: typeof direction) => {
    const { data } = await client
      .from('student_services')
      .update({ is_active: true })
      .in(
        'id',
        services.map(({ id }) => id),
      )
      .select('service')
      .throwOnError();
    return data.map(({ service }) => service).sort();
  };
  assert.deepEqual(await switchable(teacher), ['cantine', 'garde']);
  assert.equal((await switchable(direction)).length, services.length);
  assert.deepEqual(await switchable(otherParent), []);

  // The full row is sent back with one value replaced, so unchanged columns must not cause a
  // refusal.
  const { id: canteen, ...row } = services.find((one) => one.service === 'cantine')!;
  const change = async (client: typeof direction, changes: object) =>
    refusal(
      await client
        .from('student_services')
        .update({ ...row, ...changes })
        .eq('id', canteen),
    );
  // The fee type of another service does exist, so the refusal cannot come from an unknown
  // reference.
  const { fee_type_id } = services.find(({ service }) => service === 'garde')!;
  for (const forged of [{ fee_type_id }, { service: 'garde' }, { school_year_id: id(2, 12) }])
    assert.equal(await change(teacher, forged), 'ACCESS_DENIED');
  assert.equal(await change(teacher, { is_active: false }), undefined);
  assert.equal(await change(direction, { school_year_id: id(2, 12) }), undefined);
});

test('a teacher takes a child into another year only by moving it to another group', async () => {
  const [present, next] = [id(2, 1), id(2, 12)];
  // Returns the year stored after the update, which can differ from the one sent.
  const change = async (client: typeof direction, changes: object) => {
    const students = client.from('students').update(changes).eq('id', child(1));
    const result = await students.select('school_year_id').single();
    return refusal(result) ?? result.data?.school_year_id;
  };
  const move = { class_id: id(3, 4) };
  assert.equal(await change(teacher, { school_year_id: next }), 'ACCESS_DENIED');
  assert.equal(await change(teacher, { ...move, school_year_id: next }), 'ACCESS_DENIED');
  assert.equal(await change(direction, { school_year_id: next }), next);
  // The same values were refused two calls earlier, when the child was still in the present year
  // and next meant a change. Now next is what the row already holds, so only the group changes,
  // and the year follows it back to present.
  assert.equal(await change(teacher, { ...move, school_year_id: next }), present);
});
