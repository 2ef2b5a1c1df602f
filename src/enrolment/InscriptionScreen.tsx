/*
 * Loads the school's data and any file to correct, then leads a parent or a staff member through
 * one form, step by step. All answers live in a single form object that the wizard owns; the steps
 * get it together with `change`, and `isComplete` decides whether the next button works. The two
 * roles part at the end. A parent's answers go out through `submitApplication` and the app returns
 * to the tabs, while the staff first confirm in a sheet, then `enrolChild` runs and its result
 * picks the sheet that follows.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { fetchGroups, type Group } from '@/data/classes';
import type { Tables } from '@/data/database.types';
import { type EnrollmentDossier, fetchDossierById } from '@/data/enrolment';
import { isAlreadySent } from '@/data/errors';
import { fetchFamiliesSimple, fetchFamilyById } from '@/data/families';
import { ok, type Result } from '@/data/result';
import { countFamilyStudents } from '@/data/students';
import { newId } from '@/device/newId';
import { isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  CredentialsSheet,
  EmptyState,
  FormScroll,
  LoadStates,
  nameOf,
  ScreenHeader,
  shieldFinger,
  showToast,
  SkeletonSec,
  SuccessSheet,
  useBackStep,
  useLoad,
  useOneAction,
} from '@/ui';

import { type EnrolmentForm, isComplete, pricedFees, startForm } from './enrolmentForm';
import { fetchPrices, type Prices } from './firstInvoice';
import { BillingStep } from './parts/BillingStep';
import { ChildStep } from './parts/ChildStep';
import { ConfirmEnrolmentSheet } from './parts/ConfirmEnrolmentSheet';
import { DocumentsStep } from './parts/DocumentsStep';
import { FamilyStep, type KnownFamily } from './parts/FamilyStep';
import { GroupStep } from './parts/GroupStep';
import { HealthStep } from './parts/HealthStep';
import { RecapStep } from './parts/RecapStep';
import { ServicesStep } from './parts/ServicesStep';
import { StepIndicator } from './parts/StepIndicator';
import { stepsOf } from './steps';
import { type Enrolled, enrolChild, submitApplication } from './submission';
import { useEmailCheck } from './useEmailCheck';
import { useUploads } from './useUploads';

/**
 * Filled by `fetchBasis`. For the staff `family` and `dossier` are null and the count is 0; for a
 * parent `families` is empty.
 */
type Basis = Prices & {
  /**
   * Needed by both roles: the staff choose one of them, a parent chooses among the levels that
   * `levelsOf` draws from them.
   */
  groups: Group[];
  /** Of the school, for its staff. */
  families: KnownFamily[];
  /** The parent's own, with the file to correct. */
  family: Tables<'families'> | null;
  /**
   * Null for a new application, and for the staff even when the route carries a `dossierId`.
   */
  dossier: EnrollmentDossier | null;
  /**
   * Given to the parent's services step as `activeChildren`; 0 when no family is known.
   */
  familyChildCount: number;
};

/**
 * One promise for each field of `Basis`, so a field added there does not compile until
 * `fetchBasis` supplies it.
 */
type Answers = { [Part in keyof Basis]: Promise<Result<Basis[Part]>> };

/**
 * Starts the requests side by side and awaits none of them. Where a role has no use for a field,
 * an answer that is already resolved takes its place, so the caller gets the same shape for both
 * roles.
 */
function fetchBasis(parentMode: boolean, dossierId: string | undefined): Answers {
  const schoolId = getSchoolId();
  // Read from the store at the moment of loading, not subscribed to. For the staff it is `false`,
  // which takes the same empty branches below as a missing id.
  const familyId = parentMode && useAuth.getState().profile?.family_id;
  return {
    ...fetchPrices(schoolId),
    groups: fetchGroups(schoolId),
    families: parentMode ? Promise.resolve(ok([])) : fetchFamiliesSimple(schoolId),
    family: familyId ? fetchFamilyById(familyId) : Promise.resolve(ok(null)),
    dossier: parentMode && dossierId ? fetchDossierById(dossierId) : Promise.resolve(ok(null)),
    familyChildCount: (familyId
      ? countFamilyStudents(schoolId, familyId)
      : Promise.resolve(0)
    ).then(ok),
  };
}

/** Enrols a child: the staff at once, a parent by a file that the direction decides on. */
export function InscriptionScreen() {
  const { t } = useTranslation();
  const { mode, dossierId } = useLocalSearchParams<{ mode?: string; dossierId?: string }>();
  // Either sign is enough: `mode=parent` opens the parent's path for another role too, but no
  // value of `mode` takes a parent out of it.
  const parentMode =
    useAuth(({ profile }) => isParent(profile?.role_name ?? '')) || mode === 'parent';
  // Both values decide which requests are made, so both belong in the list.
  const load = useLoad(() => fetchBasis(parentMode, dossierId), [parentMode, dossierId]);
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.inscrireEnfant')} />
      <LoadStates
        load={load}
        skeleton={
          <View style={styles.skeleton}>
            <SkeletonSec cells={4} />
            <SkeletonSec cells={3} />
          </View>
        }
      >
        {(basis) =>
          basis.dossier?.status === 'valide' ? (
            // An old notice led here.
            <EmptyState
              icon="checkmark-circle-outline"
              iconColor={T.green}
              title={t('inscription.dossierValide')}
              subtitle={nameOf({
                first_name: basis.dossier.child_first_name,
                last_name: basis.dossier.child_last_name,
              })}
            />
          ) : (
            <Wizard basis={basis} parentMode={parentMode} />
          )
        }
      </LoadStates>
    </View>
  );
}

/**
 * Holds the state of one enrolment: answers, step, uploads, open sheet and result. Steps are known
 * by their index: 0 family, 1 child, 2 health, 3 documents, 4 services or class, and the last for
 * the recap or the billing. `isComplete` uses the same numbers, so moving a step means changing
 * `stepsOf`, the rendering below and `isComplete` together.
 */
function Wizard({ basis, parentMode }: { basis: Basis; parentMode: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  // These follow a new load, unlike the family and the file below, which are held from the first
  // one.
  const { groups, families, feeTypes } = basis;
  // What is typed stays, whatever is loaded anew.
  const [form, setForm] = useState(() =>
    startForm({ ...basis, classId: parentMode ? undefined : groups[0]?.id }),
  );
  // The form was filled from these rows, so the same ones go with it to `submitApplication`, even
  // if a later load has brought a newer `basis`.
  const [{ family, dossier }] = useState(basis);
  // Merges into the latest state, so two changes made in a row both hold. A field is replaced
  // whole: a list must be given complete, which is why `addOther` below appends with a `setForm`
  // of its own and not from a possibly older `form`.
  const change = (values: Partial<EnrolmentForm>) => setForm((now) => ({ ...now, ...values }));
  const [currentStep, setCurrentStep] = useState(0);
  // Kept here because the documents step is unmounted when it is left, while the last button still
  // has to know whether an upload is running.
  const uploads = useUploads();
  // A hook cannot be called conditionally, so a parent or a chosen existing family passes an empty
  // address instead of skipping the check.
  const emailCheck = useEmailCheck(parentMode || form.useExistingFamily ? '' : form.email);

  const { running, run } = useOneAction();
  // Not those of `run`, which are new once a first version stands: one child is enrolled here, whatever is answered.
  const [ids] = useState(() => ({ child: newId(), account: newId() }));
  // True while either action runs. It shows the overlay and gives the back step a function that
  // does nothing, so the wizard does not move under a request in progress.
  const submitting = running !== null;
  // A single value for the three sheets, so two of them are never asked to be visible together.
  const [sheet, setSheet] = useState<'confirm' | 'credentials' | 'success' | null>(null);
  // Stays set when a sheet closes: closing the credentials still has to look at `invoiceId`, and
  // the success sheet reads it after that.
  const [enrolled, setEnrolled] = useState<Enrolled>();
  // Never set back to false. The form stays mounted behind the sheets after a success, and this
  // keeps its last button from sending a second time.
  const [sent, setSent] = useState(false);

  const goTo = (step: number) => {
    // Who presses "back" again and again means it, until the first step: there another button takes its place.
    if (step > currentStep || step === 0) shieldFinger();
    setCurrentStep(step);
  };
  // Does not check for the first step itself; both the button and the back step offer it only when
  // `currentStep` is above 0.
  const back = () => goTo(currentStep - 1);
  // Undefined on the first step, where there is no earlier one to return to.
  useBackStep(submitting ? () => {} : currentStep > 0 ? back : undefined);

  // Undefined as long as `class_id` is empty, for instance in a parent's form, which starts
  // without a class.
  const selectedGroup = groups.find(({ id }) => id === form.class_id);
  // A parent names the level directly; for the staff it follows from the class. While neither is
  // chosen no price matches, and `pricedFees` answers with amounts of 0.
  const effectiveLevelId = parentMode ? form.preferred_level_id : selectedGroup?.level_id;
  const fees = pricedFees(basis, effectiveLevelId);
  // Looked up through the first group of that level, so it is undefined until a level that has a
  // group is chosen. It travels with the application as `preferred_group_note`.
  const levelName = groups.find(({ level_id }) => level_id === form.preferred_level_id)?.level_name;

  // Takes its id from `run`, whereas `enrol` below uses the `ids` made when the wizard was
  // mounted.
  const apply = () =>
    run('apply', (idOf) => submitApplication(form, { dossier, levelName, family }, idOf()), {
      success: t('inscription.dossierSubmitted'),
      done() {
        setSent(true);
        router.dismissTo('/(tabs)');
      },
    });

  // Replaces the wizard in the history, so going back from there does not reopen a form that has
  // been sent.
  const showChildren = () => router.replace('/profils');

  // Runs once the staff have confirmed. The confirmation closes first, which leaves the waiting
  // overlay as the one thing shown until the answer picks the next sheet.
  const enrol = () => {
    setSheet(null);
    run(
      'enrol',
      async () => {
        const answer = await enrolChild(form, basis, selectedGroup?.level_id ?? null, ids);
        // It is among them, as it was first sent.
        if (answer.error !== null && isAlreadySent(answer.error)) showChildren();
        // Handed to `run` even after `showChildren`, so the error is not turned into a success
        // here.
        return answer;
      },
      {
        // The order of the tests matters, because closing the credentials leads on to the success
        // sheet but not the other way round. An account with an invoice shows the credentials,
        // then the success; an invoice alone shows the success at once; with no account, invoice
        // or problem a toast is enough and the list opens.
        done(result) {
          setSent(true);
          setEnrolled(result);
          if (result.account) return setSheet('credentials');
          if (result.invoiceId || result.problem) return setSheet('success');
          showToast(t('home.enfantInscrit'));
          showChildren();
        },
      },
    );
  };

  const steps = stepsOf(parentMode);
  // The next button is missing on the last step and the back button on the first, so the index
  // stays within `steps` and the `!` holds.
  const { color } = steps[currentStep]!;
  const isLast = currentStep === steps.length - 1;
  // Asks about the current step alone; the earlier ones had to be complete before their next
  // button could be pressed.
  const complete = isComplete(currentStep, form, {
    parentMode,
    emailTaken: emailCheck.taken,
    feeTypes,
  });
  const step = { form, change };
  const childName = `${form.child_first_name.trim()} ${form.child_last_name.trim()}`;

  return (
    <>
      <FormScroll
        // Each step begins at its top.
        key={currentStep}
        footer={
          <View style={styles.buttons}>
            {currentStep > 0 && (
              <Button
                icon="chevron-back"
                label={t('common.back')}
                color={`${color}15`}
                textColor={color}
                onPress={back}
              />
            )}
            {isLast ? (
              <Button
                icon={parentMode ? 'send' : 'person-add'}
                label={t(parentMode ? 'inscription.soumettreTooltip' : 'home.inscrireEnfant')}
                color={color}
                loading={submitting}
                // A paper still on its way would be missing.
                disabled={!complete || uploads.uploading || sent}
                onPress={parentMode ? apply : () => setSheet('confirm')}
                style={styles.next}
              />
            ) : (
              <Button
                label={t('inscription.next')}
                icon="chevron-forward"
                color={color}
                disabled={!complete}
                onPress={() => goTo(currentStep + 1)}
                style={[styles.next, styles.iconLast]}
              />
            )}
          </View>
        }
      >
        <StepIndicator steps={steps} current={currentStep} />
        {currentStep === 0 && <FamilyStep {...step} families={families} emailCheck={emailCheck} />}
        {currentStep === 1 && <ChildStep {...step} />}
        {currentStep === 2 && <HealthStep {...step} />}
        {currentStep === 3 && (
          <DocumentsStep
            {...step}
            uploads={uploads}
            addOther={(stored) =>
              setForm((now) => ({ ...now, doc_autres: [...now.doc_autres, stored] }))
            }
          />
        )}
        {currentStep === 4 &&
          (parentMode ? (
            <ServicesStep
              {...step}
              fees={fees}
              prices={basis}
              levels={levelsOf(groups)}
              activeChildren={basis.familyChildCount}
            />
          ) : (
            <GroupStep {...step} groups={groups} />
          ))}
        {isLast &&
          (parentMode ? (
            <RecapStep form={form} fees={fees} levelName={levelName} />
          ) : (
            <BillingStep
              {...step}
              fees={fees}
              prices={basis}
              levelId={selectedGroup?.level_id ?? null}
            />
          ))}
      </FormScroll>

      {submitting && (
        <View accessibilityViewIsModal style={styles.overlay}>
          <View style={styles.waiting}>
            <ActivityIndicator size="large" color={T.green} />
            <Text style={styles.loading}>{t('common.loading')}</Text>
          </View>
        </View>
      )}
      <ConfirmEnrolmentSheet
        visible={sheet === 'confirm'}
        onClose={() => setSheet(null)}
        onConfirm={enrol}
        form={form}
        families={families}
        group={selectedGroup}
        fees={fees}
        prices={basis}
      />
      <CredentialsSheet
        visible={sheet === 'credentials'}
        onClose={() => {
          setSheet(null);
          // One sheet has to be gone before the next is presented, since two native modals
          // changing places at the same moment can leave the second one unseen. Without an invoice
          // the list follows directly.
          if (enrolled?.invoiceId) setTimeout(() => setSheet('success'), SHEET_LEAVES_MS);
          else showChildren();
        }}
        name={childName}
        subtitle={t('home.enfantInscrit')}
        email={enrolled?.account?.email ?? ''}
        password={enrolled?.account?.temp_password ?? ''}
        emailStatus={
          enrolled?.account
            ? { sent: enrolled.account.email_sent, error: enrolled.account.email_error }
            : undefined
        }
      />
      <SuccessSheet
        visible={sheet === 'success'}
        onClose={() => {
          // However the sheet is left, the screen is left with it: the child is enrolled and
          // `sent` has locked the form.
          setSheet(null);
          showChildren();
        }}
        title={t('home.enfantInscrit')}
        name={childName}
        subtitle={enrolled?.invoiceId ? t('home.factureCreee') : undefined}
        actions={[
          {
            label: t('common.ok'),
            variant: 'secondary',
            onPress: () => {
              setSheet(null);
              showChildren();
            },
          },
          ...(enrolled?.invoiceId
            ? [
                {
                  label: t('facture.voirFacture'),
                  variant: 'primary' as const,
                  onPress: () => {
                    setSheet(null);
                    // Replaces the wizard as `showChildren` does, so going back from the invoice
                    // skips the finished form.
                    router.replace({
                      pathname: '/facturation-detail',
                      params: { invoiceId: enrolled.invoiceId },
                    });
                  },
                },
              ]
            : []),
        ]}
      >
        {enrolled?.problem && <Text style={styles.problem}>{enrolled.problem}</Text>}
      </SuccessSheet>
    </>
  );
}

/**
 * Milliseconds between closing the credentials and opening the success sheet. It may stand below
 * the component because it is read when a sheet closes, long after the module has run.
 */
const SHEET_LEAVES_MS = 400;

/**
 * Several classes can share a level, and the Map keeps one entry for each `level_id`, at the place
 * where it first appeared. Classes of the levels ps, ms, ps give ps, ms.
 */
const levelsOf = (groups: readonly Group[]) =>
  [...new Map(groups.map(({ level_id, level_name }) => [level_id, level_name]))].map(
    ([id, label]) => ({ id, label }),
  );

/**
 * `iconLast` reverses the row so that the forward chevron stands after its label; `absoluteFill`
 * stretches the overlay across the form.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  skeleton: { paddingTop: 20 },
  buttons: { flexDirection: 'row', gap: 10 },
  next: { flex: 1 },
  iconLast: { flexDirection: 'row-reverse' },
  overlay: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.4)',
  },
  waiting: {
    alignItems: 'center',
    gap: 14,
    padding: 28,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  loading: { fontSize: 16, color: T.label },
  problem: { marginTop: 12, fontSize: 14, lineHeight: 20, textAlign: 'center', color: ink(T.red) },
});
