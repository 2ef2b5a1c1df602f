import { storage } from '@/device/storage';

type Kind = 'link' | 'notification';

const KEPT = 20;
const keyOf = (kind: Kind) => `opened_${kind}s`;

/** Short, and tells nothing of a link's tokens. */
function hashOf(text: string) {
  let hash = 5381;
  for (let at = 0; at < text.length; at += 1) {
    hash = (Math.imul(hash, 33) ^ text.charCodeAt(at)) >>> 0;
  }
  return `${hash.toString(36)}-${text.length}`;
}

async function othersThan(hash: string, kind: Kind) {
  const noted: string[] = JSON.parse((await storage.getItem(keyOf(kind))) ?? '[]');
  return { others: noted.filter((other) => other !== hash), known: noted.includes(hash) };
}

/**
 * Notes a link or a tapped notification, and answers whether it was noted before: Android hands over
 * what once started the app at later starts too, long after it was dealt with.
 */
export async function openedBefore(kind: Kind, what: string): Promise<boolean> {
  const hash = hashOf(what);
  try {
    const { others, known } = await othersThan(hash, kind);
    await storage.setItem(keyOf(kind), JSON.stringify([...others, hash].slice(-KEPT)));
    return known;
  } catch {
    return false;
  }
}

/** It could not be dealt with: the next start may try again. */
export async function forgetOpened(kind: Kind, what: string): Promise<void> {
  const { others } = await othersThan(hashOf(what), kind);
  await storage.setItem(keyOf(kind), JSON.stringify(others));
}
