/*
 * Draws the children's pills with one child whose enrolment is unpaid and follows the presses from
 * pill to payment, moments, day sheet and record. The summary comes from the real
 * `buildDaySummary`, so the times looked for derive from the fixtures below. One mounted component
 * goes through both billing settings.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { t } from '@/i18n';
import type { DailyRecord } from '@/data/journal';
import type { Student } from '@/data/students';
import { buildDaySummary } from '@/journal/daySummary';

import { ChildrenToday } from './ChildrenToday';
import type { ChildrenMoments } from './useChildrenMoments';

// Jest cannot load a part when it is wanted.
jest.mock('@/ui', () => ({
  ...jest.requireActual('@/ui'),
  DayReportSheet: (props: object) =>
    jest
      .requireActual('react')
      .createElement(jest.requireActual('@/journal/DayReportSheet').default, props),
}));

/**
 * This status is what makes the child await payment; the lock also needs `billingVisible`.
 */
const adam = {
  id: 'adam',
  first_name: 'Adam',
  last_name: 'Idrissi',
  gender: 'M',
  status: 'paiement_requis',
  class: { name: 'PS A', level: { name: 'PS' } },
} as Student;
const lunch = {
  id: 'lunch',
  student_id: 'adam',
  record_type: 'meal',
  meal_type: 'dejeuner',
  time: '12:10:00',
} as DailyRecord;
/**
 * Shown on the unlocked pill as 08:12, without the seconds.
 */
const arrival = { student_id: 'adam', check_in: '08:12:00', check_out: null, observation: null };

const moments = {
  counts: { adam: { total: 3, unseen: 1, latestAt: null, latestUnseenAt: null } },
  open: jest.fn(),
} as unknown as ChildrenMoments;

test('an unpaid enrolment locks the day, unless the school shows no money to parents', async () => {
  const onPay = jest.fn();
  const onOpenRecord = jest.fn();
  const home = (billingVisible: boolean) => (
    <ChildrenToday
      kids={[adam]}
      summaries={{ adam: buildDaySummary('adam', [lunch], [arrival], new Set(), t) }}
      moments={moments}
      billingVisible={billingVisible}
      onPay={onPay}
      onOpenRecord={onOpenRecord}
      onOpenProfile={jest.fn()}
    />
  );
  // Locked: the arrival time is hidden and a press leads to the payment, while the moments stay
  // within reach.
  await render(home(true));
  expect(screen.queryByText('08:12')).toBeNull();
  await fireEvent.press(screen.getByText('Payer'));
  expect(onPay).toHaveBeenCalledWith('adam');
  await fireEvent.press(screen.getByRole('button', { name: 'Moments de Adam' }));
  expect(moments.open).toHaveBeenCalledWith('adam');
  // The press on the locked pill must not have opened the day sheet as well.
  expect(screen.queryByText('La journée de Adam')).toBeNull();

  // Only `billingVisible` changes, so the same child and summary now give an open day.
  await screen.rerender(home(false));
  await fireEvent.press(screen.getByText('08:12'));
  await screen.findByText('La journée de Adam');
  await fireEvent.press(screen.getByText('12:10'));
  // The record opens through `afterSheet`, once the sheet has been told to close, so the call is
  // waited for.
  await waitFor(() => expect(onOpenRecord).toHaveBeenCalledWith('lunch'));
  expect(screen.queryByText('La journée de Adam')).toBeNull();
});
