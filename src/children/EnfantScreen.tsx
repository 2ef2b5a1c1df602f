import { useLocalSearchParams } from 'expo-router';

import { EnfantProfile } from './EnfantProfile';

/** One child's profile above the other screens; another child's is a new one. */
export function EnfantScreen() {
  const { id = '', tab } = useLocalSearchParams<{ id?: string; tab?: string }>();
  return <EnfantProfile key={id} studentId={id} initialTab={tab} />;
}
