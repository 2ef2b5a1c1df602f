/*
 * Asks the backend for its update policy, weighs it against the installed version and a stored
 * snooze, and holds the resulting decision for the interface. A check runs at mount and when the
 * app becomes active, one at a time and, unless an update is required, with half an hour between
 * them. Snoozing hides the advice at once and is stored for later checks to read.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { fetchAppUpdatePolicy } from '@/data/appUpdate';
import { isPlayBuild } from '@/device/appInfo';
import { storage } from '@/device/storage';

import {
  type Decision,
  decideUpdate,
  installedAppVersion,
  pickUpdateUrl,
  type Snooze,
  SNOOZE_MS,
} from './appUpdate';

const SNOOZE_KEY = 'app_update_snooze';
const PAUSE_MS = 1_800_000;

export type UpdateState = {
  decision: Decision;
  current: string | null;
  url: string | null;
  messageFr: string | null;
  messageAr: string | null;
};

async function readSnooze(): Promise<Snooze | null> {
  try {
    // An absent key becomes the text 'null', which parses to null and fails the test of `version`.
    // Broken JSON or a wrong shape also ends as no snooze.
    const snooze = JSON.parse((await storage.getItem(SNOOZE_KEY)) ?? 'null');
    return typeof snooze?.version === 'string' && typeof snooze.until === 'number' ? snooze : null;
  } catch {
    return null;
  }
}

async function readState(): Promise<UpdateState | null> {
  const { data: policy } = await fetchAppUpdatePolicy('android');
  if (!policy) return null;
  const current = installedAppVersion();
  return {
    decision: decideUpdate(current, policy, await readSnooze(), Date.now()),
    current,
    url: pickUpdateUrl(isPlayBuild, policy),
    messageFr: policy.message_fr,
    messageAr: policy.message_ar,
  };
}

/** Null until the backend has answered; a failed question leaves what is shown. */
export function useAppUpdate() {
  const [state, setState] = useState<UpdateState | null>(null);
  const checks = useRef({ running: false, last: -Infinity, required: false });

  const check = useCallback(async () => {
    const { current } = checks;
    // `last` starts at -Infinity, so the first check passes. One that ends at 10:00, even by
    // failing, holds off the others until 10:30. A required update lifts this pause, so that each
    // return to the app asks again.
    if (current.running || (!current.required && Date.now() - current.last < PAUSE_MS)) return;
    current.running = true;
    try {
      const next = await readState();
      if (next) {
        current.required = next.decision.kind === 'required';
        setState(next);
      }
    } finally {
      current.last = Date.now();
      current.running = false;
    }
  }, []);

  useEffect(() => {
    void check();
    const changes = AppState.addEventListener('change', (now) => {
      if (now === 'active') void check();
    });
    return () => changes.remove();
  }, [check]);

  const snooze = () => {
    if (state?.decision.kind !== 'advised') return;
    const record: Snooze = { version: state.decision.latest, until: Date.now() + SNOOZE_MS };
    storage.setItem(SNOOZE_KEY, JSON.stringify(record)).catch(() => {});
    setState({ ...state, decision: { kind: 'none' } });
  };

  return { state, snooze };
}
