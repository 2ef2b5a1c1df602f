/**
 * Checks that a clock-in in Morocco shows the UTC hour whichever rule the phone's own zone data
 * applies, while Paris keeps its summer time. Native holds the real constructor, which the mock
 * calls to avoid calling itself.
 */
const Native = Intl.DateTimeFormat;

// The sign in Etc/GMT-1 is inverted: it means one hour ahead of UTC.
test.each([
  ['knows that Morocco stays at UTC', 'UTC'],
  ['still adds an hour', 'Etc/GMT-1'],
  ['still adds an hour in summer', 'Europe/London'],
])('a phone that %s shows the hour of a clock-in', (_case, casablanca) => {
  jest.spyOn(Intl, 'DateTimeFormat').mockImplementation((locale, options) => {
    const { timeZone } = options!;
    return new Native(locale, {
      ...options,
      timeZone: timeZone === 'Africa/Casablanca' ? casablanca : timeZone,
    });
  });
  // Loads the module anew under the mock, so formatters or checks made at load time see the
  // replaced zone too.
  jest.resetModules();
  const { _tzHm } = jest.requireActual<typeof import('./day')>('./day');
  expect(_tzHm('2027-01-04T08:00:00Z', 'Africa/Casablanca')).toBe('08:00');
  expect(_tzHm('2027-07-05T08:00:00Z', 'Africa/Casablanca')).toBe('08:00');
  expect(_tzHm('2027-07-05T08:00:00Z', 'Europe/Paris')).toBe('10:00');
});
