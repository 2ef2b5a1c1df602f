import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { Platform, Share } from 'react-native';

/** Opens the system's share sheet on an address. Whatever comes of it is the person's business. */
export const shareAddress = (url: string) => {
  Share.share({ url, message: url }).catch(() => {});
};

export const shareText = (title: string, message: string) => {
  Share.share({ title, message }).catch(() => {});
};

/** Answers false where there is nothing to share a file with. */
export async function shareFile(uri: string, title: string, mimeType: string): Promise<boolean> {
  // A browser would share the local address, which nobody else can open.
  if (Platform.OS === 'web' || !(await isAvailableAsync())) return false;
  await shareAsync(uri, { mimeType, dialogTitle: title });
  return true;
}
