/*
 * Shows the email and password form and runs two separate requests from it: signing in and asking
 * for a password recovery. Each has its own message state, which holds a translation key that is
 * resolved while rendering. submit passes the credentials to signIn and then looks in the auth
 * store for a session; it does not navigate. The entrance animation runs apart from all this on
 * shared values.
 */
import { type ComponentRef, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';

import { isOffline } from '@/data/errors';
import { resetPassword } from '@/data/users';
import { isRTL } from '@/device/direction';
import { signIn, useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import { AnimatedPress, EyeButton, FormPage, NorvelaLogo } from '@/ui';

import { LoginIllustration } from './parts/LoginIllustration';
import { signInProblem } from './signInProblem';

/**
 * These are translation keys, so the state can go straight into t(); undefined shows no message.
 */
type Recovery =
  'auth.forgotNeedEmail' | 'auth.forgotSending' | 'auth.forgotSent' | 'common.offline';

/** Signs in and stays: the app leads on by itself once there is a session. */
export function LoginScreen() {
  const { t } = useTranslation();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [shown, setShown] = useState(false);
  const [signingIn, setSigningIn] = useState(false);
  const [problem, setProblem] = useState<ReturnType<typeof signInProblem>>();
  const [recovery, setRecovery] = useState<Recovery>();
  // Lets the next key of the email field move the focus to the password. submitBehavior="submit"
  // keeps the email field from losing focus first, so the keyboard need not close in between.
  const second = useRef<ComponentRef<typeof TextInput>>(null);
  const entrance = useEntrance();
  // Input of spaces only counts as empty, but the trimmed password serves this check alone: '
  // Ecole2027' is sent with its space. A running sign-in also makes this false, which holds back a
  // second one.
  const ready = email.trim() !== '' && password.trim() !== '' && !signingIn;

  const submit = async () => {
    // The keyboard's go key calls submit too and knows nothing of the disabled button, so the
    // check is needed here as well.
    if (!ready) return;
    setSigningIn(true);
    setProblem(undefined);
    // An offline notice speaks of an earlier attempt and goes when a new request starts. The other
    // recovery messages stay, since signing in does not change what they say.
    if (recovery === 'common.offline') setRecovery(undefined);
    try {
      await signIn(email.trim(), password);
      // Reads the store directly, because values from this render would be older than the sign-in.
      // On success signingIn stays true on purpose: the spinner keeps turning and the form stays
      // closed until the app leaves this screen.
      if (useAuth.getState().session) return;
      // An account that was closed a moment ago lost its session again while its profile was read.
      setProblem('auth.loginError');
    } catch (error) {
      setProblem(signInProblem(error));
    }
    // Reached only after a failure; without it ready would stay false and the form could not be
    // sent again.
    setSigningIn(false);
  };

  // Takes the recovery message from "sending" to its final text. It leaves signingIn and problem
  // alone, so it can run beside a sign-in. A failure is read from the returned error and not
  // caught.
  const recover = async () => {
    if (email.trim() === '') return setRecovery('auth.forgotNeedEmail');
    setRecovery('auth.forgotSending');
    const { error } = await resetPassword(email);
    // A refusal reads like a success, or anybody could ask which addresses have an account.
    setRecovery(error !== null && isOffline(error) ? 'common.offline' : 'auth.forgotSent');
  };

  // Wraps a setter into a change handler: edit(setEmail) first clears the sign-in problem and then
  // stores the text, so a refusal does not remain beside input it was not about. The recovery
  // message is kept.
  const edit = (change: (text: string) => void) => (text: string) => {
    setProblem(undefined);
    change(text);
  };

  return (
    <View style={styles.screen}>
      <LoginIllustration />
      <FormPage
        heading={
          <Animated.View style={[styles.header, entrance.header]}>
            <NorvelaLogo size={88} showWordmark={false} />
            <Text accessibilityRole="header" style={styles.name}>
              Norvela
            </Text>
            <Text style={styles.subtitle}>{t('auth.subtitle')}</Text>
          </Animated.View>
        }
      >
        <Animated.View style={[styles.form, entrance.form]}>
          <TextInput
            accessibilityLabel={t('auth.email')}
            autoCapitalize="none"
            autoComplete="email"
            autoCorrect={false}
            keyboardType="email-address"
            placeholder={t('auth.email')}
            placeholderTextColor={T.placeholder}
            returnKeyType="next"
            submitBehavior="submit"
            style={styles.field}
            value={email}
            onChangeText={edit(setEmail)}
            onSubmitEditing={() => second.current?.focus()}
          />
          <View>
            <TextInput
              ref={second}
              accessibilityLabel={t('auth.password')}
              autoCapitalize="none"
              autoComplete="current-password"
              autoCorrect={false}
              placeholder={t('auth.password')}
              placeholderTextColor={T.placeholder}
              returnKeyType="go"
              secureTextEntry={!shown}
              style={[styles.field, styles.secret]}
              value={password}
              onChangeText={edit(setPassword)}
              onSubmitEditing={submit}
            />
            <View style={styles.eye}>
              <EyeButton shown={shown} onPress={() => setShown(!shown)} />
            </View>
          </View>
          {problem && (
            <View accessibilityRole="alert" accessibilityLiveRegion="polite" style={styles.problem}>
              <Text style={styles.problemText}>{t(problem)}</Text>
            </View>
          )}
          <AnimatedPress
            accessibilityRole="button"
            accessibilityLabel={t('auth.login')}
            accessibilityState={{ busy: signingIn, disabled: !ready }}
            disabled={!ready}
            scaleDown={0.96}
            onPress={submit}
            style={[styles.button, !ready && styles.disabled]}
          >
            {signingIn ? (
              <ActivityIndicator color={T.card} />
            ) : (
              <Text style={styles.buttonText}>{t('auth.login')}</Text>
            )}
          </AnimatedPress>
          <AnimatedPress
            accessibilityRole="button"
            scaleDown={0.95}
            onPress={recover}
            style={styles.link}
          >
            <Text style={styles.linkText}>{t('auth.forgotPassword')}</Text>
          </AnimatedPress>
          {recovery && (
            <Text accessibilityLiveRegion="polite" style={styles.recovery}>
              {t(recovery)}
            </Text>
          )}
        </Animated.View>
      </FormPage>
    </View>
  );
}

/** First the name, then the form. */
function useEntrance() {
  // Both values go from 0 to 1, and the styles below compute everything from them, so the
  // animation needs no new render of the form.
  const header = useSharedValue(0);
  const form = useSharedValue(0);
  useEffect(() => {
    header.set(withTiming(1, { duration: 600 }));
    // The delay equals the length of the header's animation, so the form starts when the name has
    // arrived and everything is in place after about one second.
    form.set(withDelay(600, withTiming(1, { duration: 400 })));
  }, [header, form]);
  // At 0 the header is transparent at 0.85 of its size and the form sits 20 points too low.
  // Halfway, at 0.5, the scale is 0.925 and the shift 10; at 1 both are at rest.
  return {
    header: useAnimatedStyle(() => ({
      opacity: header.get(),
      transform: [{ scale: 0.85 + 0.15 * header.get() }],
    })),
    form: useAnimatedStyle(() => ({
      opacity: form.get(),
      transform: [{ translateY: 20 * (1 - form.get()) }],
    })),
  };
}

/**
 * The password field keeps 54 points free at its end so that the text does not run under the eye
 * button, which is laid over the field 18 points from the same edge. Both use end and not right,
 * so they change sides together when the direction does.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { alignItems: 'center', marginBottom: 40 },
  name: { marginTop: 14, fontSize: 34, fontWeight: '800', letterSpacing: -1, color: T.label },
  subtitle: { marginTop: 2, fontSize: 16, textAlign: 'center', color: ink(T.placeholder) },
  form: { gap: 12 },
  field: {
    minHeight: 54,
    paddingHorizontal: 18,
    paddingVertical: 14,
    borderRadius: 16,
    fontSize: 16,
    color: T.label,
    textAlign: isRTL ? 'right' : 'left',
    backgroundColor: T.card,
    boxShadow: `0 2px 10px ${T.orange}1A`,
  },
  secret: { paddingEnd: 54 },
  eye: { position: 'absolute', end: 18, top: 0, bottom: 0, justifyContent: 'center' },
  problem: { borderRadius: 12, padding: 12, backgroundColor: 'rgba(255,45,85,0.08)' },
  problemText: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: ink(T.pink) },
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 54,
    marginTop: 4,
    paddingHorizontal: 18,
    paddingVertical: 14,
    borderRadius: 16,
    backgroundImage: `linear-gradient(to bottom right, ${T.orange}, ${T.pink})`,
  },
  buttonText: { fontSize: 17, fontWeight: '700', textAlign: 'center', color: T.card },
  disabled: { opacity: 0.45 },
  link: { alignSelf: 'center', minHeight: 44, justifyContent: 'center', paddingHorizontal: 12 },
  linkText: { fontSize: 15, fontWeight: '600', textAlign: 'center', color: ink(T.orange) },
  recovery: { fontSize: 13, lineHeight: 18, textAlign: 'center', color: T.secondary },
});
