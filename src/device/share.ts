import { Share } from 'react-native';

/** Opens the system's share sheet on an address. Whatever comes of it is the person's business. */
export const shareAddress = (url: string) => {
  Share.share({ url, message: url }).catch(() => {});
};
