/*
 * Renders one person's row in a day's list, with a press that opens that person. In brief form the
 * day is summed up by one pill; otherwise a coloured bar at the edge goes with the arrival,
 * departure, duration and place. The pill picks its colours itself, while the bar and the times
 * take theirs from `STATUS_LOOKS`.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { inHours } from '@/i18n/dates';
import { ink, T } from '@/theme/tokens';
import { Avatar, CardRow, fullNameOf, Icon, RowTexts } from '@/ui';

import type { StaffDay } from '../clockedDay';

import { Place } from './Place';
import { STATUS_LOOKS } from './staffDayLook';

/** Holds to the end of the line, over parts of other colours too. */
const TO_THE_RIGHT = '\u2066';

type Props = {
  person: StaffDay;
  /** On a closed day nobody is missing. */
  open: boolean;
  /** One word in place of the day's times. */
  brief: boolean;
  first: boolean;
  last: boolean;
  /**
   * Gets the person as its argument, so one function can serve all rows.
   */
  onOpen: (person: StaffDay) => void;
};

/**
 * `memo` compares the props by identity: it spares a render only if the parent passes the same
 * `person` object and the same `onOpen` as before.
 */
export const StaffDayRow = memo(function StaffDayRow({
  person,
  open,
  brief,
  first,
  last,
  onOpen,
}: Props) {
  // A missing or empty first name gives "?", a missing last name nothing: with only the last name
  // Martin the result is "?M".
  const initials = (person.first_name?.[0] ?? '?') + (person.last_name?.[0] ?? '');
  return (
    <CardRow first={first} last={last} onPress={() => onOpen(person)} style={styles.row}>
      {!brief && (
        <View style={[styles.bar, { backgroundColor: STATUS_LOOKS[person.status].color }]} />
      )}
      <Avatar
        uri={person.avatar_url}
        initials={initials}
        size={42}
        color={T.indigo}
        borderRadius={14}
      />
      <RowTexts oneLine title={fullNameOf(person)} detail={person.role_name} />
      {brief ? <Pill person={person} open={open} /> : <Times person={person} />}
      <Icon name="chevron-forward" size={16} color={T.g3} />
    </CardRow>
  );
});

function Pill({ person: { expected, status, arr }, open }: Pick<Props, 'person' | 'open'>) {
  const { t } = useTranslation();
  // The order matters: being present or late counts even on a closed day. Only then does "absent"
  // apply, and just to somebody expected on an open day; a person who wasn't expected gets the
  // dash.
  const [text, color] =
    status === 'present'
      ? [arr, T.green]
      : status === 'late'
        ? [t('pointageStaff.retard'), T.orange]
        : open && expected
          ? [t('pointageStaff.absent'), T.red]
          : ['—', T.placeholder];
  return (
    <View style={[styles.pill, { backgroundColor: `${color}15` }]}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text style={[styles.pillText, { color: ink(color) }]}>{text}</Text>
    </View>
  );
}

function Times({ person }: Pick<Props, 'person'>) {
  const { t } = useTranslation();
  const { status, arr, dep, dur } = person;
  const { color } = STATUS_LOOKS[status];
  // Has to come before the times are put together, as joining a null to the direction mark would
  // print the word "null".
  if (arr === null) {
    return <Text style={[styles.time, { color: ink(color) }]}>{t('pointageStaff.absent')}</Text>;
  }
  // Without a departure the arrival stands alone, with no arrow. The duration is compared with
  // null, so that one of 0 is still shown.
  return (
    <View style={styles.times}>
      <Text style={[styles.time, { color: ink(color) }]}>
        {TO_THE_RIGHT + arr}
        {dep && <Text style={styles.departure}>{` → ${dep}`}</Text>}
      </Text>
      <View style={styles.facts}>
        {dur !== null && <Text style={styles.duration}>{inHours(dur)}</Text>}
        <Place {...person} />
      </View>
    </View>
  );
}

/**
 * The bar is positioned absolutely and takes no room from the row. `start` instead of `left` moves
 * it to the other side in right-to-left languages.
 */
const styles = StyleSheet.create({
  row: { overflow: 'hidden' },
  bar: { position: 'absolute', start: 0, top: 12, bottom: 12, width: 4, borderRadius: 2 },
  times: { alignItems: 'flex-end', gap: 3 },
  time: { fontSize: 15, fontWeight: '600', fontVariant: ['tabular-nums'] },
  departure: { fontWeight: '400', color: ink(T.placeholder) },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  duration: { fontSize: 12, color: ink(T.placeholder) },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 12,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  pillText: { fontSize: 13, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
