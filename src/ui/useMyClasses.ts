import { useEffect, useState } from 'react';

import { type AccessibleClass, fetchAccessibleClasses } from '@/data/classes';
import { storage } from '@/device/storage';
import { CLASSES_KEY, getSchoolId, getUserId } from '@/session/useAuth';

import { type Load, useLoad } from './useLoad';

async function fetchAndKeep() {
  const userId = getUserId();
  const answer = await fetchAccessibleClasses(getSchoolId(), userId);
  if (answer.data) {
    storage.setItem(CLASSES_KEY, JSON.stringify({ userId, classes: answer.data })).catch(() => {});
  }
  return answer;
}

async function lastKnown(): Promise<AccessibleClass[] | undefined> {
  try {
    const { userId, classes } = JSON.parse((await storage.getItem(CLASSES_KEY)) ?? '{}');
    return userId === getUserId() ? classes : undefined;
  } catch {
    return undefined;
  }
}

/**
 * The classes that the signed-in person may open. Until the backend answers they are those that the
 * phone last knew, so that the children of a class are asked for at once.
 */
export function useMyClasses(): Load<AccessibleClass[]> {
  const load = useLoad<AccessibleClass[]>(fetchAndKeep, []);
  const [known, setKnown] = useState<AccessibleClass[]>();
  useEffect(() => void lastKnown().then(setKnown), []);
  return { ...load, data: load.data ?? (load.error === null ? known : undefined) };
}
