import { Redirect } from 'expo-router';
import { lazy } from 'react';

// A release leaves the gallery out, code and all.
const Gallery =
  __DEV__ || process.env.EXPO_PUBLIC_GALLERY === '1'
    ? lazy(() => import('@/ui/Gallery'))
    : () => <Redirect href="/" />;

export default function GalleryRoute() {
  return <Gallery />;
}
