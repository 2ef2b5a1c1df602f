/*
 * Collects a new staff member's details in one form and creates the account from them. The field
 * groups edit one shared form state through a single merge function, and the member to send is
 * rebuilt from that state on each render. Submitting checks the email first, then stores a
 * specialty that is still being typed, then creates the member, and a taken address stops it
 * before anything is written. The credentials that come back open a sheet here, or go to
 * showCredentials if the screen has lost focus by then.
 */
import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { failed } from '@/data/result';
import { addStaffSpecialty, createStaffMember } from '@/data/staff';
import { type AccountCredentials, checkEmailExists } from '@/data/users';
import { showCredentials } from '@/session/newPasswords';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  Button,
  CredentialsSheet,
  FormScroll,
  JournalChoice,
  nameOf,
  ScreenHeader,
  useGoBack,
  useOneAction,
} from '@/ui';

import { isAddress, isNamed, type MemberForm, NEW_MEMBER, newMember, ROLES } from './memberForm';
import { isClassRole } from './members';
import { ClassAccess, Heading, JobFields, PersonFields, useChoices } from './parts/MemberFields';
import { Specialties } from './parts/Specialties';

/**
 * Looked up by role id when the tiles are built. The cast there hides a missing key from the
 * compiler, so a role in ROLES without an entry here gets a tile with no icon and no color.
 */
const LOOKS = {
  Enseignant: { icon: 'school-outline', color: T.blue },
  'Assistant(e)': { icon: 'people-outline', color: T.purple },
  Secrétaire: { icon: 'document-text-outline', color: T.orange },
  Comptable: { icon: 'calculator-outline', color: T.green },
} as const;

/** Opens the account of a new member of the staff, and shows the password this once. */
export function PersonnelAjouterScreen() {
  const { t } = useTranslation();
  const goBack = useGoBack();
  const navigation = useNavigation();
  const roles = useChoices(ROLES);
  const [form, setForm] = useState(NEW_MEMBER);
  const [specialties, setSpecialties] = useState<string[]>([]);
  const [typed, setTyped] = useState<string | null>(null);
  const [made, setMade] = useState<AccountCredentials | null>(null);
  const { running, run } = useOneAction({ title: t('home.ajouterMembre') });
  const fields = {
    form,
    // Merges into the latest state rather than into the form of this render, so two changes made
    // in the same tick both survive.
    onChange: (part: Partial<MemberForm>) => setForm((now) => ({ ...now, ...part })),
  };
  // It counts too: only here is it given to a member.
  const unconfirmed = isClassRole(form.role) && typed?.trim();
  // The Set drops a repeat: "Physique" still in the field beside a chosen "Maths" and "Physique"
  // gives two specialties, not three.
  const member = newMember(
    form,
    unconfirmed ? [...new Set([...specialties, unconfirmed])] : specialties,
  );

  // The form is inert while this runs, so the name and email shown with the password are still the
  // ones that were sent.
  const submit = () =>
    run(
      'create',
      async (idOf) => {
        const taken = await checkEmailExists(member.email, idOf());
        if (taken) return failed(t('home.emailDejaUtilise'));
        // The list given to newMember already holds this text; here the school gets it as well,
        // before the member is created.
        if (unconfirmed) await addStaffSpecialty(getSchoolId(), unconfirmed);
        return createStaffMember({ id: idOf(), ...member });
      },
      {
        done(account) {
          // The sheet of a screen that was left would open out of sight and the password would be
          // lost, so the account is handed over with the name and email it needs to be shown
          // elsewhere.
          if (navigation.isFocused()) setMade(account);
          else showCredentials({ ...account, name: nameOf(member), email: member.email });
        },
      },
    );

  return (
    <>
      <ScreenHeader title={t('home.ajouterMembre')} />
      <FormScroll
        inert={running !== null}
        footer={
          <Button
            icon="person-add-outline"
            label={t('home.ajouterMembre')}
            loading={running !== null}
            disabled={!isNamed(form) || !isAddress(form.email)}
            onPress={submit}
          />
        }
      >
        <PersonFields {...fields} isNew />
        <Heading title={`${t('home.role')} *`}>
          <JournalChoice
            checked
            layout="tiles"
            items={roles.map((role) => ({ ...role, ...LOOKS[role.id as keyof typeof LOOKS] }))}
            value={form.role}
            onChange={(role) => fields.onChange({ role })}
          />
        </Heading>
        {isClassRole(form.role) && (
          <>
            <ClassAccess {...fields} />
            <Specialties
              chosen={specialties}
              onChange={setSpecialties}
              typed={typed}
              onType={setTyped}
            />
          </>
        )}
        <JobFields {...fields} />
      </FormScroll>
      <CredentialsSheet
        visible={made !== null}
        onClose={goBack}
        name={nameOf(member)}
        subtitle={t('home.membreAjoute')}
        email={member.email}
        password={made?.temp_password ?? ''}
        emailStatus={made ? { sent: made.email_sent, error: made.email_error } : undefined}
      />
    </>
  );
}
