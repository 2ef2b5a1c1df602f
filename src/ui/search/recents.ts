/*
 * Keeps a short list of entry ids per user in device storage, as a JSON array. Each push reads the
 * list, changes it and writes it back whole, so pushes for one user have to follow one another.
 */
import { storage } from '@/device/storage';

const KEPT = 8;

const keyOf = (userId: string) => `search_recents_${userId || 'anon'}`;

/** The entries that the user chose last, newest first. Nothing here ever fails. */
export async function getRecents(userId: string): Promise<string[]> {
  try {
    const stored: unknown = JSON.parse((await storage.getItem(keyOf(userId))) ?? '[]');
    return Array.isArray(stored) ? stored.filter((id) => typeof id === 'string') : [];
  } catch {
    return [];
  }
}

export async function pushRecent(userId: string, id: string): Promise<string[]> {
  // Without this filter an id that is chosen again would stand twice.
  const others = (await getRecents(userId)).filter((other) => other !== id);
  const recents = [id, ...others].slice(0, KEPT);
  try {
    await storage.setItem(keyOf(userId), JSON.stringify(recents));
    return recents;
  } catch {
    return [];
  }
}

export const clearRecents = (userId: string) => storage.removeItem(keyOf(userId)).catch(() => {});
