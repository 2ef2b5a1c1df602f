import type { RealtimeChannel } from '@supabase/supabase-js';

import { supabase } from './client';

type Change = { event: 'INSERT' | 'UPDATE'; table: string; filter: string };
type Listener<Row> = {
  onRow: (row: Row) => void;
  /** The connection is back; what happened in between was not heard. */
  onGap?: () => void;
};
type Shared = { listeners: Set<Listener<never>>; channel?: RealtimeChannel };

const followed = new Map<string, Shared>();
const closing = new Map<string, Promise<unknown>>();

async function open(name: string, change: Change, shared: Shared) {
  // The client hands out a channel that is on its way out as if it were new.
  await closing.get(name);
  if (followed.get(name) !== shared) return;
  let connected = false;
  shared.channel = supabase
    .channel(name)
    // The client's types want to know beforehand which of the events it is.
    .on(
      'postgres_changes',
      { schema: 'public', ...change, event: change.event as 'INSERT' },
      (heard) => {
        for (const { onRow } of [...shared.listeners]) onRow(heard.new as never);
      },
    )
    .subscribe((status) => {
      if (status !== 'SUBSCRIBED') return;
      if (connected) for (const { onGap } of [...shared.listeners]) onGap?.();
      connected = true;
    });
}

/**
 * Hears of new or changed rows. Screens that stand above each other follow the same ones: they share
 * one channel, which closes when the last of them ends.
 */
export function followRows<Row>(name: string, change: Change, listener: Listener<Row>) {
  let shared = followed.get(name);
  if (!shared) {
    shared = { listeners: new Set() };
    followed.set(name, shared);
    void open(name, change, shared);
  }
  const { listeners } = shared;
  listeners.add(listener as Listener<never>);

  return {
    unsubscribe() {
      if (!listeners.delete(listener as Listener<never>) || listeners.size > 0) return;
      const { channel } = followed.get(name)!;
      followed.delete(name);
      if (channel) closing.set(name, supabase.removeChannel(channel));
    },
  };
}
