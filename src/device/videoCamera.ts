import {
  type ImagePickerOptions,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';

/** Without a length where the phone does not tell it. */
export type PickedVideo = { uri: string; durationMs: number; width: number; height: number };

const VIDEOS: ImagePickerOptions = { mediaTypes: ['videos'] };

const pickedOf = (result: ImagePickerResult): PickedVideo[] =>
  (result.assets ?? []).map(({ uri, duration, width, height }) => ({
    uri,
    durationMs: duration ?? 0,
    width,
    height,
  }));

/** Nothing when the person changed their mind, null when the app may not use the camera. */
export async function filmVideo(maxSeconds: number): Promise<PickedVideo[] | null> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) return null;
  return pickedOf(await launchCameraAsync({ ...VIDEOS, videoMaxDuration: maxSeconds }));
}

/** In the order of choosing. */
export const chooseVideos = async (limit: number): Promise<PickedVideo[]> =>
  pickedOf(
    await launchImageLibraryAsync({
      ...VIDEOS,
      allowsMultipleSelection: limit > 1,
      selectionLimit: limit,
      orderedSelection: true,
    }),
  );
