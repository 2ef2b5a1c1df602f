/*
 * Picks the home screen by the role name of the signed-in profile: direction and parents have
 * their own, and a role that is neither gets the staff home. Until a role is known it shows a
 * spinner or a retry, and a profile without a role is signed out and sent to the login screen.
 */
import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { isDirection, isParent } from '@/session/roles';
import { loadSession, signOut, useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { ErrorRetry } from '@/ui';

import { DirectorHome } from './DirectorHome';
import { ParentHome } from './ParentHome';
import { StaffHome } from './StaffHome';

/** The home of the person's role. */
export function HomeTab() {
  const { profile, loading } = useAuth();
  const router = useRouter();
  // Both a missing profile and one without a role name give '', so roleless has to look at the
  // profile as well.
  const role = profile?.role_name ?? '';

  // Signed in, the person would be sent straight back from the login screen.
  const roleless = profile !== null && role === '';
  useEffect(() => {
    if (roleless) signOut().then(() => router.replace('/login'));
  }, [roleless, router]);

  if (role === '') {
    return (
      <View style={styles.waiting}>
        {profile || loading ? (
          <ActivityIndicator size="large" color={T.blue} />
        ) : (
          <ErrorRetry onRetry={loadSession} />
        )}
      </View>
    );
  }
  if (isDirection(role)) return <DirectorHome />;
  return isParent(role) ? <ParentHome /> : <StaffHome />;
}

const styles = StyleSheet.create({
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: T.bg },
});
