/*
 * Checks that missing allergies and conditions read as "none" only when `has_pai` holds a boolean,
 * and as "not given" otherwise.
 */
import { render, screen } from '@testing-library/react-native';

import '@/i18n';

import type { HealthRecord } from '../health';

import { Dangers } from './HealthFacts';

/**
 * One text for each `Dangers` below, in the order they are rendered.
 */
const UNKNOWN = ['Non renseigné', 'Non renseigné'];
const NONE = ['Aucune allergie', 'Aucune maladie chronique'];

test.each<[string, Partial<HealthRecord> | null, string[]]>([
  ['nothing', null, UNKNOWN],
  ['a vaccination', { has_pai: null }, UNKNOWN],
  ['an enrolment or an empty health form', { has_pai: false }, NONE],
])('after %s a child is called healthy only if somebody was asked', async (_, stored, told) => {
  const record = stored as HealthRecord | null;
  await render(
    <>
      <Dangers record={record} kind="allergies" />
      <Dangers record={record} kind="chronic_conditions" />
    </>,
  );
  // The pattern picks the answers and leaves out the section titles.
  expect(screen.getAllByText(/^(Aucune|Non) /).map(({ props }) => props.children)).toEqual(told);
});
