import { act, renderHook } from '@testing-library/react-native';

import { failed, ok } from '@/data/result';

import { useDayBooking } from './useDayBooking';

test('days that were refused are told, and only the one without an answer is tried again', async () => {
  const reload = jest.fn(async () => {});
  const { result } = await renderHook(() => useDayBooking(reload));
  const order = jest.fn(async (day: string, _id: string) => {
    if (day === '2027-06-08') return failed('DAY_TAKEN: Un repas est déjà réservé ce jour-là');
    if (day === '2027-06-09') throw new Error('network');
    return ok({ status: 'confirmee' });
  });
  const book = () => act(() => result.current.book(result.current.selected, order));

  await act(() => {
    for (const day of ['2027-06-09', '2027-06-07', '2027-06-08']) result.current.toggle(day);
  });
  await book();
  expect(result.current.outcome).toEqual({
    success: '1 repas réservé(s)',
    refused: [
      { day: '2027-06-08', reason: 'Déjà réservé' },
      { day: '2027-06-09', reason: 'Erreur lors de la réservation' },
    ],
  });
  expect(result.current.selected).toEqual(['2027-06-09']);

  order.mockResolvedValue(ok({ status: 'en_attente' }));
  await book();
  expect(order.mock.calls.map(([day]) => day)).toEqual([
    '2027-06-07',
    '2027-06-08',
    '2027-06-09',
    '2027-06-09',
  ]);
  // The first try may have arrived.
  expect(order.mock.calls[3]![1]).toBe(order.mock.calls[2]![1]);
  expect([result.current.selected, result.current.outcome]).toEqual([[], null]);
  expect(reload).toHaveBeenCalledTimes(2);
});
