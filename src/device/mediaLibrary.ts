import { Asset, type GranularPermission, requestPermissionsAsync } from 'expo-media-library';

/** Asks for the permission to add to the phone's gallery, when it is not given yet. */
export const mayAddToGallery = async (kind: GranularPermission) =>
  (await requestPermissionsAsync(false, [kind])).granted;

/** Adds a local file. */
export async function addToGallery(uri: string): Promise<void> {
  await Asset.create(uri);
}
