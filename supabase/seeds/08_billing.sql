-- A fee grid, who is subscribed to what, and this school year's invoices. Families pay within the month; the Aït Lahcen
-- (children 32 and 33) are far behind, parent@ecole.test owes the current month only, parent2@ecole.test has declared a
-- payment. The second school has prices and enrolment fees, but no month invoiced yet.
insert into public.fee_types (school_id, name, frequency) values (pg_temp.id(1, 1), 'Transport', 'mensuel');

insert into public.level_fees (school_id, level_id, fee_type_id, amount_mad, amount_mad_demi)
select l.school_id, l.id, t.id,
       case l.name when 'Crèche' then creche when 'PS' then ps else older end,
       case t.name when 'Scolarité' then 1300 end
from (values
  (1, 'Scolarité', 2200, 1900, 1800),
  (1, 'Cantine', 500, 550, 600),
  (1, 'Garde', 450, 400, 400),
  (1, 'Transport', 350, 350, 350),
  (1, 'Inscription', 1500, 1500, 1500),
  (1, 'Assurance', 200, 200, 200),
  (2, 'Scolarité', 1600, 1500, 1400),
  (2, 'Cantine', 450, 450, 450),
  (2, 'Inscription', 1000, 1000, 1000)
) price (school, fee, creche, ps, older)
join public.levels l on l.school_id = pg_temp.id(1, school)
join public.fee_types t on t.school_id = l.school_id and t.name = fee;

insert into public.reductions (school_id, name, type, value, is_auto, is_active, cumul_rule, icon, applies_to,
                               applies_to_duration, min_children)
select pg_temp.id(1, 1), name, type, value, auto, active, rule, icon,
       array(select id from public.fee_types where school_id = pg_temp.id(1, 1) and fee_types.name = any (fees)),
       duration, children
from (values
  ('Fratrie', 'pourcentage', 10, true, true, 'cumul', 'people-outline', '{Scolarité}'::text[], 'tous', 2),
  ('Paiement trimestriel', 'fixe', 50, false, true, 'meilleure_seule', 'cash-outline', '{Scolarité}', 'trimestriel', 1),
  ('Paiement annuel', 'pourcentage', 5, false, true, 'meilleure_seule', 'ribbon-outline', '{Scolarité,Cantine}', 'annuel', 1),
  ('Enfant du personnel', 'pourcentage', 30, false, true, 'cumul', 'school-outline', '{}', 'tous', 1),
  ('Offre d''ouverture', 'fixe', 200, false, false, 'meilleure_seule', 'gift-outline', '{Scolarité}', 'tous', 1)
) reduction (name, type, value, auto, active, rule, icon, fees, duration, children);

-- Adam (2) and Rayan (3) eat at home, so that their parents can book a meal now and then.
insert into public.student_services (school_id, student_id, school_year_id, service, fee_type_id)
select s.school_id, s.id, s.school_year_id, private.service_code(t.name), t.id
from (select generate_series(1, 40) union all values (201), (202)) child (number)
join public.students s on s.id = pg_temp.id(7, number)
join public.fee_types t on t.school_id = s.school_id
where case t.name
  when 'Cantine' then number % 4 > 0 and number not in (2, 3)
  when 'Garde' then number % 7 = 5
  when 'Transport' then number in (15, 25, 31, 37)
  when 'Assurance' then number < 200
  else true
end;

-- `ago` counts months, null is the enrolment. The oldest class has not been invoiced for this month yet.
create temporary table bill as
select number, ago, made, private.make_invoice(
  school_id, school_year_id, family_id, id, (select sum((line ->> 'amount_mad')::numeric
                                                        - coalesce((line ->> 'reduction_amount')::numeric, 0))
                                             from jsonb_array_elements(lines) line),
  to_char(month, 'YYYY-MM'), due, null, lines) as invoice
from (
  select number, null::integer as ago, s.*, null::date as month, lines,
         case number when 36 then now() - interval '6 days' else y.start_date - 40 + number % 20 + time '10:15' end as made,
         case number when 36 then private.next_due_date(s.school_id) else y.start_date - 4 end as due
  from (select generate_series(1, 40) union all values (201), (202)) child (number)
  join public.students s on s.id = pg_temp.id(7, number)
  join public.school_years y on y.id = s.school_year_id
  join public.classes c on c.id = s.class_id
  cross join lateral (
    select jsonb_agg(jsonb_build_object('fee_type_id', t.id, 'description', t.name, 'amount_mad', f.amount_mad)
                     order by t.name desc)
    from public.fee_types t join public.level_fees f on f.fee_type_id = t.id and f.level_id = c.level_id
    where t.frequency = 'annuel'
  ) l (lines)
  union all
  select number, ago, s.*, month, private.month_lines(s.id, s.school_year_id, to_char(month, 'YYYY-MM')),
         least(month + time '08:30', now()) - make_interval(secs => 60 - number), month + 27
  from generate_series(1, 40) number
  join public.students s on s.id = pg_temp.id(7, number) and s.status = 'actif'
  join public.school_years y on y.id = s.school_year_id
  cross join generate_series(0, 3) ago
  cross join lateral (
    select (date_trunc('month', private.school_today(s.school_id)) - make_interval(months => ago))::date
  ) m (month)
  where month >= date_trunc('month', y.start_date) and (ago > 0 or s.class_id <> pg_temp.id(3, 6))
) planned;

-- Numbered in the order and the year in which they were made.
update public.invoices set invoice_number = id;
update public.invoices
set invoice_number = 'F' || year || '-' || lpad(place::text, 5, '0'), created_at = made
from (select invoice, made, extract(year from made) as year,
             row_number() over (partition by number > 200, extract(year from made) order by made, number) as place
      from bill) numbered
where id = invoice;
truncate private.invoice_counters;
insert into private.invoice_counters (school_id, year, last)
select school_id, extract(year from created_at), count(*) from public.invoices group by 1, 2;

insert into public.payments (school_id, invoice_id, family_id, amount_mad, method, status, payment_date, reference,
                             received_by, created_at)
select school_id, id, family_id, case part when 1 then total_mad else round(total_mad / 2, -2) end, method, 'confirme',
       least(made::date + number * 7 % 19, private.school_today(school_id)),
       case method when 'cheque' then (7402150 + number * 37)::text when 'virement' then 'VIR-' || 20418 + number * 53 end,
       pg_temp.id(4, case when number > 200 then 201 else 1 end),
       least(made + make_interval(days => number * 7 % 19, hours => 2), now())
from bill
join public.invoices on id = invoice
cross join lateral (select case
  when ago is null then case when number in (33, 36, 202) then 0 else 1 end
  when number in (32, 33) then 0
  when ago = 0 then case when number in (5, 9, 14, 17, 21, 24, 28) then 1 when number = 10 then 0.5 else 0 end
  when number = 23 or ago = 1 and number in (11, 30) then 0.5
  when ago = 1 and number in (3, 26, 37) then 0
  else 1
end) p (part)
cross join lateral (
  select (array['especes', 'virement', 'cheque', 'especes', 'versement'])[number % 5 + 1]
) m (method)
where part > 0;

update public.invoices set status = 'annule', do_not_regenerate = true, notes = 'En voyage tout le mois'
where id = (select invoice from bill where number = 34 and ago = 0);

-- What remains of their oldest open invoice, as two parents have declared it.
insert into public.payments (school_id, invoice_id, family_id, amount_mad, method, status, payment_date, reference, notes,
                             declared_by, created_at)
select distinct on (number) i.school_id, i.id, i.family_id,
       i.total_mad - (select coalesce(sum(amount_mad), 0) from public.payments where invoice_id = i.id), method, 'en_attente',
       private.school_today(i.school_id), reference, note, f.parent_user_id, now() - make_interval(hours => number)
from (values
  (3, 'virement', 'VIR-48213', 'Virement fait ce matin'),
  (11, 'especes', null, null)
) declaration (child, method, reference, note)
join bill on number = child
join public.invoices i on i.id = invoice and i.status not in ('paye', 'annule')
join public.families f on f.id = i.family_id
order by number, i.due_date;

-- The families that are late have been reminded, one of them again and again.
insert into public.reminder_messages (school_id, family_id, invoice_ids, channel, message, sent_by, created_at)
select school_id, family_id, array_agg(id order by due_date), channel,
       case when channel <> 'call' then 'Bonjour, merci de régulariser vos factures en retard.' end,
       pg_temp.id(4, 1), now() - make_interval(days => days, hours => 3)
from public.invoices
join (values (9, 'sms'), (5, 'call'), (2, 'whatsapp')) reminder (days, channel) on days = 2 or family_id = pg_temp.id(6, 27)
where status = 'en_retard' and school_id = pg_temp.id(1, 1) and due_date < current_date - days
group by school_id, family_id, days, channel;
update public.invoices i set reminder_count = sent, last_reminder_at = latest
from (select invoice, count(*) as sent, max(created_at) as latest
      from public.reminder_messages, unnest(invoice_ids) invoice group by invoice) r
where i.id = r.invoice;

insert into public.auto_invoice_runs (school_id, period, dry_run, status, started_at, total_amount, invoices_created,
                                      invoices_skipped, triggered_by, created_at)
select school_id, period, false, 'completed', min(i.created_at), sum(total_mad), count(*), 40 - count(*),
       pg_temp.id(4, 1), min(i.created_at)
from public.invoices i join bill on invoice = i.id where period is not null group by school_id, period;

drop table bill;
