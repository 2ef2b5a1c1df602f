/*
 * Takes a code from the keyboard and hands it to the parent in one fixed form. The text stays in
 * state as typed, the code is derived from it on each render, and the keyboard's go key and the
 * button share one handler. The outcome of the check is not kept here.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput } from 'react-native';

import { R, T } from '@/theme/tokens';
import { Button, FormPage, Icon } from '@/ui';

type Props = { checking: boolean; onVerify: (code: string) => void };

/** For a code that cannot be scanned. */
export function CodeEntry({ checking, onVerify }: Props) {
  const { t } = useTranslation();
  // Holds the raw text so that the field is not rewritten while somebody types: " ab12 " stays as
  // it is, while the code becomes "AB12".
  const [typed, setTyped] = useState('');
  // Keyboards and messengers change the case; a code has capitals only.
  const code = typed.trim().toUpperCase();
  // The button is disabled for an empty code but the go key is not, so the test is needed here:
  // three spaces trim to nothing and onVerify is not called.
  const verify = () => code && onVerify(code);
  return (
    <FormPage
      heading={
        <>
          <Icon name="key-outline" size={56} color={T.blue} />
          <Text accessibilityRole="header" style={styles.title}>
            {t('pickup.enterCode')}
          </Text>
        </>
      }
    >
      <TextInput
        accessibilityLabel={t('pickup.enterCode')}
        autoFocus
        autoCapitalize="characters"
        autoCorrect={false}
        placeholder={t('pickup.tokenPlaceholder')}
        placeholderTextColor={T.placeholder}
        returnKeyType="go"
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={verify}
        style={styles.input}
      />
      <Button
        label={t('pickup.verify')}
        loading={checking}
        disabled={code === ''}
        onPress={verify}
        style={styles.verify}
      />
    </FormPage>
  );
}

const styles = StyleSheet.create({
  title: {
    marginTop: 12,
    marginBottom: 24,
    fontSize: 20,
    fontWeight: '700',
    textAlign: 'center',
    color: T.label,
  },
  input: {
    minHeight: 64,
    paddingHorizontal: 12,
    borderRadius: R.cell,
    fontSize: 22,
    fontWeight: '600',
    letterSpacing: 2,
    textAlign: 'center',
    color: T.label,
    backgroundColor: T.card,
  },
  verify: { minHeight: 56, marginTop: 16 },
});
