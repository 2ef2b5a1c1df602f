import * as Notifications from 'expo-notifications';
import { AndroidImportance } from 'expo-notifications';

export type Tap = { id: string; notificationId: unknown; actionUrl: unknown };

const tapOf = ({ notification: { request } }: Notifications.NotificationResponse): Tap => ({
  id: request.identifier,
  notificationId: request.content.data?.notification_id,
  actionUrl: request.content.data?.action_url,
});

/** Without this, Android shows nothing of what arrives while the app is open. */
export const showWhileOpen = () =>
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowAlert: true,
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: true,
      shouldSetBadge: true,
    }),
  });

/** Hears the tap that opened the app and those that follow. */
export function onTap(listener: (tap: Tap) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
    listener(tapOf(response)),
  );
  const first = Notifications.getLastNotificationResponse();
  if (first) listener(tapOf(first));
  return () => subscription.remove();
}

/** Before the question: since Android 13 it is not asked without a channel. */
export const createChannel = () =>
  Notifications.setNotificationChannelAsync('default', {
    name: 'Notifications',
    importance: AndroidImportance.HIGH,
    sound: 'default',
    enableVibrate: true,
    vibrationPattern: [0, 250, 250, 250],
    enableLights: true,
    lightColor: '#007AFF',
  });

/** Takes this app's notices off the phone. */
export const dismissAll = () => Notifications.dismissAllNotificationsAsync();

export const isAllowed = async () =>
  (await Notifications.getPermissionsAsync()).status === 'granted';

export const askPermission = async () =>
  (await Notifications.requestPermissionsAsync()).status === 'granted';

/** The address of this phone for the backend. */
export const pushToken = async (): Promise<string> =>
  (await Notifications.getDevicePushTokenAsync()).data;
