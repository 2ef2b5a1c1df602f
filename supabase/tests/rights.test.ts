/*
 * Compares the rights that signed-in users have in the database with three written tables: who
 * reaches the rows of each table, who gets an answer from each procedure, and which columns
 * parents read. The setup adds missing rows and a function that tries a statement and undoes it.
 * lettersOf runs one query as each user and turns the counts into letters, which the first two
 * tests lay out just like the written text and compare as a whole. Tables, columns and procedures
 * are read from the catalogue, so a new one fails its test until it is entered. The third test
 * takes from the first written table which tables concern parents.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';

import { asCaller } from '../../local/caller.ts';
import { hostedDatabase } from '../../local/postgres/index.ts';
import { id, school } from './demo.ts';

/**
 * Who reaches the rows of the demo school: the direction, the secretary, the accountant, an educator of every class, a
 * teacher of one class, parents. A capital means every row, a small letter some of them; what may become of a row is
 * the other tests' business.
 */
const meant = `
                       select  insert  update  delete
albums                 DSAEtp  DSAEt   DSAEt   DSAEt
announcement_classes   DSAETP  -       -       -
announcement_replies   DSAETp  DSAETp  -       -
announcement_views     -       -       -       -
announcements          DSAETp  -       -       Dset
auto_invoice_runs      D       -       -       -
cantine_menu_images    DSAETP  D       D       D
classes                DSAETP  D       D       D
contracts              DSAETp  -       DSAETp  -
enrollment_dossiers    DSAp    p       dp      -
families               DSAETp  DSA     DSAETp  DSA
family_members         p       -       -       -
fee_types              DSAETP  -       -       -
garde_reservations     DSAETp  -       -       -
garde_slots            DSAETP  D       D       D
health_records         DSAEtp  DSAEtp  DSAEtp  -
invoice_lines          DSAETp  -       -       -
invoices               DSAETp  -       D       -
level_fees             DSAETP  D       D       D
levels                 DSAETP  -       -       -
meal_reservations      DSAETp  -       -       -
meal_week_bookings     -       -       -       -
menus                  DSAETP  D       D       D
notifications          dsaetp  -       -       dsaetp
payments               DSAETp  -       d       -
pe_daily_records       DSAEtp  DSAEt   DSAEt   Det
photos                 DSAEtp  DSAEt   -       DSAEt
pickup_authorizations  DSAETp  p       p       -
pickup_log             DSAET   -       -       -
private_messages       Dsetp   dsaetp  -       -
push_tokens            dsaetp  dsaetp  dsaetp  dsaetp
reductions             DSAETP  D       D       D
reminder_messages      D       D       -       -
roles                  DSAETP  -       -       -
school_config          DSAETP  -       D       -
school_years           DSAETP  D       D       -
schools                DSAETP  -       D       -
staff_absences         Dsaet   -       -       -
staff_attendance       Dsaet   -       -       -
student_absences       DSAETp  DSAET   DSAET   -
student_services       DSAETp  DSA     DSA     -
student_withdrawals    D       -       -       -
students               DSAETp  D       DSAEtp  -
subjects               D       D       -       -
supply_item_types      DSAET   D       D       -
supply_request_marks   p       -       -       -
supply_requests        DSAETp  DSAET   -       -
teacher_assignments    DSAETP  D       D       D
users                  DSAETp  -       Dsaetp  -`;

/** The users behind each letter. */
const people = {
  D: [1],
  S: [2],
  A: [3],
  E: [5],
  T: [4],
  P: [101, 102],
  // Of the other school: what they reach here is a leak.
  X: [201, 301],
};

/** Where only one change is allowed at all. */
const updates: Record<string, string> = {
  payments: `status = 'annule'`,
  pickup_authorizations: `status = 'revoked'`,
};

/** New rows have a new id, and name who writes them. */
const writer = `'id', gen_random_uuid(), 'recorded_by', private.me(), 'uploaded_by', private.me(),
  'created_by', private.me(), 'sender_id', private.me(), 'sent_by', private.me(), 'reported_by', private.me(),
  'submitted_by', private.me(), 'parent_user_id', private.me(), 'scanned_by', auth.uid()`;
/**
 * More arguments for the same jsonb_build_object call that takes those of writer, hence the comma
 * at the start. Where a key comes twice, jsonb keeps the last value, so created_by given here
 * replaces the one from writer.
 */
const inserts: Record<string, string> = {
  // The demo's scans lie on an address of their own.
  enrollment_dossiers: `, 'status', 'soumis', 'doc_carnet_sante', null, 'doc_carte_identite', null,
    'doc_certificat_naissance', null, 'doc_autres', null`,
  pickup_authorizations: `, 'created_by', auth.uid()`,
};

/**
 * attempt.reached runs with the caller's rights, so grants and row rules apply to what it tries.
 * Raising UNDO0 after the statement rolls back its writes, while the variable keeps the count. Of
 * twelve new rows, one that breaks a unique key would fail the whole insert; tried singly, it
 * counts as 1, being no matter of rights, and the others count by themselves. Being strict, the
 * function gives null for a null statement without running. The grants are needed because the
 * attempts are made in the role authenticated.
 */
const setup = `
  -- What the demo leaves out.
  insert into public.family_members (school_id, family_id, user_id)
  select school_id, id, parent_user_id from public.families where parent_user_id is not null;
  insert into public.push_tokens (school_id, user_id, expo_token, platform)
  select school_id, id, id, 'android' from private.accounts;
  insert into public.student_withdrawals (school_id, student_id, reason, effective_date, withdrawn_by, previous_status)
  select school_id, id, 'autre', current_date, '${id(4, 1)}', 'actif' from public.students where id = '${id(7, 1)}';
  insert into public.staff_absences (school_id, user_id, date, reason)
  select school_id, id, '2020-01-06', 'Grippe' from private.accounts where access_scope is not null;
  insert into public.supply_request_marks (request_id, family_id, status)
  select id, '${id(6, 1)}', 'resolved' from public.supply_requests limit 1 on conflict do nothing;
  -- Of the journal only naps that run are changed.
  update public.pe_daily_records set record_type = 'nap', nap_start = null, nap_end = null;

  create schema attempt;
  grant usage on schema attempt to authenticated;
  create table attempt.rows (name text, id uuid primary key, content jsonb);
  create table attempt.statements (name text, command text, statement text);
  grant select on attempt.rows, attempt.statements to authenticated;

  -- The number of these rows that the statement reaches; it is undone. One that fails as a whole is tried row by row.
  create function attempt.reached(statement text, ids uuid[]) returns integer
  language plpgsql strict as $$
  declare
    reached integer;
  begin
    execute statement using ids;
    get diagnostics reached = row_count;
    raise exception using errcode = 'UNDO0';
  exception
    when sqlstate 'UNDO0' then
      return reached;
    when others then
      if sqlerrm like 'permission denied for %' then
        return 0;
      elsif cardinality(ids) > 1 then
        return (select sum(attempt.reached(statement, array[id])) from unnest(ids) id);
      end if;
      -- A row that is there already, or still in use, is not refused for want of a right. A new one that points into
      -- another school is.
      return case when sqlstate = '42501' or sqlstate = '23503' and statement like 'insert%' then 0 else 1 end;
  end $$;
  grant execute on function attempt.reached to authenticated;
`;

const db = await hostedDatabase();
after(() => db.close());
// Runs before the tests and outside any caller's role, so the added rows are there whether or not
// a user could have written them.
await db.exec(setup);

/** Who reaches what: the query gives, for each key, how many rows there are and how many the caller reaches. */
async function lettersOf(query: string, values?: unknown[]) {
  // Collects the letters for each key. People are taken in the order of their declaration, so the
  // letters come out as D, S, A, E, T, P, the order used in the written tables, with X last where
  // the other school gets through.
  const found = new Map<string, string>();
  for (const [letter, numbers] of Object.entries(people)) {
    // Holds, for one letter, the counts of each of its users under every key, so that several
    // users can be judged together.
    const reaches = new Map<string, { reached: number; rows: number }[]>();
    for (const number of numbers) {
      // The query runs once for each user, in the role authenticated and with that user's id as
      // the subject, which the database rules read to know who is asking.
      const { rows } = await asCaller(db, { role: 'authenticated', sub: id(5, number) }, (tx) =>
        tx.query<{ key: string; reached: number; rows: number }>(query, values),
      );
      for (const { key, ...reach } of rows) reaches.set(key, [...(reaches.get(key) ?? []), reach]);
    }
    for (const [key, each] of reaches) {
      // A capital needs every user of the letter to reach all rows; one user who reaches one row
      // is enough for the small letter. Two parents who reach 3 and 0 of 12 rows give p, two who
      // reach 12 of 12 give P, and two who reach nothing add no letter.
      const all = each.every(({ reached, rows }) => reached === rows);
      const some = each.some(({ reached }) => reached > 0);
      found.set(key, (found.get(key) ?? '') + (all ? letter : some ? letter.toLowerCase() : ''));
    }
  }
  // An empty string has to become a dash too, since a key that was tried without success is stored
  // as empty; hence || and not ??.
  return (key: string) => found.get(key) || '-';
}

// Gathers sample rows of the school for every table and view, writes a select, insert, update and
// delete for each, lets every user try them all, and draws the result in the form of the written
// table. The samples are taken outside the callers' roles, so a user's count is compared with what
// is really there and not with what that user can see.
test('every table is open to those who are meant, and to nobody else', async () => {
  // Lists the tables and views together with the columns that authenticated may insert or update.
  // With no such column the filtered array_agg yields null rather than an empty array, and the
  // statements below rely on that.
  const { rows: tables } = await db.query<{ name: string; insert: string[]; update: string[] }>(
    `select c.relname as name,
            array_agg(attname::text) filter (where has_column_privilege('authenticated', c.oid, attnum, 'insert')) as insert,
            array_agg(attname::text) filter (where has_column_privilege('authenticated', c.oid, attnum, 'update')) as update
     from pg_class c join pg_attribute on attrelid = c.oid and attnum > 0 and not attisdropped
     where relnamespace = 'public'::regnamespace and relkind in ('r', 'v')
     group by c.oid order by c.relname`,
  );
  // A row's school is found from its own school_id, from the announcement or request it belongs
  // to, or from its id when it is the school itself. The samples for users come from
  // private.accounts, though the statements go to public.users.
  for (const { name, insert, update } of tables) {
    // One row a child is enough, and a dozen children.
    await db.exec(
      `insert into attempt.rows
       select distinct on (coalesce(content ->> 'student_id', content ->> 'id')) '${name}', id, content
       from ${name === 'users' ? 'private.accounts' : `public.${name}`} r, to_jsonb(r) content
       where '${school}' = coalesce(
         content ->> 'school_id',
         (select school_id::text from public.announcements where id::text = content ->> 'announcement_id'),
         (select school_id::text from public.supply_requests where id::text = content ->> 'request_id'),
         content ->> 'id')
         and coalesce(content ->> 'student_id', '') <= '${id(7, 12)}'
       order by coalesce(content ->> 'student_id', content ->> 'id'), content ->> 'record_type', content ->> 'status',
                r.created_at`,
    );
    // An insert copies a sample row, replaces its id and author, and names only the permitted
    // columns; jsonb_populate_record turns the JSON back into typed values. An update sets the
    // first permitted column to itself, which changes no value but still has to pass the row
    // rules. If no column is permitted, the statement is null.
    const statements = {
      select: `select from public.${name} where id = any ($1)`,
      insert:
        insert &&
        `insert into public.${name} (${insert}) select ${insert.map((column) => `made.${column}`)}
         from attempt.rows r,
              jsonb_populate_record(null::public.${name},
                                    r.content || jsonb_build_object(${writer}${inserts[name] ?? ''})) made
         where r.id = any ($1)`,
      update:
        update &&
        `update public.${name} set ${updates[name] ?? `${update[0]} = ${update[0]}`} where id = any ($1)`,
      delete: `delete from public.${name} where id = any ($1)`,
    };
    for (const [command, statement] of Object.entries(statements)) {
      // Kept in a table so that a user's attempts all fit into one query. Null statements are
      // stored as well: their command then shows as a dash instead of being missing.
      await db.query('insert into attempt.statements values ($1, $2, $3)', [
        name,
        command,
        statement,
      ]);
    }
  }

  // A table without sample rows would drop out of the join below and show dashes everywhere, as if
  // it were closed to everybody. This check stops that from passing as a result.
  const { rows: unjudged } = await db.query(
    'select distinct name from attempt.statements where name not in (select name from attempt.rows)',
  );
  assert.deepEqual(
    unjudged,
    [],
    'a table without a row says nothing: add one to the demo or above',
  );

  // The key joins table and command, such as 'albums select'. A null statement gives null from the
  // strict function, which counts as no row reached. The join gives each statement all sample ids
  // of its table, and their number is what a capital letter requires.
  const found = await lettersOf(
    `select name || ' ' || command as key, cardinality(ids) as rows, coalesce(attempt.reached(statement, ids), 0) as reached
     from attempt.statements
     join (select name, array_agg(id) as ids from attempt.rows group by name) r using (name)`,
  );
  // Lays out one line as in the written table: the name filled up to 22 characters, then each
  // command in 7, parted by a space, with no blanks at the end. These widths have to change
  // together with the text above, because the comparison is of plain strings.
  const line = (name: string, reach: (command: string) => string) =>
    [name.padEnd(22), ...['select', 'insert', 'update', 'delete'].map((c) => reach(c).padEnd(7))]
      .join(' ')
      .trimEnd();
  // The heading is made by the same function, with each command standing for itself.
  const actual = [
    line('', (command) => command),
    ...tables.map(({ name }) => line(name, (command) => found(`${name} ${command}`))),
  ];
  // The written text begins with a line break after its opening quote, which slice removes. Order
  // counts too, and follows the sorting by name in the catalogue query.
  assert.equal(actual.join('\n'), meant.slice(1));
});

/**
 * Who is not simply refused by the procedures that pass the rules above, when they get Lina, her family, the caller and
 * otherwise nothing. What they refuse besides is the other tests' business.
 */
const answered = `
auto_generate_invoices            D
build_contract_snapshot           DSAET
cancel_withdrawal                 D
check_email_exists                DSA
check_existing_invoices           D
confirm_garde_reservation         D
create_notification               D
create_occasional_garde_and_bill  Dp
create_occasional_meal_and_bill   DSAETP
create_student_enrollment         DSA
execute_promotion                 D
expected_days                     DSAETp
fetch_pending_payments_with_types D
get_app_update_policy             DSAETP
get_cantine_booking_context       DSAETp
get_director_kpis                 D
get_families_with_balance         D
get_globally_disabled_modules     DSAETP
get_maintenance_status            DSAETP
get_next_invoice_number           D
get_school_open_days              DSAETP
manage_vaccination                DSAETp
mark_all_notifications_read       DSAETP
mark_announcements_seen           DSAETP
mark_notification_read            -
remove_staff_specialty            D
rpc_acknowledge_supply            -
rpc_book_meal_weeks               DSAETp
rpc_cancel_meal_week              DSAETP
rpc_cancel_my_last_clock          DSAETP
rpc_cancel_payment                D
rpc_cancel_supply                 -
rpc_clock_staff                   DSAET
rpc_confirm_payment               D
rpc_create_invoice                D
rpc_create_payment                D
rpc_declare_payment               p
rpc_delete_child_day              D
rpc_delete_garde_reservation      DSAETP
rpc_delete_journal_record         DSAETP
rpc_delete_meal_reservation       DSAETP
rpc_delete_private_message        -
rpc_delete_staff_attendance       D
rpc_delete_staff_day              D
rpc_director_send_message         -
rpc_garde_slot_used               DSAETP
rpc_hand_over_child               DSAET
rpc_hand_over_to_parent           DSAET
rpc_justify_absence               DSAETp
rpc_justify_staff_absence         DSAET
rpc_mark_messages_read            DSAETP
rpc_moment_delete                 DSAETP
rpc_moment_mark_viewed            DSAETP
rpc_moment_paths                  -
rpc_moment_publish                DSAETP
rpc_moment_reserve                DSAET
rpc_moment_set_saved              DSAETP
rpc_moment_settings               DSAETP
rpc_moment_viewers                DSAET
rpc_moments_counts                DSAETp
rpc_moments_counts_v2             DSAETp
rpc_moments_list                  DSAETp
rpc_moments_since                 -
rpc_my_staff_today                DSAETP
rpc_request_garde_reservation     Dp
rpc_request_meal_reservation      DSAETp
rpc_resolve_supply                -
rpc_save_announcement             DSAET
rpc_set_contract_pdf_url          -
rpc_sign_contract                 DSAETP
rpc_update_contract_texts         D
rpc_update_journal_photos         DSAETP
rpc_upload_signed_contract        DSAET
rpc_users_public                  -
rpc_validate_dossier_and_invoice  D
rpc_validate_garde_reservation    D
rpc_validate_meal_reservation     D
toggle_user_auth_ban              -
validate_dossier                  D
withdraw_student                  D`;

// Calls each procedure as every user, with the demo's own rows where a parameter asks for one and
// null elsewhere. An error other than a refusal for want of rights counts as an answer, for it
// shows that the caller got past the check. A call that returns no row counts as none, so a dash
// may also stand for an empty result.
test('every procedure answers those who are meant, and nobody else', async () => {
  // Takes only the procedures that run with their owner's rights, since for those the row rules do
  // not decide what a caller reaches. proargtypes holds the input parameters alone, whereas
  // proargnames may also name output columns; unnest fills the shorter list with null, and the
  // condition on type drops those extra names.
  const { rows: procedures } = await db.query<{ name: string; parameters: string[] }>(
    `select proname as name,
            array(select parameter || ' ' || type::regtype
                  from unnest(proargnames, proargtypes::oid[]) p (parameter, type) where type is not null) as parameters
     from pg_proc
     where pronamespace = 'public'::regnamespace and prosecdef and has_function_privilege('authenticated', oid, 'execute')
     order by proname`,
  );
  // The key is name and type together, so a parameter of the same name with another type gets null
  // instead of a value that would not fit.
  const rows: Record<string, string> = {
    'p_school_id uuid': school,
    'p_school_year_id uuid': id(2, 1),
    'p_family_id uuid': id(6, 1),
    'p_student_id uuid': id(7, 1),
    'p_people uuid[]': `{${id(7, 1)}}`,
  };
  const calls = procedures.map(({ name, parameters }) => {
    const given = parameters.map((parameter) => {
      // Parameters that name the acting person get the caller: 'p_reserved_by uuid' becomes
      // p_reserved_by => private.me(), evaluated for whoever runs the statement. 'p_student_id
      // uuid' gets Lina's id in quotes, and 'p_date date' gets null. The pattern is tried first,
      // so it would win over an entry in rows.
      const value = /(_by|_by_staff|p_user_id) uuid$/.test(parameter)
        ? 'private.me()'
        : parameter in rows
          ? `'${rows[parameter]}'`
          : 'null';
      // The type is cut off and the argument passed by name, so neither the order of the
      // parameters nor their defaults matter.
      return `${parameter.split(' ')[0]} => ${value}`;
    });
    // Where nothing of this school is named, others reach their own.
    const ours =
      parameters.some((parameter) => parameter in rows) || `private.my_school() = '${school}'`;
    // The condition reads true when one of the school's rows is named. Otherwise it compares the
    // caller's own school, so users of the other school get no row for a call that would merely
    // show them their own data.
    return [name, `select from public.${name}(${given}) where ${ours}`];
  });
  // The empty list of ids keeps the strict function running, where null would not, and rules out a
  // second try row by row. least turns any number of returned rows into 1, so each call is simply
  // answered or not, and matches the single row stated for each key.
  const found = await lettersOf(
    `select key, 1 as rows, least(attempt.reached(value, '{}'), 1) as reached from json_each_text($1)`,
    [JSON.stringify(Object.fromEntries(calls))],
  );
  // 33 is the length of the longest name here, fetch_pending_payments_with_types. A longer one
  // would need a wider column in the written text as well.
  const actual = procedures.map(({ name }) => `${name.padEnd(33)} ${found(name)}`);
  assert.equal(actual.join('\n'), answered.slice(1));
});

/** What parents read of each row that they read, besides its id, school and date. */
const readByParents = `
albums                 title category created_by is_published class_id student_id level_id cover_photo_url
announcement_classes   announcement_id class_id
announcement_replies   announcement_id parent_user_id body teacher_reply teacher_replied_at
announcements          author_id title body announcement_type scope_class_id cover_photo_url attachment_urls
                       allow_comments is_published published_at updated_at
cantine_menu_images    week_start image_url uploaded_by updated_at
classes                school_year_id level_id name capacity
contracts              student_id family_id school_year_id status content_snapshot pdf_url signed_pdf_url signed_at
                       signed_by signature_code signature_auth_method refused_at refusal_reason sent_at reminder_count
                       last_reminder_at last_popup_shown_at
enrollment_dossiers    family_id submitted_by status submitted_at validated_at updated_at correction_message
                       child_first_name child_last_name child_birth_date child_gender pe_alimentation pe_hygiene
                       pe_sieste health_allergies health_blood_type health_doctor_name health_doctor_phone
                       health_insurance_company health_insurance_number health_current_treatment health_has_pai
                       health_pai_details emergency_contact emergency_phone emergency_relation doc_carnet_sante
                       doc_carte_identite doc_certificat_naissance doc_photo_enfant doc_autres preferred_level_id
                       preferred_services preferred_duration preferred_group_note student_id invoice_id
families               father_name mother_name phone_primary phone_secondary email address city emergency_contact
                       emergency_phone emergency_relation father_profession mother_profession parent_user_id
family_members         family_id user_id
fee_types              name frequency is_custom
garde_reservations     student_id family_id garde_slot_id date reserved_by reservation_type start_time end_time price
                       status billed invoice_id
garde_slots            slot_type name day_of_week start_time end_time capacity price is_active
health_records         student_id allergies chronic_conditions blood_type doctor_name doctor_phone current_treatment
                       has_pai pai_details wears_glasses notes insurance_company insurance_number vaccinations
invoice_lines          invoice_id fee_type_id description amount_mad reduction_id reduction_amount covered_periods
                       booking_id booking_day
invoices               school_year_id family_id student_id invoice_number total_mad status period bookings_month
                       due_date notes billed_parent_name billed_child_name do_not_regenerate is_auto
                       reminder_count last_reminder_at updated_at
level_fees             level_id fee_type_id amount_mad amount_mad_demi
levels                 name sort_order profile
meal_reservations      student_id family_id date reserved_by reservation_type price status cancelled billed invoice_id
                       week_booking_id
menus                  date starter main_course side dessert drink gouter week_number is_published updated_at
notifications          user_id kind details title body module action_url is_urgent is_read entity_type entity_id
                       notification_type
payments               invoice_id family_id amount_mad method status payment_date reference notes receipt_url
                       received_by declared_by updated_at
pe_daily_records       student_id recorded_by record_type date time meal_type meal_detail quantity observation
                       nap_start nap_end nap_quality diaper_type mood activity_domain activity_description photo_url
                       photo_urls photo_caption incident_type incident_location incident_action is_staff_only
                       notify_parent
photos                 album_id uploaded_by url caption
pickup_authorizations  student_id created_by authorized_name authorized_relation method cin photo_url token status
                       scanned_by scanned_at revoked_at departure_date
private_messages       sender_id recipient_id subject body attachment_urls is_read read_at reply_to_id deleted_at
                       updated_at
push_tokens            user_id expo_token platform app_version language updated_at session_id
reductions             name type value is_auto is_active cumul_rule icon applies_to applies_to_duration min_children
roles                  name
school_config          msg_parent_to_director msg_parent_to_teacher staff_specialties timezone attendance_schedule
                       attendance_min_children attendance_late_grace_min geo_pointage_enabled school_lat school_lng
                       geo_radius_m trimester_months semester_months parent_payment_declaration_enabled
                       parent_billing_visible reminder_j_minus_3_enabled reminder_j_plus_1_enabled
                       reminder_j_plus_7_enabled reminder_j_plus_15_enabled reminder_j_plus_30_enabled
                       auto_send_credentials reminder_popup_enabled reminder_banner_enabled
                       reminder_popup_threshold_days reminder_popup_snooze_hours reminder_popup_frequency
                       auto_invoice_enabled auto_invoice_day auto_invoice_trimestre_months auto_invoice_semestre_months
                       bank_name bank_rib bank_account_holder cantine_occasionnel_prix cantine_reservation_deadline
                       cantine_auto_confirm cantine_occasional_enabled cantine_menu_mode cantine_week_enabled
                       cantine_week_price garde_quotidien_prix garde_demi_journee_prix garde_demi_journee_day
                       garde_auto_confirm contract_paiement_text contract_image_text contract_parents_text
                       reglement_interieur_text contract_content_version payment_modes moments_enabled
                       moments_max_seconds moments_max_clips moments_retention_days moments_max_mb moments_daily_limit
school_years           name start_date end_date status closed_by
schools                name address city phone email logo_url ice if_fiscal patente rc cnss
student_absences       student_id date source justified reason
student_services       student_id school_year_id service fee_type_id is_active off_since off_months
students               school_year_id family_id class_id first_name last_name birth_date birth_place nationality
                       photo_url gender status pe_profile day_mode documents
supply_request_marks   request_id family_id status marked_at
supply_requests        reported_by item_type_id item_label_snapshot item_icon_snapshot qty_label notes is_urgent
                       due_date student_id class_id status brought acknowledged_at resolved_at
teacher_assignments    school_year_id teacher_id class_id subject_id is_main_teacher
users                  auth_id role_id first_name last_name email phone cin contract_type avatar_url hire_date status
                       civility access_scope teaching_specialties must_change_password`;

// The rights on columns belong to the role authenticated, which parents share with the staff. So a
// column granted for the staff's sake is open to parents too, on every row they reach, and has to
// be written down above.
test('parents read no column that was not meant for them', async () => {
  // Columns come in the order in which the table holds them and tables by name; the written list
  // must keep both orders, since the comparison is strict. The three columns that the list leaves
  // out are left out here too.
  const { rows } = await db.query<{ name: string; columns: string[] }>(
    `select c.relname as name, array_agg(attname::text order by attnum) as columns
     from pg_class c join pg_attribute on attrelid = c.oid and attnum > 0 and not attisdropped
     where relnamespace = 'public'::regnamespace and relkind in ('r', 'v')
       and attname not in ('id', 'school_id', 'created_at')
       and has_column_privilege('authenticated', c.oid, attnum, 'select')
     group by c.oid order by c.relname`,
  );
  // Picks the tables whose select column contains p or P; the flag i covers both. Only that first
  // column can match, because the pattern allows no blank or dash between the name's gap and the
  // letter. So 'roles' with DSAETP is taken, while 'reminder_messages' with D is not.
  const forParents = [...meant.matchAll(/^(\w+) +\w*p/gim)].map(([, name]) => name);
  // The written list is cut wherever a line starts with a word, so the indented lines stay with
  // their table. Splitting at any white space then gives the name first and the columns after it,
  // whatever the line breaks between them. A table that parents newly reach fails here until its
  // columns are entered, and so does one that stays in the list after they have lost it.
  assert.deepEqual(
    rows.filter(({ name }) => forParents.includes(name)),
    readByParents
      .slice(1)
      .split(/\n(?=\w)/)
      .map((table) => table.split(/\s+/))
      .map(([name, ...columns]) => ({ name, columns })),
    'what the school keeps to itself stands in a table or view of its own',
  );
});
