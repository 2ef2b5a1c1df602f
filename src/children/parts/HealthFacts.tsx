/*
 * Draws the read-only sections on a child's dangers and doctor from a health record that may be
 * null. Where the record gives no answer, both fall back on the same `Unknown` row, so that
 * silence is not taken for good health.
 */
import { useTranslation } from 'react-i18next';

import { openExternalUrl } from '@/device/links';
import { callLink } from '@/device/phoneNumber';
import { leftToRight } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import { Sec } from '@/ui';

import type { HealthRecord } from '../health';

import { Fact } from './Fact';

/** Nobody has told yet. */
export function Unknown() {
  const { t } = useTranslation();
  return <Fact icon="help-circle-outline" color={T.placeholder} title={t('profil.nonRenseigne')} />;
}

/**
 * The keys are also field names of the health record: `Dangers` reads its list with the same
 * `kind` that picks the words and the icon here.
 */
const KINDS = {
  allergies: {
    title: 'enfant.allergies',
    none: 'enfant.aucuneAllergie',
    icon: 'warning-outline',
    color: T.red,
  },
  chronic_conditions: {
    title: 'enfant.maladiesChroniques',
    none: 'enfant.aucuneMaladie',
    icon: 'pulse-outline',
    color: T.orange,
  },
} as const;

type Props = { record: HealthRecord | null };

/** "None" is said only where somebody was asked: a vaccination makes a record too, but leaves `has_pai` empty. */
export function Dangers({ record, kind }: Props & { kind: keyof typeof KINDS }) {
  const { t } = useTranslation();
  const { title, none, icon, color } = KINDS[kind];
  const dangers = record?.[kind] ?? [];
  // `false` is an answer as good as `true`; null, or no record at all, is not.
  const asked = typeof record?.has_pai === 'boolean';
  return (
    <Sec title={t(title)}>
      {dangers.map((danger, index) => (
        <Fact
          key={index}
          icon={icon}
          color={color}
          title={danger}
          last={index === dangers.length - 1}
        />
      ))}
      {dangers.length === 0 &&
        (asked ? (
          <Fact icon="shield-checkmark-outline" color={T.green} title={t(none)} />
        ) : (
          <Unknown />
        ))}
    </Sec>
  );
}

/** A tap calls. */
export function Doctor({ record }: Props) {
  const { t } = useTranslation();
  const { doctor_name: name, doctor_phone: phone } = record ?? {};
  // Only for display: the link for the call is made from the phone number as stored.
  const number = phone && leftToRight(phone);
  // The name comes first with the number under it. With a number alone, the number becomes the
  // title and the subtitle stays empty.
  const known = name || number;
  return (
    <Sec title={t('enfant.medecin')}>
      {known ? (
        <Fact
          icon={phone ? 'call-outline' : 'medkit-outline'}
          color={T.green}
          title={known}
          subtitle={name && number}
          onPress={phone ? () => openExternalUrl(callLink(phone)) : undefined}
        />
      ) : (
        <Unknown />
      )}
    </Sec>
  );
}
