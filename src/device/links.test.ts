/*
 * Checks which addresses `openExternalUrl` hands to `Linking` and when it alerts instead. The
 * alert is mocked, and `openURL` is replaced in each test.
 */
import { Linking } from 'react-native';

import { showAlert } from './alert';
import { openExternalUrl } from './links';

jest.mock('./alert', () => ({ showAlert: jest.fn() }));

test.each([
  ['  HTTPS://ecole.test/a ', true],
  ['WhatsApp://send?phone=212', true],
  ['tel:+212600000000', true],
  ['javascript:alert(1)', false],
  ['file:///data/secret', false],
  ['intent://scan', false],
  ['ecole.test', false],
])('%s', async (url, opens) => {
  const open = jest.spyOn(Linking, 'openURL').mockResolvedValue();
  expect(await openExternalUrl(url)).toBe(opens);
  expect(open.mock.calls).toEqual(opens ? [[url.trim()]] : []);
  expect(showAlert).toHaveBeenCalledTimes(opens ? 0 : 1);
  // The rows share the mocks, so without this the next row would count this one's calls too.
  jest.clearAllMocks();
});

test('an address that the phone cannot open is told', async () => {
  jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('no app'));
  expect(await openExternalUrl('sms:123')).toBe(false);
  expect(showAlert).toHaveBeenCalledWith('Erreur', "Impossible d'ouvrir ce lien.");
  expect(await openExternalUrl(undefined)).toBe(false);
});
