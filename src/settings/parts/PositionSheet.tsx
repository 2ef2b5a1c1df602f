/*
 * Edits the school's position and the radius around it for clocking in. Coordinates and radius are
 * kept as text in the held form, with '' for a coordinate not yet known. locate fills both
 * coordinates from the phone, check tells why the form cannot be stored, and store turns the texts
 * into numbers. The position and radius fields appear while the switch is on.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { mapped } from '@/data/result';
import { updateGeoPointageConfig } from '@/data/staffClock';
import { leftToRight } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { acquirePointageLocation } from '@/staff/pointageLocation';
import { ink, R, T } from '@/theme/tokens';
import { Button, Icon, Problem, SumField, SwitchRow } from '@/ui';

import type { POSITION } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { Explanation } from './Explanation';
import { SettingsSheet, type SheetProps } from './SettingsSheet';

/**
 * The keys are the statuses other than 'ok' that acquirePointageLocation can answer with; locate
 * looks the message up by status, so a new status needs a line here.
 */
const WHY_NOT = {
  denied: 'pointageStaff.geoDeniedMsg',
  services_off: 'pointageStaff.geoOffMsg',
  error: 'pointageStaff.geoErrorMsg',
} as const;

/** Where the school stands, so that clocking in elsewhere is noticed. */
export function PositionSheet(sheet: SheetProps<Held<typeof POSITION>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;
  const [locating, setLocating] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  // An empty or unreadable text gives NaN, which check refuses. '150' gives 150, and '150.9' gives
  // 150 as well, here and in store.
  const radius = Number.parseInt(form.radius_m, 10);
  // Both coordinates are needed; one alone does not make a place.
  const placed = form.lat !== '' && form.lng !== '';

  // The waiting state ends before the answer is examined, so the button is free again after a
  // refusal too. A refusal leaves the earlier coordinates in the form. On success, 12.34567049
  // becomes '12.345670' by toFixed, and the unary plus drops the last zero: '12.34567' is kept.
  const locate = async () => {
    setLocating(true);
    setProblem(null);
    const answer = await acquirePointageLocation();
    setLocating(false);
    if (answer.status !== 'ok') return setProblem(t(WHY_NOT[answer.status]));
    const { lat, lng } = answer.coords;
    // Six decimals are a tenth of a metre.
    change({ lat: String(+lat.toFixed(6)), lng: String(+lng.toFixed(6)) });
  };
  // Returns the message to show, or null when the form may be stored. The comparison is written as
  // a negation because NaN fails both bounds and is thus refused; radius < 10 || radius > 5000
  // would let it through. 10 and 5000 themselves pass. Coordinates are required only while the
  // switch is on.
  const check = () => {
    if (!(radius >= 10 && radius <= 5000)) return t('geoPointage.rayonInvalide');
    return form.enabled && !placed ? t('geoPointage.coordsRequises') : null;
  };
  // An empty coordinate must become null before Number sees it: Number('') is 0, which would be a
  // real place on the equator or the prime meridian.
  const store = ({ enabled, lat, lng, radius_m }: typeof form) =>
    mapped(
      updateGeoPointageConfig(getSchoolId(), {
        enabled,
        lat: lat === '' ? null : Number(lat),
        lng: lng === '' ? null : Number(lng),
        radius_m: Number.parseInt(radius_m, 10),
      }),
      () => null,
    );

  return (
    <SettingsSheet {...sheet} title={t('geoPointage.title')} check={check} store={store}>
      <Explanation>{t('geoPointage.explication')}</Explanation>
      <SwitchRow
        flush
        last
        title={t('geoPointage.activer')}
        on={form.enabled}
        onChange={(enabled) => change({ enabled })}
      />
      {form.enabled && (
        <>
          <Button
            icon="locate-outline"
            label={t('geoPointage.maPosition')}
            loading={locating}
            onPress={locate}
          />
          <Problem text={problem} />
          <View style={styles.position}>
            <Icon name="location" size={18} color={placed ? T.green : T.g3} />
            <Text style={styles.coordinates}>
              {placed
                ? leftToRight(`${form.lat}, ${form.lng}`)
                : t('geoPointage.coordsNonDefinies')}
            </Text>
          </View>
          <SumField
            title={t('geoPointage.rayon')}
            unit="m"
            placeholder="150"
            value={form.radius_m}
            onChangeText={(radius_m) => change({ radius_m })}
          />
          <Text style={styles.hint}>{t('geoPointage.aide')}</Text>
        </>
      )}
    </SettingsSheet>
  );
}

const styles = StyleSheet.create({
  position: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 12,
    padding: 14,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  coordinates: { flex: 1, fontSize: 15, color: T.label },
  hint: { marginTop: 6, fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
});
