set check_function_bodies = off;

create table public.supply_item_types (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  label      text not null check (btrim(label) <> ''),
  icon       text not null,
  color      text not null,
  sort_order integer not null,
  is_active  boolean not null default true,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id)
);

create table public.supply_requests (
  id                  uuid primary key default gen_random_uuid(),
  school_id           uuid not null references public.schools,
  reported_by         uuid not null,
  item_type_id        uuid,
  item_label_snapshot text not null,
  item_icon_snapshot  text not null,
  qty_label           text,
  notes               text,
  is_urgent           boolean not null default false,
  due_date            date,
  student_id          uuid,
  class_id            uuid,
  status              text not null default 'pending'
    check (status in ('pending', 'acknowledged', 'resolved', 'cancelled')),
  -- How many families have brought what the whole class was asked for.
  brought             integer not null default 0,
  acknowledged_at     timestamptz,
  resolved_at         timestamptz,
  created_at          timestamptz not null default clock_timestamp(),
  constraint supply_requests_reported_by_fkey
    foreign key (school_id, reported_by) references private.accounts (school_id, id),
  constraint supply_requests_item_type_id_fkey
    foreign key (school_id, item_type_id) references public.supply_item_types (school_id, id),
  constraint supply_requests_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint supply_requests_class_id_fkey
    foreign key (school_id, class_id) references public.classes (school_id, id) on delete set null (class_id),
  constraint supply_requests_one_target check (student_id is null or class_id is null)
);
create index on public.supply_requests (school_id, created_at);
create index on public.supply_requests (student_id);
create index on public.supply_requests (class_id);

-- What one family answered to a request for the whole class. The request itself sums up: seen once a family has seen
-- it, brought once all have brought it.
create table public.supply_request_marks (
  id         uuid primary key default gen_random_uuid(),
  request_id uuid not null references public.supply_requests on delete cascade,
  family_id  uuid not null references public.families,
  status     text not null check (status in ('acknowledged', 'resolved')),
  marked_at  timestamptz not null default now(),
  created_at timestamptz not null default clock_timestamp(),
  unique (request_id, family_id)
);

alter table public.supply_item_types enable row level security;
grant select, insert (id, school_id, label, icon, color, sort_order, is_active),
  update (label, icon, color, sort_order, is_active) on public.supply_item_types to authenticated;
create policy "staff read the catalogue" on public.supply_item_types
  for select to authenticated using (school_id = (select private.my_school()) and (select private.is_staff()));
create policy "the direction adds to the catalogue" on public.supply_item_types
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes the catalogue" on public.supply_item_types
  for update to authenticated
  using (school_id = (select private.directed_school()));
create trigger supply_item_types_once before insert on public.supply_item_types
  for each row execute function private.once('school_id', 'label', 'icon', 'color');

alter table public.supply_requests enable row level security;
grant select, insert (id, school_id, reported_by, item_type_id, item_label_snapshot, item_icon_snapshot, qty_label,
                      notes, is_urgent, due_date, student_id, class_id)
  on public.supply_requests to authenticated;
create policy "staff read the requests, parents those for their children" on public.supply_requests
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff())
              or student_id in (select private.my_children())
              or class_id in (select private.my_classes())));
create policy "staff ask in their own name" on public.supply_requests
  for insert to authenticated with check (reported_by = (select private.me()) and (select private.is_staff()));
create trigger supply_requests_once before insert on public.supply_requests
  for each row execute function private.once(
    'reported_by', 'item_type_id', 'item_label_snapshot', 'qty_label', 'notes', 'is_urgent', 'due_date', 'student_id',
    'class_id');

alter table public.supply_request_marks enable row level security;
grant select on public.supply_request_marks to authenticated;
create policy "families read their marks" on public.supply_request_marks
  for select to authenticated using (family_id in (select private.my_families()));

-- Tells each family that has not brought it, once for all its children who are meant.
create function private.ask_families(request public.supply_requests, kind text) returns void
language sql security definer set search_path = '' as $$
  select private.notify(
    f.parent_user_id, kind,
    jsonb_build_object('name', string_agg(s.first_name, ', ' order by s.first_name),
                       'item', request.item_label_snapshot, 'quantity', request.qty_label, 'due', request.due_date),
    'fournitures', '/(screens)/parent-a-apporter', request.is_urgent, 'supply', request.id, 'supply')
  from public.students s join public.families f on f.id = s.family_id
  where (s.id = request.student_id or s.class_id = request.class_id) and s.status not in ('inactif', 'exclu')
    and not exists (select from public.supply_request_marks
                    where request_id = request.id and family_id = f.id and status = 'resolved')
  group by f.id
$$;

create function private.tell_supply() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.ask_families(new, 'supply');
  return null;
end $$;
create trigger supply_requests_tell after insert on public.supply_requests
  for each row execute function private.tell_supply();

-- Nobody is left to bring what a deleted group was asked for.
create function private.cancel_supplies() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.supply_requests set status = 'cancelled'
  where class_id = old.id and status in ('pending', 'acknowledged');
  return old;
end $$;
create trigger classes_cancel_supplies before delete on public.classes
  for each row execute function private.cancel_supplies();

-- The families that a request for a whole class reaches.
create function private.families_of(class uuid) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select distinct family_id from public.students
  where class_id = class and status not in ('inactif', 'exclu') and family_id is not null
$$;

-- When a child leaves or changes group, its family has read what means none of its children any more.
create function private.forget_supplies() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.notifications n set is_read = true
  from public.families f, public.supply_requests r
  where f.id = new.family_id and n.user_id = f.parent_user_id and not n.is_read
    and n.entity_type = 'supply' and n.entity_id = r.id
    and not exists (select from public.students s
                    where s.family_id = f.id and s.status not in ('inactif', 'exclu')
                      and (s.id = r.student_id or s.class_id = r.class_id));
  return null;
end $$;
create trigger students_forget_supplies after update of status, class_id on public.students
  for each row execute function private.forget_supplies();

create trigger supply_requests_settled after update of status on public.supply_requests
  for each row when (new.status in ('resolved', 'cancelled')) execute function private.settled('supply', 'supply');

-- Staff move a request for everybody. A parent moves one for the own child; on one for the whole class the parent's
-- answer is a mark of that family alone. Its notice then counts as read.
create function private.move_supply(p_request uuid, p_status text) returns public.supply_requests
language plpgsql security definer set search_path = '' as $$
declare
  request public.supply_requests;
  family  uuid;
  current text;
begin
  select * into request from public.supply_requests
  where id = p_request and school_id = private.my_school()
    and (private.is_staff()
         or p_status <> 'cancelled' and (student_id in (select private.my_children())
                                         or class_id in (select private.my_classes())))
  for no key update;
  if request.id is null then
    perform private.deny();
  end if;
  if not private.is_staff() and request.class_id is not null then
    family := (select private.my_families());
  end if;
  current := request.status;
  if family is not null and current not in ('resolved', 'cancelled') then
    current := coalesce(
      (select status from public.supply_request_marks where request_id = p_request and family_id = family), 'pending');
  end if;
  perform private.read_notice('supply', p_request);
  -- Seen or brought twice is once.
  if current = p_status then
    return request;
  elsif current in ('resolved', 'cancelled') then
    perform private.refuse('REQUEST_CLOSED', 'Cette demande est déjà close');
  end if;
  if family is not null then
    insert into public.supply_request_marks (request_id, family_id, status) values (p_request, family, p_status)
    on conflict (request_id, family_id) do update set status = excluded.status, marked_at = excluded.marked_at;
    p_status := case when exists (select private.families_of(request.class_id)
                                  except select family_id from public.supply_request_marks
                                  where request_id = p_request and status = 'resolved')
                     then 'acknowledged' else 'resolved' end;
  elsif p_status = 'acknowledged' and request.class_id is not null then
    -- On the families' behalf.
    insert into public.supply_request_marks (request_id, family_id, status)
    select p_request, private.families_of(request.class_id), p_status
    on conflict do nothing;
  end if;
  update public.supply_requests
  set status = p_status,
      brought = (select count(*) from public.supply_request_marks where request_id = p_request and status = 'resolved'),
      acknowledged_at = coalesce(acknowledged_at, case when p_status = 'acknowledged' then now() end),
      resolved_at = case when p_status = 'resolved' then now() end
  where id = p_request
  returning * into request;
  return request;
end $$;

-- Staff, and the parents that the request reaches.
create function public.rpc_acknowledge_supply(p_request_id uuid) returns public.supply_requests
language sql security definer set search_path = '' as $$ select private.move_supply(p_request_id, 'acknowledged') $$;
create function public.rpc_resolve_supply(p_request_id uuid) returns public.supply_requests
language sql security definer set search_path = '' as $$ select private.move_supply(p_request_id, 'resolved') $$;
-- Staff.
create function public.rpc_cancel_supply(p_request_id uuid) returns public.supply_requests
language sql security definer set search_path = '' as $$ select private.move_supply(p_request_id, 'cancelled') $$;
grant execute on function public.rpc_acknowledge_supply, public.rpc_resolve_supply, public.rpc_cancel_supply
  to authenticated;
