/*
 * Lets an address out of the app only if its scheme is in a fixed list, and answers whether it was
 * opened.
 */
import { Linking } from 'react-native';

import { showAlert } from './alert';

const ALLOWED = ['http:', 'https:', 'tel:', 'mailto:', 'sms:', 'whatsapp:'];

/** Hands an address to the phone's browser, dialler or messengers, and nothing else. */
export async function openExternalUrl(url: unknown): Promise<boolean> {
  if (typeof url !== 'string' || !url) return false;
  const address = url.trim();
  const scheme = /^[a-z][a-z\d+.-]*:/i.exec(address)?.[0].toLowerCase();
  if (!scheme || !ALLOWED.includes(scheme)) {
    showAlert('Lien non autorisé', 'Ce lien ne peut pas être ouvert pour des raisons de sécurité.');
    return false;
  }
  try {
    await Linking.openURL(address);
    return true;
  } catch {
    showAlert('Erreur', "Impossible d'ouvrir ce lien.");
    return false;
  }
}
