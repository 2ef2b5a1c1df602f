import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { Platform } from 'react-native';

/** Since Android 11 an app adds to the phone's gallery without a question; before, it must ask. */
export const mayAddToGallery = async (): Promise<boolean> =>
  Number(Platform.Version) >= 30 || (await requestPermissionsAsync(true)).granted;

/** Adds a local file. */
export async function addToGallery(uri: string): Promise<void> {
  await Asset.create(uri);
}
