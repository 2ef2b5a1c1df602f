import {
  Accuracy,
  getCurrentPositionAsync,
  hasServicesEnabledAsync,
  requestForegroundPermissionsAsync,
} from 'expo-location';

// A browser would answer with an old position; a phone does not know the second option.
const FRESH = { accuracy: Accuracy.Balanced, maximumAge: 0 };

export const isSwitchedOn = hasServicesEnabledAsync;

export const askPermission = async () => (await requestForegroundPermissionsAsync()).granted;

/** In degrees and metres. Without a fix the phone gives up by itself. */
export async function currentPosition() {
  const { latitude, longitude, accuracy } = (await getCurrentPositionAsync(FRESH)).coords;
  return { lat: latitude, lng: longitude, accuracy };
}
