import {
  getPendingResultAsync,
  type ImagePickerOptions,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';

/** `base64` only of a photo just taken; the size in bytes where the phone tells it. */
export type PickedPhoto = {
  uri: string;
  base64?: string | null;
  fileName?: string | null;
  fileSize?: number;
};

const PHOTOS: ImagePickerOptions = { mediaTypes: ['images'] };

const pickedOf = (result: ImagePickerResult): PickedPhoto[] => result.assets ?? [];

/** Nothing when the person changed their mind, null when the app may not use the camera. */
export async function takePhoto(): Promise<PickedPhoto[] | null> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) return null;
  return pickedOf(await launchCameraAsync({ ...PHOTOS, quality: 0.7, base64: true }));
}

/**
 * The photos as they are: whoever uploads them compresses them once. Infinity for no limit; a single
 * one can be cut to a square.
 */
export const choosePhotos = async (limit = 1, square = false): Promise<PickedPhoto[]> =>
  pickedOf(
    await launchImageLibraryAsync({
      ...PHOTOS,
      quality: 1,
      allowsMultipleSelection: limit > 1,
      selectionLimit: Number.isFinite(limit) ? limit : 0,
      orderedSelection: true,
      ...(square && { allowsEditing: true, aspect: [1, 1] }),
    }),
  );

/**
 * Whether a picture came after its screen was gone: short of memory, Android ends the app while the
 * camera or the gallery is open.
 */
export const cameTooLate = (): Promise<boolean> =>
  getPendingResultAsync().then(
    (result) => Boolean(result && 'assets' in result && result.assets),
    // It did come: the start has already removed its file.
    () => true,
  );
