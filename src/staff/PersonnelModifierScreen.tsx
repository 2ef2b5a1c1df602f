/*
 * Edits a stored staff member. The outer component loads the member together with the school's
 * roles and mounts the form once both are there. Saving reads the member anew, works out the
 * changes against that reading and sends them, so the copy loaded on opening is not what the
 * update is based on. The answer opens a success sheet, which also says when the role was left as
 * it was.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { mapped, ok } from '@/data/result';
import { fetchRoles, fetchStaffById, updateStaffMember } from '@/data/staff';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId, getUserId, refreshProfile } from '@/session/useAuth';
import {
  Button,
  FormScroll,
  LoadStates,
  nameOf,
  Pills,
  Problem,
  ScreenHeader,
  showToast,
  SkeletonSec,
  SuccessSheet,
  useGoBack,
  useLoad,
  useOneAction,
  useRowForm,
} from '@/ui';

import { changesOf, formOf, isNamed, type MemberForm, ROLES } from './memberForm';
import { isClassRole } from './members';
import { ClassAccess, Heading, JobFields, PersonFields, useChoices } from './parts/MemberFields';

/** Changes who a member of the staff is, and what the school's papers say. */
export function PersonnelModifierScreen() {
  const { t } = useTranslation();
  const { staffId = '' } = useLocalSearchParams<{ staffId?: string }>();
  // A refused role list becomes an empty success and the page still opens. The member's own
  // request has no such fallback.
  const load = useLoad(
    () => ({
      member: fetchStaffById(staffId),
      // Without them only the role cannot be changed.
      roles: fetchRoles(getSchoolId()).then(({ data }) => ok(data ?? [])),
    }),
    [staffId],
  );
  // The key ties the form's state to one member, so values typed for one cannot carry over to the
  // next.
  return (
    <>
      <ScreenHeader title={t('home.modifierMembre')} />
      <LoadStates load={load} skeleton={<SkeletonSec cells={6} />}>
        {({ member, roles }) => (
          <Form key={member.id} stored={formOf(member)} {...{ staffId, roles }} />
        )}
      </LoadStates>
    </>
  );
}

type FormProps = {
  staffId: string;
  stored: MemberForm;
  /**
   * Taken from the third parameter of changesOf, so the two cannot drift apart.
   */
  roles: Parameters<typeof changesOf>[2];
};

function Form({ staffId, stored, roles }: FormProps) {
  const { t } = useTranslation();
  const goBack = useGoBack();
  const choices = useChoices(ROLES);
  const { form, change, store } = useRowForm(stored);
  const [problem, setProblem] = useState<string | null>(null);
  // Null until a save succeeds; being set is what opens the success sheet.
  const [saved, setSaved] = useState<{ roleKept: boolean } | null>(null);
  const { running, run } = useOneAction({
    title: inLine(t('home.modifierMembre'), nameOf(stored)),
    // A null reason clears the text and raises no toast. A real one does both, and the text stays
    // above the button after the toast has gone.
    tell: (reason) => {
      setProblem(reason);
      if (reason !== null) showToast(t('journal.erreurSauvegarde'), 'error');
    },
  });
  // On one's own account the role choice is hidden, and a save also refreshes the session's
  // profile.
  const isOwn = staffId === getUserId();
  const fields = { form, onChange: change };

  // The fetch starts at the press of the button. Its row is brought into the shape of the form,
  // with the access scope now chosen passed along, so that the two can be compared.
  const save = () =>
    run(
      'save',
      () =>
        store(
          mapped(fetchStaffById(staffId), (member) => formOf(member, form.access_scope)),
          (latest, { role }) => {
            const { changes, roleKept } = changesOf(latest, role, roles);
            // The update's own answer is replaced by roleKept, the one thing the success sheet
            // needs; a failure has to pass through for the problem text to show.
            return mapped(updateStaffMember(staffId, changes), () => ({ roleKept }));
          },
        ),
      {
        done: (answer) => {
          setSaved(answer);
          // Not awaited: the save is already done, and the sheet need not wait for the profile.
          if (isOwn) void refreshProfile();
        },
      },
    );

  return (
    <>
      <FormScroll
        inert={running !== null}
        footer={
          <>
            <Problem text={problem} />
            <Button
              icon="checkmark"
              label={t('common.save')}
              loading={running !== null}
              disabled={!isNamed(form)}
              onPress={save}
            />
          </>
        }
      >
        <PersonFields {...fields} />
        {/* Whoever gave up the own role could not take it back. */}
        {!isOwn && (
          <Heading title={t('home.role')}>
            <Pills
              items={choices}
              selected={form.role}
              onChange={(role) => fields.onChange({ role })}
            />
          </Heading>
        )}
        {isClassRole(form.role) && <ClassAccess {...fields} />}
        <JobFields {...fields} />
      </FormScroll>
      <SuccessSheet
        visible={saved !== null}
        onClose={goBack}
        title={t('home.membreModifie')}
        name={nameOf(form)}
        subtitle={saved?.roleKept ? t('personnel.roleInchange') : undefined}
        actions={[{ label: t('common.ok'), variant: 'primary', onPress: goBack }]}
      />
    </>
  );
}
