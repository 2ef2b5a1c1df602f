import { AppState } from 'react-native';
import notifee, { AndroidForegroundServiceType, AndroidImportance } from 'react-native-notify-kit';

/** Without a part while nothing can be measured yet. */
type UploadNotice = { title: string; text: string; color: string; part?: number };

const ID = 'uploads';

/** Set while the service runs. */
let end: (() => void) | null = null;

async function show({ title, text, color, part }: UploadNotice, asForegroundService: boolean) {
  await notifee.displayNotification({
    id: ID,
    title,
    body: text,
    android: {
      asForegroundService,
      foregroundServiceTypes: [AndroidForegroundServiceType.FOREGROUND_SERVICE_TYPE_DATA_SYNC],
      channelId: ID,
      // Made from the app's notification icon by expo-notifications.
      smallIcon: 'notification_icon',
      color,
      ongoing: true,
      onlyAlertOnce: true,
      pressAction: { id: 'default', launchActivity: 'default' },
      progress:
        part === undefined
          ? { max: 100, current: 0, indeterminate: true }
          : { max: 100, current: Math.round(part * 100) },
    },
  });
}

/**
 * Lets the app work on when the person leaves it, and says so in a notification. Does nothing in the
 * background, from where Android starts no such service.
 */
export async function startUploadNotice(notice: UploadNotice): Promise<void> {
  if (AppState.currentState !== 'active') return;
  let letGo = () => {};
  const ended = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  // While this is pending, Android keeps the app's timers running.
  notifee.registerForegroundService(() => ended);
  notifee.onBackgroundEvent(async () => {});
  await notifee.createChannel({ id: ID, name: notice.title, importance: AndroidImportance.LOW });
  await show(notice, true);
  end = letGo;
}

export async function updateUploadNotice(notice: UploadNotice): Promise<void> {
  // Not as a service again: from the background that would be refused.
  if (end) await show(notice, false);
}

export async function endUploadNotice(): Promise<void> {
  if (!end) return;
  end();
  end = null;
  await notifee.stopForegroundService();
}
