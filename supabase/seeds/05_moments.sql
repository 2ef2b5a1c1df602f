-- What parent@ecole.test finds on the first look: something new of each child, and one of Lina that soon disappears.
-- The videos lie in files/moments.
insert into private.moments (id, school_id, author_id, caption, duration_ms, width, height, video_bytes, thumb_bytes,
                             reserved_at, ready_at, expires_at, warned)
select pg_temp.id(0, number), pg_temp.id(1, 1), pg_temp.id(4, author), caption, seconds * 1000, width, height, 150000,
       25000, ready, ready, ready + interval '30 days', ready < now() - interval '27 days'
from (values
  (1, 4, 'Six cubes, et la tour tient debout !', 6, 540, 960, interval '40 minutes'),
  (2, 5, 'Des bulles plein le jardin', 5, 540, 960, interval '1 day'),
  (3, 4, 'Notre arc-en-ciel de la pluie', 5, 960, 540, interval '28 days')
) clip (number, author, caption, seconds, width, height, ago)
cross join lateral (select now() - ago as ready) clock;

insert into private.moment_students (moment_id, student_id)
select pg_temp.id(0, moment), id
from public.students, (values (1, 3), (2, 1), (3, 3)) clip (moment, class)
where class_id = pg_temp.id(3, class);

-- Some of the parents have watched. The family that everybody tries out has seen the oldest one alone.
insert into private.moment_marks (moment_id, user_id, viewed_at)
select distinct m.id, f.parent_user_id, m.ready_at + interval '20 minutes'
from private.moments m
join private.moment_students c on c.moment_id = m.id
join public.students s on s.id = c.student_id
join public.families f on f.id = s.family_id
where case f.parent_user_id when pg_temp.id(4, 101) then m.id = pg_temp.id(0, 3)
      else pg_temp.dice(right(f.id::text, 4)::integer, 0, right(m.id::text, 1)::integer) < 70 end
  and f.parent_user_id is not null;
