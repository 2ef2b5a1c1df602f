/*
 * The building blocks of a member's form: identity and contact, class access, and job details,
 * under a shared heading. The three sections take the same form and onChange and keep no state, so
 * a screen can combine them over one form object. An edit travels up as a partial, and the field
 * shows it once the caller has merged it and rendered again.
 */
import type { ParseKeys } from 'i18next';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { DatePickerField, Field, Icon, Pills, TextField, Toggle } from '@/ui';

import { CIVILITIES, CONTRACTS, isAddress, type MemberForm } from '../memberForm';

/**
 * onChange carries only what was edited, such as { phone: '06' }. The caller merges it into the
 * latest form; the sections never send a complete one.
 */
export type FormProps = { form: MemberForm; onChange: (part: Partial<MemberForm>) => void };

type HeadingProps = {
  title: string;
  /** A choice that needs no name of its own. */
  children?: ReactNode;
};

/**
 * The wrapper carries the top margin, so it is left out when there are no children and a bare
 * heading gets no stray gap beneath it.
 */
export const Heading = ({ title, children }: HeadingProps) => (
  <>
    <Text accessibilityRole="header" style={styles.heading}>
      {title}
    </Text>
    {children && <View style={styles.choice}>{children}</View>}
  </>
);

/** Choices by their stored value, in the app's words. */
export function useChoices(choices: readonly (readonly [string, ParseKeys])[]) {
  // Being a hook through useTranslation, this has to be called at the top of a component, never in
  // a condition or a loop.
  const { t } = useTranslation();
  // The id stays the stored value and just the label is translated, so a change of language leaves
  // saved data alone. The cast is for the type checker, giving t a single key in place of the
  // whole union; at run time the real label is looked up.
  return choices.map(([id, label]) => ({ id, label: t(label as 'profil.madame') }));
}

type PersonProps = FormProps & {
  /** A new account: marks what it cannot do without. */
  isNew?: boolean;
};

/** Who it is and how to reach them. */
export function PersonFields({ form, onChange, isNew = false }: PersonProps) {
  const { t } = useTranslation();
  const civilities = useChoices(CIVILITIES);
  // Only marks the title: for a new account 'Email' becomes 'Email *', otherwise it stays as it
  // is. Nothing in this section blocks saving when such a field is empty.
  const needed = (label: string) => (isNew ? `${label} *` : label);
  // The email complaint is for new accounts and stays silent while the field is empty, so an
  // untouched form does not open with an error. For an existing member no address is checked here.
  return (
    <>
      <Heading title={t('home.identite')} />
      <Field title={t('profil.civilite')}>
        <Pills
          items={civilities}
          selected={form.civility}
          onChange={(civility) => onChange({ civility })}
        />
      </Field>
      <TextField
        title={needed(t('profil.prenom'))}
        placeholder={t('profil.prenom')}
        autoCapitalize="words"
        value={form.first_name}
        onChangeText={(first_name) => onChange({ first_name })}
      />
      <TextField
        title={needed(t('profil.nom'))}
        placeholder={t('profil.nom')}
        autoCapitalize="words"
        value={form.last_name}
        onChangeText={(last_name) => onChange({ last_name })}
      />
      <Heading title={t('profil.contact')} />
      <TextField
        title={needed(t('profil.email'))}
        placeholder={t('placeholder.email')}
        keyboardType="email-address"
        autoCapitalize="none"
        value={form.email}
        onChangeText={(email) => onChange({ email })}
        problem={isNew && form.email !== '' && !isAddress(form.email) && t('home.emailObligatoire')}
      />
      <TextField
        title={t('profil.telephone')}
        placeholder={t('placeholder.telephone')}
        keyboardType="phone-pad"
        value={form.phone}
        onChangeText={(phone) => onChange({ phone })}
      />
    </>
  );
}

/** Which groups a teacher sees. */
export function ClassAccess({ form: { access_scope }, onChange }: FormProps) {
  // The toggle maps onto two stored values: on is 'all', off is 'assigned'. The orange note tests
  // for 'assigned' itself and not for the toggle being off, so any other value would show neither
  // the toggle on nor the note.
  const { t } = useTranslation();
  return (
    <>
      <Heading title={t('personnel.accesClasses')} />
      <Toggle
        label={t('personnel.toutesClasses')}
        value={access_scope === 'all'}
        onChange={(all) => onChange({ access_scope: all ? 'all' : 'assigned' })}
      />
      <Text style={styles.hint}>{t('personnel.toutesClassesHint')}</Text>
      {access_scope === 'assigned' && (
        <View style={styles.note}>
          <Icon name="information-circle" size={18} color={T.orange} />
          <Text style={styles.noteText}>{t('personnel.scopeAssignedHint')}</Text>
        </View>
      )}
    </>
  );
}

/** What the school's papers say of the job. */
export function JobFields({ form, onChange }: FormProps) {
  const { t } = useTranslation();
  // The pills show translated names, while onChange receives the stored id of the contract.
  const contracts = useChoices(CONTRACTS);
  return (
    <>
      <Heading title={t('home.infosPro')} />
      <TextField
        title={t('profil.cin')}
        placeholder={t('profil.cinPlaceholder')}
        autoCapitalize="characters"
        value={form.cin}
        onChangeText={(cin) => onChange({ cin })}
      />
      <Field title={t('profil.dateEmbauche')}>
        <DatePickerField
          placeholder={t('profil.dateEmbauche')}
          value={form.hire_date}
          onChange={(hire_date) => onChange({ hire_date })}
        />
      </Field>
      <Field title={t('profil.contrat')}>
        <Pills
          items={contracts}
          selected={form.contract}
          onChange={(contract) => onChange({ contract })}
        />
      </Field>
    </>
  );
}

/**
 * The note's background is the theme's orange with the alpha digits 12 appended, about 7% opaque,
 * which works because the token is a hex colour. flex 1 on the text makes it wrap beside the icon
 * instead of running past the edge.
 */
const styles = StyleSheet.create({
  heading: {
    marginTop: 28,
    fontSize: 20,
    fontWeight: '700',
    textTransform: 'uppercase',
    color: T.label,
  },
  choice: { marginTop: 12 },
  hint: { marginTop: 8, fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  note: {
    flexDirection: 'row',
    gap: 8,
    marginTop: 10,
    padding: 12,
    borderRadius: R.cell,
    backgroundColor: `${T.orange}12`,
  },
  noteText: { flex: 1, fontSize: 13, lineHeight: 18, color: ink(T.orange) },
});
