import type { Session } from '@supabase/supabase-js';
import { create } from 'zustand';

import { APP_VERSION_RE } from '@/data/appUpdate';
import {
  fetchWithTimeout,
  renewedToken,
  SESSION_KEY,
  supabase,
  supabaseAnonKey,
  supabaseUrl,
} from '@/data/client';
import { forgetGalleryUrls } from '@/data/gallery';
import { type MessagingConfig, messagingConfigOf } from '@/data/messages';
import { resetMomentsCache } from '@/data/moments';
import { done, type Result } from '@/data/result';
import { storage } from '@/device/storage';
import { i18n } from '@/i18n';

import { isParent, normalizeRole } from './roles';

export type Profile = {
  id: string;
  school_id: string;
  /** Lower case without accents. */
  role_name: string;
  first_name: string;
  last_name: string;
  email: string;
  phone: string | null;
  avatar_url: string | null;
  civility: string | null;
  cin: string | null;
  hire_date: string | null;
  contract_type: string | null;
  family_id: string | null;
  must_change_password: boolean;
};

type AuthState = {
  session: Session | null;
  profile: Profile | null;
  /** A session load is running and nothing can be shown yet. */
  loading: boolean;
  /** The person signs out: nothing of the app may be used any more. */
  leaving: boolean;
  /** The profile was read from the backend since the app started. */
  profileFresh: boolean;
  disabledModules: string[];
  maintenance: { enabled: boolean; message: string };
  msgConfig: MessagingConfig;
};

const PROFILE_KEY = 'cached_profile';
/** The classes that the phone last knew. */
export const CLASSES_KEY = 'known_classes';
const PUSH_TOKEN_KEY = 'current_push_token';
const ALL_MAY_WRITE: MessagingConfig = { parentToDirector: true, parentToTeacher: true };

export const useAuth = create<AuthState>(() => ({
  session: null,
  profile: null,
  loading: true,
  leaving: false,
  profileFresh: false,
  disabledModules: [],
  maintenance: { enabled: false, message: '' },
  msgConfig: ALL_MAY_WRITE,
}));

const leaving = new Set<() => void>();

/** Features in use forget here what belongs to the person who signs out. */
export const onSignOut = (forget: () => void) => leaving.add(forget);

/** Counts the sign-outs: what was asked before one is not for whoever signs in after it. */
let era = 0;

function forgetUser() {
  era += 1;
  resetMomentsCache();
  forgetGalleryUrls();
  for (const forget of leaving) forget();
  useAuth.setState({
    session: null,
    profile: null,
    profileFresh: false,
    msgConfig: ALL_MAY_WRITE,
  });
  for (const key of [PROFILE_KEY, CLASSES_KEY]) storage.removeItem(key).catch(() => {});
}

// The backend ended the session: its refresh was refused, or another device signed out everywhere.
supabase.auth.onAuthStateChange((event, session) => {
  if (!useAuth.getState().session) return;
  if (event === 'SIGNED_OUT') forgetUser();
  if (event === 'TOKEN_REFRESHED' && session) useAuth.setState({ session });
});

export async function signIn(email: string, password: string): Promise<void> {
  const { data, error } = await supabase.auth.signInWithPassword({ email, password });
  if (error) throw error;
  useAuth.setState({ session: data.session });
  await loadSession();
}

type CachedProfile = Profile & { auth_id?: string };

async function cachedProfile(authId: string): Promise<Profile | null> {
  try {
    const { auth_id, ...profile }: CachedProfile = JSON.parse(
      (await storage.getItem(PROFILE_KEY)) ?? '{}',
    );
    return auth_id === authId ? profile : null;
  } catch {
    return null;
  }
}

/** The session as it lies on the device, also when its token has run out without a network. */
async function storedSession(): Promise<Session | null> {
  try {
    const stored = JSON.parse((await storage.getItem(SESSION_KEY)) ?? 'null');
    return stored?.user?.id ? stored : null;
  } catch {
    return null;
  }
}

/** Never rejects, and always ends with `loading` false. */
export async function loadSession(): Promise<void> {
  useAuth.setState({ loading: true });
  try {
    await load();
  } catch {
    // What is shown stays.
  } finally {
    useAuth.setState({ loading: false });
  }
}

async function load() {
  const started = era;
  const stored = await storedSession();
  const cached = stored && (await cachedProfile(stored.user.id));
  // The backend may take long, and the person is known already.
  if (cached && started === era) {
    useAuth.setState({ session: stored, profile: cached, loading: false });
  }

  // A token that ran out cannot be renewed without a network: the person is still signed in.
  const session = await supabase.auth.getSession().then(
    ({ data }) => data.session,
    () => stored,
  );
  if (started !== era) return;
  if (!session) return forgetUser();
  useAuth.setState({ session });
  const apply = (state: Partial<AuthState>) => {
    if (started === era) useAuth.setState(state);
  };

  void loadService(apply);
  await refreshProfile();
}

/** Reads what the school may have changed meanwhile. Whoever it has blocked is signed out. */
export async function refreshProfile(): Promise<void> {
  const started = era;
  const { session } = useAuth.getState();
  if (!session) return;
  const [row] = await Promise.all([readProfile(session.user.id), checkSession()]);
  if (!row || started !== era) return;
  if (row.status !== 'actif') return signOut();
  if (!row.role) return;

  const profile = profileOf(row, row.role.name);
  const msgConfig = messagingConfigOf(row.school?.config);
  useAuth.setState({ profile, profileFresh: true, msgConfig });
  storage
    .setItem(PROFILE_KEY, JSON.stringify({ ...profile, auth_id: session.user.id }))
    .catch(() => {});
}

/**
 * Has a session forgotten that the backend has ended. The client's own question would also drop one that
 * has begun meanwhile, by the link of a password mail.
 */
async function checkSession(): Promise<void> {
  try {
    const { data } = await supabase.auth.getSession();
    const token = data.session?.access_token;
    if (!token) return;
    const answer = await fetchWithTimeout(`${supabaseUrl}/auth/v1/user`, {
      headers: { apikey: supabaseAnonKey, Authorization: `Bearer ${token}` },
    });
    if ((await answer.text()).includes('session_not_found')) await renewedToken(token);
  } catch {
    // Without an answer nobody is signed out.
  }
}

async function loadService(apply: (state: Partial<AuthState>) => void) {
  await Promise.allSettled([
    supabase
      .rpc('get_globally_disabled_modules')
      .then(({ data }) => apply({ disabledModules: data ?? [] })),
    supabase.rpc('get_maintenance_status').then(({ data }) => {
      if (data) apply({ maintenance: data as AuthState['maintenance'] });
    }),
  ]);
}

async function readProfile(authId: string) {
  const { data } = await supabase
    .from('users')
    .select(
      `id, school_id, first_name, last_name, email, phone, avatar_url, civility, cin, hire_date,
       contract_type, must_change_password, status, role:roles(name),
       family:families!families_parent_user_id_fkey(id),
       school:schools(config:school_config(msg_parent_to_director, msg_parent_to_teacher))`,
    )
    .eq('auth_id', authId)
    .single();
  return data;
}

function profileOf(
  row: NonNullable<Awaited<ReturnType<typeof readProfile>>>,
  role: string,
): Profile {
  const role_name = normalizeRole(role);
  return {
    id: row.id,
    school_id: row.school_id,
    role_name,
    first_name: row.first_name ?? '',
    last_name: row.last_name ?? '',
    email: row.email ?? '',
    phone: row.phone,
    avatar_url: row.avatar_url || null,
    civility: row.civility || null,
    cin: row.cin || null,
    hire_date: row.hire_date || null,
    contract_type: row.contract_type || null,
    family_id: isParent(role_name) ? (row.family.length === 1 ? row.family[0]!.id : null) : null,
    must_change_password: row.must_change_password ?? false,
  };
}

export async function signOut(): Promise<void> {
  useAuth.setState({ leaving: true });
  try {
    const userId = useAuth.getState().profile?.id;
    const token = await storage.getItem(PUSH_TOKEN_KEY);
    if (userId && token) await removePushToken(userId, token);
    await storage.removeItem(PUSH_TOKEN_KEY);
  } catch {
    // The next registration of this phone by another person frees the token.
  }
  // This phone alone, and also without a connection: both parents share one account.
  await supabase.auth
    .signOut({ scope: 'local' })
    // It ends no session whose token cannot be renewed.
    .catch(() => storage.removeItem(SESSION_KEY).catch(() => {}));
  if (useAuth.getState().session) forgetUser();
  useAuth.setState({ leaving: false });
}

export const getRole = () => useAuth.getState().profile?.role_name ?? '';

export function getSchoolId(): string {
  const id = useAuth.getState().profile?.school_id;
  if (!id) throw new Error('school_id not available');
  return id;
}

export function getUserId(): string {
  const id = useAuth.getState().profile?.id;
  if (!id) throw new Error('user_id not available');
  return id;
}

export const isModuleDisabled = (name: string) => useAuth.getState().disabledModules.includes(name);

/** The phone through which the backend reaches this person. */
export const registerPushToken = (
  userId: string,
  schoolId: string,
  token: string,
  platform: string,
  appVersion?: string,
): Promise<Result<null>> =>
  done(
    supabase.from('push_tokens').upsert(
      {
        user_id: userId,
        school_id: schoolId,
        expo_token: token,
        platform,
        language: i18n.language,
        ...(appVersion && APP_VERSION_RE.test(appVersion) && { app_version: appVersion }),
      },
      { onConflict: 'user_id,expo_token' },
    ),
  );

export const removePushToken = (userId: string, token: string): Promise<Result<null>> =>
  done(supabase.from('push_tokens').delete().eq('user_id', userId).eq('expo_token', token));
