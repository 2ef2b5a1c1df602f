import { useRouter } from 'expo-router';

/** Leaves the screen. One that was opened by a link has nothing behind it. */
export function useGoBack() {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace('/'));
}
