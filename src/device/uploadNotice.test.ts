/*
 * Takes one upload notice through its whole life against a mocked native module: not shown in the
 * background, started in the foreground, updated with a part, then ended. The steps share the
 * module state of uploadNotice, so each relies on the one before it.
 */
import { AppState, TurboModuleRegistry } from 'react-native';
import notifee from 'react-native-notify-kit';

import { endUploadNotice, startUploadNotice, updateUploadNotice } from './uploadNotice';

// The package's own checks run on what is handed to it; only Android is missing.
const phone = {
  getConstants: () => ({ ANDROID_API_LEVEL: 35 }),
  createChannel: async () => {},
  displayNotification: jest.fn(async (_notification: object) => {}),
  stopForegroundService: jest.fn(async () => {}),
  addListener: jest.fn(),
  removeListeners: jest.fn(),
};
// Imports run before this line, so the mock reaches only the lookups made later, when a notifee
// call needs the native module.
jest.spyOn(TurboModuleRegistry, 'getEnforcing').mockReturnValue(phone as never);

const notice = { title: 'Envoi des Moments', text: 'Vidéo 1 sur 2', color: '#FF2D55' };

test('the upload holds the app awake from its start in sight until its end', async () => {
  // The early return leaves no running notice behind, so the update after it shows nothing either.
  AppState.currentState = 'background';
  await startUploadNotice(notice);
  await updateUploadNotice(notice);
  expect(phone.displayNotification).not.toHaveBeenCalled();

  AppState.currentState = 'active';
  const register = jest.spyOn(notifee, 'registerForegroundService');
  await startUploadNotice(notice);
  // Android starts this with the service, and keeps the app's timers running until it is done.
  const ended = jest.fn();
  // Nothing calls the registered task here, so the test does, and gets the promise that
  // endUploadNotice resolves.
  register.mock.lastCall![0]({}).then(ended);
  expect(phone.displayNotification.mock.lastCall![0]).toMatchObject({
    android: { asForegroundService: true, progress: { indeterminate: true } },
  });
  // 0.496 × 100 is 49.6, which rounds to 50.
  await updateUploadNotice({ ...notice, part: 0.496 });
  expect(phone.displayNotification.mock.lastCall![0]).toMatchObject({
    android: { asForegroundService: false, progress: { max: 100, current: 50 } },
  });
  expect(ended).not.toHaveBeenCalled();
  await endUploadNotice();
  expect(ended).toHaveBeenCalled();
  expect(phone.stopForegroundService).toHaveBeenCalledTimes(1);
});
