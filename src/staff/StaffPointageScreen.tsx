/*
 * Shows one day's staff attendance, either grouped by status or as one list by name. The chosen
 * date drives a load of people, clock-ins and settings, from which staffOfDay builds one StaffDay
 * per person. Search comes next, then the chip filter and the split into sections, and the result
 * is flattened into rows for a single list. The figures on the chips are taken before the search,
 * so typing narrows the list but not the counts. Tapping a person opens the detail route.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchAttendanceSettings } from '@/data/attendance';
import { localDay } from '@/data/day';
import { fetchAllStaff } from '@/data/staff';
import { fetchStaffAttendanceByDate } from '@/data/staffClock';
import { byName } from '@/i18n/names';
import { getSchoolId } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  EmptyState,
  JournalChoice,
  LoadList,
  fullNameOf,
  nameOf,
  ScreenHeader,
  SearchField,
  SkeletonSec,
  useLoad,
  useNow,
  useOpen,
  useShownDay,
} from '@/ui';

import {
  filterStaff,
  findStaff,
  isOpen,
  sectionsOf,
  type StaffDay,
  type StaffFilter,
  staffOfDay,
  type StaffStatus,
} from './clockedDay';
import { CountChips } from './parts/CountChips';
import { DaySummary } from './parts/DaySummary';
import { StaffDayRow } from './parts/StaffDayRow';
import { STATUS_LOOKS } from './parts/staffDayLook';

/**
 * 'jour' groups the people under status headings, with the day's figures above; 'personnel' is one
 * list by name without either.
 */
type Shown = 'jour' | 'personnel';
/**
 * Shares the list with StaffDay and is told apart by its `heading` key, so StaffDay must not gain
 * a field of that name.
 */
type Heading = { heading: StaffStatus; count: number };

/** Who of the staff has come on a day, when, and from where. */
export function StaffPointageScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const today = useNow(localDay);
  const { shown: date, show, follow } = useShownDay(localDay);
  follow();
  const [view, setView] = useState<Shown>('jour');
  // Stays set while the personnel view ignores it, and applies again on the way back to the day
  // view.
  const [filter, setFilter] = useState<StaffFilter>('tous');
  const [query, setQuery] = useState('');
  // All three requests are started together. The date is the dependency because both the people
  // and the clock-ins are asked for by day.
  const load = useLoad(
    () => ({
      people: fetchAllStaff(getSchoolId(), date),
      clockIns: fetchStaffAttendanceByDate(getSchoolId(), date),
      settings: fetchAttendanceSettings(getSchoolId()),
    }),
    [date],
  );

  const { data } = load;
  // Stays empty until the data is there, which the rows and figures below pass on as "not loaded
  // yet" rather than as an empty staff.
  const staff = useMemo(
    () => data && staffOfDay(data.people, data.clockIns, date, data.settings),
    [data, date],
  );
  // Counts as open until the settings have loaded, so that a day is not presented as closed merely
  // because its schedule is still unknown.
  const open = !data || isOpen(date, data.settings);
  // Undefined means still loading, an empty array means nobody to show. In the day view two late
  // people and one on time become five rows: heading late (2), two people, heading present (1),
  // one person. The sort works in place, but on the new array that findStaff returns, so the
  // memoised `staff` keeps its order. The personnel view skips filterStaff and thus also lists
  // people who were not expected that day.
  const rows = useMemo((): (Heading | StaffDay)[] | undefined => {
    if (!staff) return undefined;
    const found = findStaff(staff, query);
    if (view === 'personnel') {
      return found.sort((a, b) => byName(nameOf(a), nameOf(b)));
    }
    return sectionsOf(filterStaff(found, filter), open).flatMap(({ status, data }) => [
      { heading: status, count: data.length },
      ...data,
    ]);
  }, [staff, query, view, filter, open]);

  // Kept stable between renders because each row receives it. A missing avatar is sent as an empty
  // string, so the route parameter is a string either way.
  const openMonth = useCallback(
    (person: StaffDay) =>
      openScreen({
        pathname: '/staff-pointage-detail',
        params: {
          userId: person.id,
          name: fullNameOf(person),
          avatar: person.avatar_url ?? '',
          role: person.role_name,
        },
      }),
    [openScreen],
  );

  // Late people count as present too: five on time and two late give present 7 and late 2, so the
  // chips do not add up to the total. On a closed day the absent figure is a dash, since nobody
  // was due to come.
  const figures = staff && {
    total: filterStaff(staff, 'tous').length,
    present: filterStaff(staff, 'present').length,
    late: filterStaff(staff, 'late').length,
    absent: open ? filterStaff(staff, 'absent').length : '—',
  };
  // Keys are the status for a heading and the id for a person. A row's neighbours decide whether
  // it is first or last in its group: in heading, A, B, heading, C, A is first, B is last and C is
  // both. The assertions on `rows` hold because an item is rendered only when rows exist. When the
  // list is empty, a search or the personnel view gets the general text, and the plain day view
  // the one about clock-ins.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('pointageStaff.title')} />
      <LoadList
        load={load}
        data={rows}
        keyExtractor={(row) => ('heading' in row ? row.heading : row.id)}
        renderItem={({ item, index }) =>
          'heading' in item ? (
            <SectionHeading {...item} />
          ) : (
            <StaffDayRow
              person={item}
              open={open}
              brief={view === 'personnel'}
              first={index === 0 || 'heading' in rows![index - 1]!}
              last={index === rows!.length - 1 || 'heading' in rows![index + 1]!}
              onOpen={openMonth}
            />
          )
        }
        skeleton={<SkeletonSec cells={6} />}
        empty={
          view === 'personnel' || query.trim() ? (
            <EmptyState
              icon={view === 'personnel' ? 'people-outline' : 'search-outline'}
              title={t('common.empty')}
            />
          ) : (
            <EmptyState icon="calendar-outline" title={t('pointageStaff.aucunPointage')} />
          )
        }
        // A failed load leaves the page to its error.
        ListHeaderComponent={
          load.error === null ? (
            <View style={styles.head}>
              <View style={styles.inset}>
                <JournalChoice
                  items={[
                    { id: 'jour', label: t('pointageStaff.vueJour'), icon: 'calendar-outline' },
                    {
                      id: 'personnel',
                      label: t('pointageStaff.vuePersonnel'),
                      icon: 'people-outline',
                    },
                  ]}
                  value={view}
                  onChange={setView}
                />
              </View>
              {view === 'jour' && (
                <>
                  <DaySummary
                    date={date}
                    today={today}
                    open={open}
                    onDate={show}
                    figures={figures}
                  />
                  <CountChips
                    chips={[
                      {
                        id: 'tous',
                        label: t('common.all'),
                        count: figures?.total,
                        color: T.indigo,
                      },
                      {
                        id: 'present',
                        label: t('pointageStaff.kpiPresences'),
                        count: figures?.present,
                        color: T.green,
                      },
                      {
                        id: 'late',
                        label: t('pointageStaff.kpiRetards'),
                        count: figures?.late,
                        color: T.orange,
                      },
                      {
                        id: 'absent',
                        label: t('pointageStaff.absents'),
                        count: figures?.absent,
                        color: T.red,
                      },
                    ]}
                    chosen={filter}
                    onChoose={setFilter}
                  />
                </>
              )}
              <SearchField
                placeholder={t('pointageStaff.rechercherStaff')}
                value={query}
                onChangeText={setQuery}
                boxStyle={styles.inset}
              />
            </View>
          ) : undefined
        }
      />
    </View>
  );
}

/**
 * The heading is the status itself, which picks both the translation key and the dot's colour from
 * STATUS_LOOKS.
 */
function SectionHeading({ heading, count }: Heading) {
  const { t } = useTranslation();
  const { title, color } = STATUS_LOOKS[heading];
  return (
    <View style={styles.heading}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text accessibilityRole="header" style={styles.title}>
        {t(title)}
      </Text>
      <Text style={styles.title}>{count}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginBottom: 12 },
  inset: { marginHorizontal: 16 },
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginHorizontal: 16,
    marginTop: 12,
    marginBottom: 8,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  title: {
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
});
