set check_function_bodies = off;

create table public.students (
  id             uuid primary key default gen_random_uuid(),
  school_id      uuid not null references public.schools,
  school_year_id uuid,
  family_id      uuid,
  class_id       uuid,
  first_name     text not null,
  last_name      text not null,
  birth_date     date,
  birth_place    text,
  nationality    text,
  photo_url      text,
  gender         text check (gender in ('M', 'F')),
  status         text not null default 'actif' check (status in ('actif', 'paiement_requis', 'inactif', 'exclu')),
  -- Plain values: a screen that is to show an object closes.
  pe_profile     jsonb not null default '{}'
    check (not jsonb_path_exists(pe_profile, 'strict $.* ? (@.type() == "object" || @.type() == "array")'))
    check (jsonb_typeof(pe_profile -> 'regime') in ('string', 'null')),
  day_mode       text check (day_mode = 'demi'),
  documents      jsonb,
  created_at     timestamptz not null default clock_timestamp(),
  constraint students_school_year_id_fkey
    foreign key (school_id, school_year_id) references public.school_years (school_id, id),
  constraint students_family_id_fkey foreign key (school_id, family_id) references public.families (school_id, id),
  constraint students_class_id_fkey
    foreign key (school_id, class_id) references public.classes (school_id, id) on delete set null (class_id),
  unique (school_id, id)
);
create index on public.students (family_id);
create index on public.students (class_id);
create index on public.students (photo_url);

create table public.health_records (
  id                 uuid primary key default gen_random_uuid(),
  school_id          uuid not null references public.schools,
  student_id         uuid not null unique,
  allergies          text[],
  chronic_conditions text[],
  blood_type         text,
  doctor_name        text,
  doctor_phone       text,
  current_treatment  text,
  has_pai            boolean,
  pai_details        text,
  wears_glasses      boolean,
  notes              text,
  insurance_company  text,
  insurance_number   text,
  vaccinations       jsonb not null default '[]',
  created_at         timestamptz not null default clock_timestamp(),
  constraint health_records_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id)
);

alter table public.students enable row level security;
grant select,
  insert (id, school_id, school_year_id, family_id, class_id, first_name, last_name, birth_date, birth_place,
          nationality, photo_url, gender, status, pe_profile),
  update (school_year_id, class_id, first_name, last_name, birth_date, birth_place, nationality, photo_url, gender,
          status, pe_profile)
  on public.students to authenticated;
-- All of the school's children for every member of the staff: at the door anyone may hand a child over.
create policy "staff read the children, parents their own" on public.students
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or family_id in (select private.my_families())));
create policy "the direction adds children" on public.students
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "staff and parents change their children" on public.students
  for update to authenticated
  using (school_id = (select private.my_school()) and id in (select private.reachable_students()));
create trigger students_once before insert on public.students
  for each row execute function private.once(
    'school_id', 'family_id', 'class_id', 'first_name', 'last_name', 'birth_date');

alter table public.health_records enable row level security;
grant select,
  insert (school_id, student_id, allergies, chronic_conditions, blood_type, doctor_name, doctor_phone,
          current_treatment, has_pai, pai_details, wears_glasses, notes, insurance_company, insurance_number),
  update (school_id, student_id, allergies, chronic_conditions, blood_type, doctor_name, doctor_phone,
          current_treatment, has_pai, pai_details, wears_glasses, notes, insurance_company, insurance_number)
  on public.health_records to authenticated;
create policy "staff and parents read their children's health" on public.health_records
  for select to authenticated
  using (school_id = (select private.my_school()) and student_id in (select private.reachable_students()));
create policy "staff and parents record their children's health" on public.health_records
  for insert to authenticated with check (student_id in (select private.reachable_students()));
create policy "staff and parents change their children's health" on public.health_records
  for update to authenticated
  using (school_id = (select private.my_school()) and student_id in (select private.reachable_students()));

-- Everybody: whether the caller reads the child's health record, so that a hidden one is not taken for an empty one.
create function public.may_read_health(p_student_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from private.reachable_students() id where id = p_student_id)
$$;
grant execute on function public.may_read_health to authenticated;

-- The edit form sends every column, so a parent's values are compared, not the columns sent.
create function private.guard_student() returns trigger
language plpgsql set search_path = '' as $$
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  if new.status <> old.status
     and not (private.is_direction() and new.status in ('actif', 'paiement_requis')) then
    perform private.deny();
  end if;
  -- The year decides what is billed. Teachers move a child to another group, and `follow_class` does the rest.
  if new.school_year_id is distinct from old.school_year_id
     and not (private.is_direction() or private.is_office()) then
    perform private.deny();
  end if;
  if not private.is_staff() then
    if to_jsonb(new) - '{pe_profile,photo_url}'::text[] <> to_jsonb(old) - '{pe_profile,photo_url}'::text[] then
      perform private.deny();
    end if;
  end if;
  -- A child's photo is shown to its parents and to all staff: naming another's file here would open that file to them.
  if new.photo_url is distinct from old.photo_url and new.photo_url <> ''
     and not private.may_read_file(new.photo_url) then
    perform private.deny();
  end if;
  return new;
end $$;
create trigger students_guard before update on public.students
  for each row execute function private.guard_student();

-- Every member, with the caller's own rights: the children of the classes that the caller may open.
create function public.students_for_me() returns setof public.students
language sql stable set search_path = '' as $$
  select * from public.students where class_id in (select id from public.classes_for_me())
$$;
grant execute on function public.students_for_me to authenticated;

-- With the caller's own rights: how many families there are, and how many of them have an account.
create function public.count_parent_accounts(p_school_id uuid) returns table (families integer, with_account integer)
language sql stable set search_path = '' as $$
  select count(*)::integer, count(parent_user_id)::integer from public.families where school_id = p_school_id
$$;
grant execute on function public.count_parent_accounts to authenticated;

-- With the caller's own rights: a page of the families by the father's name, behind the one named by p_after, with the
-- children that are there. The search looks at names, addresses and phones; from three digits on at the digits alone,
-- however a number was written.
create function public.list_parent_accounts(
  p_school_id uuid, p_limit integer, p_after uuid default null, p_has_account boolean default null,
  p_query text default ''
)
returns table (
  id uuid, father_name text, mother_name text, phone_primary text, phone_secondary text, email text,
  parent_user_id uuid, children jsonb, user_status text, user_email text
)
language sql stable set search_path = '' as $$
  with family as (
    select f.*, row(f.father_name is null, lower(f.father_name), f.id) as place
    from public.families f where f.school_id = p_school_id
  )
  select f.id, f.father_name, f.mother_name, f.phone_primary, f.phone_secondary, f.email, f.parent_user_id, c.children,
         u.status, u.email
  from family f
  left join public.users u on u.id = f.parent_user_id
  cross join lateral (
    select coalesce(jsonb_agg(jsonb_build_object(
                      'id', s.id, 'first_name', s.first_name, 'last_name', s.last_name,
                      'class_name', coalesce(g.name, '')) order by s.first_name, s.id), '[]'),
           string_agg(s.first_name || ' ' || s.last_name, ' ' order by s.first_name, s.id)
    from public.students s left join public.classes g on g.id = s.class_id
    where s.family_id = f.id and s.status = 'actif'
  ) c (children, names)
  cross join lateral (select regexp_replace(p_query, '\D', '', 'g')) q (digits)
  where (p_has_account is null or p_has_account = (f.parent_user_id is not null))
    and (p_after is null or f.place > (select l.place from family l where l.id = p_after))
    and (strpos(lower(concat_ws(' ', nullif(f.father_name, ''), nullif(f.mother_name, ''), nullif(f.email, ''),
                                nullif(u.email, ''), nullif(f.phone_primary, ''), nullif(f.phone_secondary, ''),
                                c.names)), lower(p_query)) > 0
         or length(q.digits) >= 3
            and strpos(regexp_replace(concat(f.phone_primary, f.phone_secondary), '\D', '', 'g'), q.digits) > 0)
  order by f.place
  limit p_limit
$$;
grant execute on function public.list_parent_accounts to authenticated;

-- Staff and parents of the child. Entries are named by their place in the list, counted from 0.
create function public.manage_vaccination(
  p_school_id uuid, p_student_id uuid, p_action text,
  p_index integer default null, p_name text default null, p_date date default null, p_status text default null
) returns public.health_records
language plpgsql security definer set search_path = '' as $$
declare
  record public.health_records;
  entry  jsonb := jsonb_build_object('name', btrim(p_name), 'date', p_date, 'status', p_status);
begin
  perform private.must_be_school(p_school_id);
  if not exists (select from private.reachable_students() id where id = p_student_id) then
    perform private.deny();
  end if;
  if p_action is null or p_action not in ('add', 'update', 'delete') then
    perform private.refuse('BAD_ACTION', 'Action inconnue');
  end if;
  if p_action <> 'delete'
     and (coalesce(btrim(p_name), '') = '' or coalesce(p_status, '') not in ('fait', 'a_faire')) then
    perform private.refuse('BAD_VACCINATION', 'Indiquez le vaccin et son statut');
  elsif p_date not between '1900-01-01' and '2200-01-01' then
    perform private.refuse('BAD_DATE', 'Date invalide');
  end if;

  if p_action = 'add' then
    insert into public.health_records (school_id, student_id) values (p_school_id, p_student_id)
    on conflict (student_id) do nothing;
  end if;
  select * into record from public.health_records where student_id = p_student_id for no key update;
  if p_action <> 'add'
     and coalesce(p_index not between 0 and jsonb_array_length(record.vaccinations) - 1, true) then
    perform private.refuse('VACCINATION_NOT_FOUND', 'Vaccin introuvable');
  end if;

  update public.health_records
  set vaccinations = case p_action
        -- One that stands already was sent before, and only the answer got lost.
        when 'add' then vaccinations || case when vaccinations @> jsonb_build_array(entry) then '[]' else entry end
        when 'update' then jsonb_set(vaccinations, array[p_index::text], entry)
        else vaccinations - p_index
      end
  where id = record.id
  returning * into record;
  return record;
end $$;
grant execute on function public.manage_vaccination to authenticated;

-- A child who is put into a group of the active year belongs to that year from then on.
create function private.follow_class() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.school_year_id := coalesce(
    (select y.id from public.classes c join public.school_years y on y.id = c.school_year_id
     where c.id = new.class_id and y.status = 'active'),
    new.school_year_id);
  return new;
end $$;
-- Triggers run in the order of their names: this one after the guard, which compares what was sent.
create trigger students_year_follows_class before update of class_id on public.students
  for each row when (new.class_id is distinct from old.class_id) execute function private.follow_class();

-- What a child takes along into another school year: its services, switched on or off as they were. What its parents
-- have not signed by then is void; a contract for the new year that they have not signed either names the new group.
create function private.carry_over() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.student_services (school_id, student_id, school_year_id, service, fee_type_id, is_active,
                                       off_since, off_months)
  select school_id, student_id, new.school_year_id, service, fee_type_id, is_active, off_since, off_months
  from public.student_services
  where student_id = new.id and school_year_id = old.school_year_id
  on conflict do nothing;
  perform private.cancel_open_contracts(new.id, new.school_year_id);
  update public.contracts set content_snapshot = private.contract_snapshot(new.id), pdf_url = null
  where student_id = new.id and school_year_id = new.school_year_id and signed_at is null;
  return null;
end $$;
create trigger students_carry_over after update on public.students
  for each row when (new.school_year_id <> old.school_year_id) execute function private.carry_over();

-- The direction. `p_decisions` is a JSON list of {studentId, decision "promote" or "repeat"}. A child for whom the
-- target year has no class of the right level keeps its place and counts as skipped; one who is in that year already
-- moves no more. The children of one class stay together as long as the new one has places.
create function public.execute_promotion(p_school_id uuid, p_target_year_id uuid, p_decisions text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  move      record;
  old_class uuid;
  target    uuid;
  promoted  integer := 0;
  skipped   integer := 0;
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  if not exists (select from public.school_years where id = p_target_year_id and school_id = p_school_id) then
    perform private.refuse('NO_SCHOOL_YEAR', 'Année scolaire introuvable');
  end if;
  if p_decisions is null or not p_decisions is json array then
    perform private.refuse('BAD_DECISIONS', 'Décisions illisibles');
  end if;

  for move in
    select d.decision, s.id as student_id, s.school_year_id, s.class_id, c.name as class_name, l.sort_order,
           l.id as level_id, count(*) over (partition by s.class_id, d.decision) as classmates
    from jsonb_to_recordset(p_decisions::jsonb) d ("studentId" text, decision text)
    left join public.students s
      on s.id::text = d."studentId" and s.school_id = p_school_id and s.status not in ('inactif', 'exclu')
    left join public.classes c on c.id = s.class_id
    left join public.levels l on l.id = c.level_id
    -- Twins go first, so that the last place does not part them.
    order by s.class_id, d.decision, count(*) over (partition by s.class_id, s.family_id) desc, s.family_id, s.id
  loop
    if move.decision is null or move.decision not in ('promote', 'repeat') then
      perform private.refuse('BAD_DECISIONS', 'Décision inconnue');
    elsif move.school_year_id = p_target_year_id then
      promoted := promoted + 1;
      continue;
    end if;
    if move.class_id is distinct from old_class then
      old_class := move.class_id;
      target := null;
    end if;
    select c.id into target
    from public.classes c
    cross join lateral (
      select count(*) from public.students where class_id = c.id and status not in ('inactif', 'exclu')
    ) s (taken)
    where c.school_year_id = p_target_year_id
      and c.level_id = case move.decision
        when 'repeat' then move.level_id
        else (select id from public.levels
              where school_id = p_school_id and sort_order > move.sort_order
              order by sort_order limit 1)
      end
    order by c.id = target and coalesce(taken < c.capacity, true) desc,
             greatest(taken + move.classmates - c.capacity, 0), c.name = move.class_name desc, taken, c.name
    limit 1;
    if target is null then
      skipped := skipped + 1;
    else
      update public.students set class_id = target, school_year_id = p_target_year_id
      where id = move.student_id and school_year_id is distinct from p_target_year_id;
      promoted := promoted + 1;
    end if;
  end loop;
  return jsonb_build_object('promoted', promoted, 'skipped', skipped);
end $$;
grant execute on function public.execute_promotion to authenticated;

-- The operator, once the groups of the active year are made: moves up every child who is not in that year yet.
create function private.promote_children(p_director_email text) returns jsonb
language plpgsql set search_path = '' as $$
declare
  school uuid := private.act_for(p_director_email);
  target uuid := (select id from public.school_years where school_id = school and status = 'active');
begin
  return public.execute_promotion(school, target, (
    select coalesce(json_agg(json_build_object('studentId', id, 'decision', 'promote')), '[]')::text
    from public.students
    where school_id = school and status not in ('inactif', 'exclu') and school_year_id is distinct from target
  ));
end $$;
