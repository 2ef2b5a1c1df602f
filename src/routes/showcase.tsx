import { Redirect } from 'expo-router';
import { lazy } from 'react';

// A release leaves the showcase out, code and all.
const Showcase =
  __DEV__ || process.env.EXPO_PUBLIC_SHOWCASE === '1'
    ? lazy(() => import('@/shell/Showcase'))
    : () => <Redirect href="/" />;

export default function ShowcaseRoute() {
  return <Showcase />;
}
