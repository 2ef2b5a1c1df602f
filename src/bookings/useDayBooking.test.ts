/*
 * Checks how useDayBooking handles days that fail: which stay selected, which reason each gets,
 * and which id a second try carries. The school's stored bookings are mocked, and the order
 * function is a jest mock whose recorded calls show the days and ids sent. Each test books twice,
 * because what the first round leaves behind decides the second.
 */
import { act, renderHook } from '@testing-library/react-native';

import { fetchStudentMealReservations, type MealReservation } from '@/data/canteen';
import { failed, ok } from '@/data/result';

import { useDayBooking } from './useDayBooking';

// An answer must be set before booking: a day that fails without a verdict makes the hook look up
// the stored bookings.
jest.mock('@/data/canteen');
/** What the school has stored for the child. */
const stored = jest.mocked(fetchStudentMealReservations);

test('days that were refused are told, and only the one without an answer is tried again', async () => {
  stored.mockResolvedValue(ok([]));
  const reload = jest.fn(async () => {});
  const { result } = await renderHook(() => useDayBooking('adam', reload));
  // A prefix in capitals with a colon is final. The throw becomes an empty message, which has no
  // such prefix, so the 9th may be tried again.
  const order = jest.fn(async (day: string, _id: string) => {
    if (day === '2027-06-08') return failed('DAY_TAKEN: Un repas est déjà réservé ce jour-là');
    if (day === '2027-06-09') throw new Error('network');
    if (day === '2027-06-10') return failed('DEADLINE: Le délai de réservation est dépassé');
    return ok({ status: 'confirmee' });
  });
  // Reads the selection at each call, so the second round sends only what the first one left.
  const book = () => act(() => result.current.book(result.current.selected, order));

  await act(() => {
    // Chosen out of order on purpose: toggle sorts, and the days are sent by date.
    for (const day of ['2027-06-09', '2027-06-07', '2027-06-10', '2027-06-08'])
      result.current.toggle(day);
  });
  await book();
  expect(result.current.outcome).toEqual({
    success: '1 repas réservé(s)',
    refused: [
      { day: '2027-06-08', reason: 'Déjà réservé' },
      { day: '2027-06-09', reason: 'Erreur lors de la réservation' },
      { day: '2027-06-10', reason: 'Le délai de réservation est dépassé pour ce jour.' },
    ],
  });
  expect(result.current.selected).toEqual(['2027-06-09']);

  order.mockResolvedValue(ok({ status: 'en_attente' }));
  await book();
  expect(order.mock.calls.map(([day]) => day)).toEqual([
    '2027-06-07',
    '2027-06-08',
    '2027-06-09',
    '2027-06-10',
    '2027-06-09',
  ]);
  // The first try may have arrived.
  expect(order.mock.calls[4]![1]).toBe(order.mock.calls[2]![1]);
  expect([result.current.selected, result.current.outcome]).toEqual([[], null]);
  expect(reload).toHaveBeenCalledTimes(2);
});

test('a day whose answer got lost counts as booked when the school has it', async () => {
  const { result } = await renderHook(() => useDayBooking('adam', async () => {}));
  const order = jest.fn(async (_day: string, _id: string) => failed('Network request failed'));
  // The days are fixed here, so the 7th is sent again although it is no longer selected.
  const book = () => act(() => result.current.book(['2027-06-07', '2027-06-08'], order));

  stored.mockResolvedValue(ok([{ date: '2027-06-07', status: 'confirmee' }] as MealReservation[]));
  await book();
  expect(result.current.outcome).toEqual({
    success: '1 repas réservé(s)',
    refused: [{ day: '2027-06-08', reason: 'Hors connexion' }],
  });
  expect(result.current.selected).toEqual(['2027-06-08']);

  // Cancelled since, the first day is a new booking.
  await book();
  // Two calls per round, in the order of the days.
  const [first, second, firstAgain, secondAgain] = order.mock.calls.map(([, id]) => id);
  expect([first === firstAgain, second === secondAgain]).toEqual([false, true]);
});
