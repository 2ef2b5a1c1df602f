/*
 * Wraps the shared input with an e-mail keyboard and a light check of what is typed.
 */
import { useTranslation } from 'react-i18next';

import { InputField } from '@/ui';

type Props = { label: string; value: string; onChange: (email: string) => void };

/** The address with which parents will sign in. */
export function EmailField({ value, ...field }: Props) {
  const { t } = useTranslation();
  // Blank is not reported yet; 'sara' is, and 'sara@' passes, as only the @ is looked for.
  const wrong = value.trim() !== '' && !value.includes('@');
  return (
    <InputField
      {...field}
      placeholder={t('placeholder.parentEmail')}
      keyboardType="email-address"
      autoCapitalize="none"
      icon="mail"
      value={value}
      problem={wrong ? t('home.emailObligatoire') : null}
    />
  );
}
