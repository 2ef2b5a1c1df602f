/*
 * Keeps the two entries of a new password and lays out the screen on which they are typed. The
 * hook holds the text of both fields, the one switch that shows or hides them, and the saving; the
 * component draws what the hook returns and holds no entry of its own. A caller gives the hook its
 * own way to save and passes the result on as `form`, so it can read the same state beside the
 * screen. Button and keyboard both end in the same `submit`.
 */
import { type ComponentRef, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';

import { ok } from '@/data/result';
import { isRTL } from '@/device/direction';
import { ink, R, T } from '@/theme/tokens';

import { Button } from './Button';
import { EyeButton } from './EyeButton';
import { FormPage } from './FormPage';
import { Icon, type IconName } from './Icon';
import { isAcceptablePassword } from './passwordRules';
import { PasswordStrengthMeter } from './PasswordStrengthMeter';
import { useOneAction } from './useOneAction';

/** What is typed into a `NewPasswordForm`, and its saving. */
export function useNewPassword(save: (password: string) => Promise<void>) {
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [shown, setShown] = useState(false);
  const { running, run } = useOneAction();
  // The hook starts a single kind of action, so whatever is running is the saving.
  const saving = running !== null;
  // Matching is not enough, for two empty fields match as well: the rules must accept the password
  // too.
  const ready = isAcceptablePassword(password) && confirmation === password;

  const submit = () => {
    // The done key of the keyboard comes here without passing the disabled button, so the check is
    // needed in this place too. `save` gives no value, but the action wants a result: a fulfilled
    // promise becomes `ok(null)`, while a rejected one skips `then` and reaches `run` as a
    // rejection.
    if (ready) run('save', () => save(password).then(() => ok(null)));
  };

  return {
    ...{ password, setPassword, confirmation, setConfirmation, shown, setShown },
    ...{ ready, saving, submit },
  };
}

type Props = {
  /**
   * Derived from the hook, so what it returns is typed in one place only.
   */
  form: ReturnType<typeof useNewPassword>;
  icon: IconName;
  title: string;
  subtitle: string;
  action: string;
};

/** A whole screen on which a person chooses a password. */
export function NewPasswordForm({ form, icon, title, subtitle, action }: Props) {
  const { t } = useTranslation();
  // Lets the next key of the first field move the focus to the second; null until that is mounted,
  // hence the `?.` there.
  const second = useRef<ComponentRef<typeof TextInput>>(null);
  const { password, confirmation, shown, ready } = form;
  // An empty second field is no mistake yet. With "Abcdef12" above, a first "A" below brings up
  // the hint, which goes once the two are equal.
  const differs = confirmation !== '' && confirmation !== password;

  // For both fields, so one eye button uncovers both. Without capitals or corrections put in by
  // the keyboard, which nobody would notice while the text is hidden.
  const entry: TextInputProps = {
    autoCapitalize: 'none',
    autoComplete: 'new-password',
    autoCorrect: false,
    placeholderTextColor: T.placeholder,
    secureTextEntry: !shown,
    style: styles.input,
  };
  // `submitBehavior="submit"` keeps the first field from losing focus by itself, so the keyboard
  // stays up on the way to the second.
  return (
    <View style={styles.screen}>
      <FormPage
        heading={
          <View style={styles.heading}>
            <View style={styles.tile}>
              <Icon name={icon} size={32} color={T.blue} />
            </View>
            <Text accessibilityRole="header" style={styles.title}>
              {title}
            </Text>
            <Text style={styles.subtitle}>{subtitle}</Text>
          </View>
        }
      >
        <View style={styles.form}>
          <View style={styles.field}>
            <Icon name="lock-closed-outline" size={20} color={T.placeholder} />
            <TextInput
              {...entry}
              accessibilityLabel={t('profil.nouveauMdp')}
              placeholder={t('profil.nouveauMdp')}
              returnKeyType="next"
              submitBehavior="submit"
              value={password}
              onChangeText={form.setPassword}
              onSubmitEditing={() => second.current?.focus()}
            />
            <EyeButton shown={shown} onPress={() => form.setShown(!shown)} />
          </View>
          <View style={styles.field}>
            <Icon name="lock-closed-outline" size={20} color={T.placeholder} />
            <TextInput
              {...entry}
              ref={second}
              accessibilityLabel={t('profil.confirmerMdp')}
              placeholder={t('profil.confirmerMdp')}
              returnKeyType="done"
              value={confirmation}
              onChangeText={form.setConfirmation}
              onSubmitEditing={form.submit}
            />
          </View>
          <PasswordStrengthMeter password={password} />
          <Text accessibilityLiveRegion="polite" style={styles.hint}>
            {differs ? t('profil.mdpNoMatch') : ''}
          </Text>
          <Button
            icon="checkmark-circle"
            label={action}
            loading={form.saving}
            disabled={!ready}
            onPress={form.submit}
            style={!ready && styles.waiting}
          />
        </View>
      </FormPage>
    </View>
  );
}

/**
 * `hint` keeps its height while its text is empty, so the button below does not jump when the
 * mismatch is told.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  heading: { alignItems: 'center', gap: 12, marginBottom: 24 },
  form: { gap: 12 },
  tile: {
    width: 72,
    height: 72,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 8,
    backgroundColor: `${T.blue}12`,
  },
  title: { fontSize: 24, fontWeight: '700', color: T.label, textAlign: 'center' },
  subtitle: {
    fontSize: 15,
    lineHeight: 21,
    color: ink(T.placeholder),
    textAlign: 'center',
  },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 52,
    paddingHorizontal: 14,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  input: {
    flex: 1,
    minWidth: 0,
    paddingVertical: 12,
    fontSize: 16,
    color: T.label,
    textAlign: isRTL ? 'right' : 'left',
  },
  waiting: { opacity: 0.4 },
  hint: { minHeight: 18, fontSize: 13, color: ink(T.red), textAlign: 'center' },
});
