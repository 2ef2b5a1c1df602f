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

create function private.tell_supply() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.notify_family(
    id, 'supply',
    jsonb_build_object('item', new.item_label_snapshot, 'quantity', new.qty_label, 'due', new.due_date),
    'fournitures', '/(screens)/parent-a-apporter', new.is_urgent, 'supply', new.id, 'supply')
  from public.students
  where id = new.student_id or (class_id = new.class_id and status not in ('inactif', 'exclu'));
  return null;
end $$;
create trigger supply_requests_tell after insert on public.supply_requests
  for each row execute function private.tell_supply();

-- The families that a request for a whole class reaches.
create function private.families_of(class uuid) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select distinct family_id from public.students
  where class_id = class and status not in ('inactif', 'exclu') and family_id is not null
$$;

-- Staff move a request for everybody. A parent moves one for the own child; on one for the whole class the parent's
-- answer is a mark of that family alone.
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
  if current in ('resolved', 'cancelled') then
    perform private.refuse('REQUEST_CLOSED', 'Cette demande est déjà close');
  end if;
  -- Seen twice is seen once.
  if current = p_status then
    return request;
  end if;
  if family is not null then
    insert into public.supply_request_marks (request_id, family_id, status) values (p_request, family, p_status)
    on conflict (request_id, family_id) do update set status = excluded.status, marked_at = excluded.marked_at;
    if not exists (select private.families_of(request.class_id)
                   except select family_id from public.supply_request_marks
                   where request_id = p_request and status = 'resolved') then
      p_status := 'resolved';
    elsif request.status = 'pending' then
      p_status := 'acknowledged';
    else
      return request;
    end if;
  elsif p_status = 'acknowledged' and request.class_id is not null then
    -- On the families' behalf.
    insert into public.supply_request_marks (request_id, family_id, status)
    select p_request, private.families_of(request.class_id), p_status
    on conflict do nothing;
  end if;
  update public.supply_requests
  set status = p_status,
      acknowledged_at = case when p_status = 'acknowledged' then now() else acknowledged_at end,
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
