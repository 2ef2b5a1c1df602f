/*
 * Lets a staff member record the day's arrival and departure, and take the last one back while
 * minutes remain. `useMyClock` loads the day and the position setting, and `LoadedCard` turns a
 * press into a question whose confirmation makes the call. A position that cannot be had leads to
 * a second question instead of a failure. A success is drawn at once with the device's time, and a
 * reload brings what the backend recorded. What a press offers follows from the day alone, in
 * `faceOf`.
 */
import type { TFunction } from 'i18next';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { localDay, localTime } from '@/data/day';
import { ok, type Result } from '@/data/result';
import {
  cancelMyLastClock,
  clockStaff,
  type ClockType,
  fetchGeoPointageConfig,
  fetchMyStaffToday,
  type GeoPointageConfig,
} from '@/data/staffClock';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Icon,
  type IconName,
  type Load,
  LoadStates,
  showToast,
  SkeletonBox,
  useLoad,
  useNow,
  useOneAction,
} from '@/ui';

import { type ClockDay, formatDistance, lastClock, undoMinutes } from './clock';
import { ClockQuestion, type Question } from './parts/ClockQuestion';
import { acquirePointageLocation } from './pointageLocation';

type MyClock = { day: ClockDay; geo: Pick<GeoPointageConfig, 'enabled'> };

/** For the card. The home holds it, so that a pull there reloads the card too. */
export function useMyClock(): Load<MyClock> {
  // When the local date changes while the card stays open, this value changes with it and the load
  // below runs again.
  const today = useNow(localDay);
  // The last setting that could be read. After one good read with `enabled: true`, a failed reload
  // goes on asking for the position; before any good read it is not asked for.
  const lastGeo = useRef<MyClock['geo']>({ enabled: false });
  return useLoad(
    () => ({
      day: fetchMyStaffToday() as Promise<Result<ClockDay>>,
      geo: fetchGeoPointageConfig(getSchoolId()).then(({ data }) =>
        // Clocking in does not wait for a setting that cannot be read.
        ok((lastGeo.current = data ?? lastGeo.current)),
      ),
    }),
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a new day begins without an arrival
    [today],
  );
}

/** The own arrival and departure of the day. */
export const ClockCard = ({ clock }: { clock: Load<MyClock> }) => (
  <LoadStates
    load={clock}
    skeleton={<SkeletonBox width="auto" height={72} borderRadius={R.card} style={styles.margin} />}
  >
    {(data) => <LoadedCard {...data} clock={clock} />}
  </LoadStates>
);

function LoadedCard({ day, geo, clock }: MyClock & { clock: Load<MyClock> }) {
  const { t } = useTranslation();
  const [question, ask] = useState<Question | null>(null);
  const { running, run } = useOneAction({ reload: clock.reload, reloadAlways: true });
  const busy = running !== null;
  // Counted anew as time passes, so that the undo row goes away by itself at 0.
  const minutesLeft = useNow(() => undoMinutes(day));

  /** Shows the change at once; the times that count are the backend's. */
  const change = (type: ClockType, timestamp: string | null) =>
    clock.update((now) => ({ ...now, day: { ...now.day, [type]: timestamp && { timestamp } } }));

  const clockIn = (type: ClockType, withPosition: boolean) =>
    run<Verdict | null>(
      `${type} ${localDay()}`,
      async (idOf) => {
        // `place` stays null when no position is wanted, and the clock-in then goes without
        // coordinates. With a status other than `ok` nothing is recorded yet: a question about
        // that status opens instead.
        const place = withPosition ? await acquirePointageLocation() : null;
        if (!place || place.status === 'ok') return clockStaff(type, place?.coords, idOf());
        ask({ about: place.status, type });
        return ok(null);
      },
      {
        done(verdict) {
          // Null means that a question was opened and no clock-in was made, so there is nothing to
          // draw or to tell.
          if (!verdict) return;
          change(type, new Date().toISOString());
          const told = t(type === 'arrivee' ? 'pointageStaff.arriveeOk' : 'pointageStaff.departOk');
          showToast(geo.enabled ? inLine(told, zoneText(verdict, t)) : told);
        },
      },
    );

  const undo = () =>
    run(
      'undo',
      async () => {
        // Names the clock that this card takes for the last one. Which one is then cleared is
        // decided by the type in the answer, even if it differs.
        const answer = await cancelMyLastClock(lastClock(day)?.type);
        // The question stays open, as loading, until the answer is there, and closes for a success
        // and a refusal alike.
        ask(null);
        return answer;
      },
      {
        done({ type }) {
          change(type, null);
          showToast(
            t(type === 'depart' ? 'pointageStaff.annuleDepartOk' : 'pointageStaff.annuleArriveeOk'),
          );
        },
      },
    );

  function confirm() {
    if (question === null) return;
    if (question.about === 'undo') return undo();
    // Closed before the call, because a position that cannot be had opens a question of its own,
    // which a later close would wipe out. Only the question about `clock` asks for the position.
    // Confirming the one that follows a failed position clocks in without it, so the two cannot go
    // round in a circle.
    ask(null);
    clockIn(question.type, geo.enabled && question.about === 'clock');
  }

  const { icon, iconColor, color, title, line, next } = faceOf(day, t);
  return (
    <View style={styles.margin}>
      <AnimatedPress
        accessibilityRole="button"
        accessibilityState={{ busy, disabled: busy || !next }}
        disabled={busy || !next}
        onPress={() => next && ask({ about: 'clock', type: next })}
        style={[styles.card, { backgroundColor: `${color}12`, borderColor: `${color}30` }]}
      >
        <View style={[styles.badge, { backgroundColor: `${color}20` }]}>
          <Icon name={icon} size={24} color={iconColor ?? color} />
        </View>
        <View style={styles.texts}>
          <Text style={[styles.title, next === 'arrivee' && { color: ink(color) }]}>{title}</Text>
          <Text style={[styles.line, next === 'depart' && { color: ink(color) }]}>{line}</Text>
        </View>
        {busy && <ActivityIndicator color={color} />}
        {!busy && next && (
          <Icon
            name={next === 'arrivee' ? 'chevron-forward' : 'log-out-outline'}
            size={20}
            color={color}
          />
        )}
      </AnimatedPress>
      {minutesLeft > 0 && (
        <Pressable
          accessibilityRole="button"
          disabled={busy}
          onPress={() => ask({ about: 'undo' })}
          style={({ pressed }) => [styles.undo, pressed && styles.pressed]}
        >
          <Icon name="arrow-undo-outline" size={16} color={T.red} />
          <Text style={styles.undoText}>{t('pointageStaff.annulerMonPointage')}</Text>
          <Text style={styles.left}>
            {`· ${t('pointageStaff.annulerReste', { min: minutesLeft })}`}
          </Text>
        </Pressable>
      )}
      {question && (
        <ClockQuestion
          question={question}
          day={day}
          loading={busy}
          onClose={() => ask(null)}
          onConfirm={confirm}
        />
      )}
    </View>
  );
}

/**
 * How the card looks and acts in one state of the day. Without `iconColor` the icon takes `color`,
 * and without `next` the card cannot be pressed.
 */
type Face = {
  icon: IconName;
  iconColor?: string;
  color: string;
  title: string;
  line: string;
  /** What a press records. */
  next?: ClockType;
};

/**
 * The arrival is tested first: a day without one offers `arrivee`, a day with only an arrival
 * offers `depart`, and a day with both offers nothing more.
 */
function faceOf({ arrivee, depart }: ClockDay, t: TFunction): Face {
  const timeOf = ({ timestamp }: { timestamp: string }) => localTime(new Date(timestamp));
  if (!arrivee) {
    return {
      icon: 'log-in-outline',
      color: T.green,
      title: t('pointageStaff.pointerArrivee'),
      line: t('pointageStaff.tapDeuxFois'),
      next: 'arrivee',
    };
  }
  if (!depart) {
    return {
      icon: 'checkmark-circle',
      iconColor: T.green,
      color: T.blue,
      title: t('pointageStaff.arriveA', { time: timeOf(arrivee) }),
      line: t('pointageStaff.pointerDepart'),
      next: 'depart',
    };
  }
  // An arrival at 08:00 and a departure at 08:05 read 08:00 → 08:05. In right-to-left text the two
  // times could otherwise change places.
  return {
    icon: 'checkmark-done',
    color: T.g,
    title: t('pointageStaff.journeeTerminee'),
    line: leftToRight(`${timeOf(arrivee)} → ${timeOf(depart)}`),
  };
}

type Verdict = { in_zone: boolean | null; distance_m: number | null };

/**
 * Null is tested first, as it would otherwise pass for false and report an unverified place as
 * outside the zone. The distance is told only outside: in French, 1234 m becomes 1,2 km.
 */
function zoneText({ in_zone, distance_m }: Verdict, t: TFunction) {
  if (in_zone === null) return t('pointageStaff.geoUnverified');
  return in_zone
    ? t('pointageStaff.geoInZone')
    : t('pointageStaff.geoOutZone', { dist: leftToRight(formatDistance(distance_m)) });
}

const styles = StyleSheet.create({
  margin: { marginHorizontal: 16, marginTop: 16 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    paddingHorizontal: 14,
    paddingVertical: 12,
    borderRadius: R.card,
    borderWidth: 1,
  },
  badge: {
    width: 44,
    height: 44,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: 17, fontWeight: '700', color: T.label },
  line: { fontSize: 14, color: T.secondary },
  undo: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 44,
  },
  pressed: { opacity: 0.5 },
  undoText: { fontSize: 14, fontWeight: '600', color: ink(T.red) },
  left: { fontSize: 14, color: ink(T.placeholder) },
});
