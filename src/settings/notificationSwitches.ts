import { storage } from '@/device/storage';

const STORED = 'notif_prefs';

/** Which news the person wants to hear of on this phone. */
export type NotificationSwitches = { annonces: boolean; reponses: boolean; messages: boolean };

export const ALL_ON: NotificationSwitches = { annonces: true, reponses: true, messages: true };

/** What was never chosen, or cannot be read, is on. */
export async function readNotificationSwitches(): Promise<NotificationSwitches> {
  try {
    const stored = JSON.parse((await storage.getItem(STORED)) ?? '{}');
    return {
      annonces: stored.annonces ?? true,
      reponses: stored.reponses ?? true,
      messages: stored.messages ?? true,
    };
  } catch {
    return ALL_ON;
  }
}

export const keepNotificationSwitches = (switches: NotificationSwitches) =>
  storage.setItem(STORED, JSON.stringify(switches)).catch(() => {});
