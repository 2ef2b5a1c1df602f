/*
 * Defines the answers of an enrolment and the rules around them, as functions without state of
 * their own. `startForm` builds the form from defaults and stored rows; the `with...` functions
 * return just the fields that a choice alters, for the caller to merge. `isComplete` guards the
 * steps. At the end the same form is turned into a parent's file by `dossierFields` or into the
 * staff's single request by `enrolmentRequest`, which both turn blank optional texts into null.
 */
import type { Tables } from '@/data/database.types';
import type { EnrollmentDossier, StaffEnrollmentForm } from '@/data/enrolment';
import { EMERGENCY_CONTACT, phoneOf } from '@/data/families';
import type { FeeType, Reduction } from '@/data/fees';

import type { Billed, Duration, firstInvoice, Prices } from './firstInvoice';

/**
 * The keys are column names, because `known` looks each of them up in the family's row. A default
 * such as the city stays where the row has null.
 */
const FAMILY = {
  father_name: '',
  mother_name: '',
  phone_primary: '',
  phone_secondary: '',
  email: '',
  address: '',
  city: 'Casablanca',
};

/**
 * Kept apart from the family's other fields because `contactFrom` takes the three together from
 * one row, so a name never ends up with somebody else's number.
 */
const CONTACT = { emergency_contact: '', emergency_phone: '', emergency_relation: '' };

/** What a family's file keeps, under the names of its columns. */
const APPLICATION = {
  child_first_name: '',
  child_last_name: '',
  child_birth_date: '',
  child_gender: 'M' as 'M' | 'F',
  pe_alimentation: 'solide' as 'biberon' | 'mixte' | 'solide',
  pe_hygiene: 'couche' as 'couche' | 'transition' | 'pot' | 'toilettes',
  health_allergies: [] as string[],
  health_blood_type: '',
  health_doctor_name: '',
  health_doctor_phone: '',
  health_insurance_company: '',
  health_insurance_number: '',
  health_current_treatment: '',
  health_has_pai: false,
  health_pai_details: '',
  doc_carnet_sante: null as string | null,
  doc_carte_identite: null as string | null,
  doc_certificat_naissance: null as string | null,
  /** A path in the gallery; the scans are signed addresses. */
  doc_photo_enfant: null as string | null,
  doc_autres: [] as string[],
  preferred_level_id: '',
  preferred_services: [] as string[],
  preferred_duration: 'mensuel' as Duration,
};

/**
 * Belongs to the form itself: `known` does not fill these from a row. `startForm` sets the family,
 * the class and the reductions after spreading them.
 */
const CHOICES = {
  useExistingFamily: false,
  selectedFamilyId: null as string | null,
  familySearch: '',
  showAllFamilies: false,
  emergencyChoice: '' as '' | 'pere' | 'mere' | 'autre',
  class_id: '',
  selectedReductionIds: [] as string[],
};

/**
 * One flat object, so a step can hand `change` any subset and a field can be reached by a composed
 * name, as `healthOf` does.
 */
export type EnrolmentForm = typeof FAMILY & typeof CONTACT & typeof APPLICATION & typeof CHOICES;
export type Change = (values: Partial<EnrolmentForm>) => void;
export type StepProps = { form: EnrolmentForm; change: Change };

/** The defaults, with what the row knows of them. */
const known = <T extends object>(defaults: T, row: object | null | undefined) =>
  Object.fromEntries(
    Object.entries(defaults).map(([key, value]) => [
      key,
      (row as Record<string, unknown> | null | undefined)?.[key] ?? value,
    ]),
  ) as T;

type Start = {
  feeTypes: readonly FeeType[];
  reductions: readonly Reduction[];
  /** The child of a staff member's form joins the first one until another is chosen. */
  classId?: string;
  family?: Tables<'families'> | null;
  /**
   * The file to correct; without one the child's answers begin with their defaults.
   */
  dossier?: EnrollmentDossier | null;
};

type Contact = Pick<Tables<'families'>, keyof typeof CONTACT>;

/** The one of the first row that names somebody. */
const contactFrom = (...rows: (Contact | null | undefined)[]) =>
  known(
    CONTACT,
    rows.find((row) => row?.emergency_contact?.trim() || row?.emergency_phone?.trim()),
  );

/**
 * The duration comes from the file when there is one, and the reductions are worked out again from
 * it. Mandatory fees join only when a class or level is known: saved services ['meals'] with a
 * level become ['meals', 'school', 'late'] with the fees of the tests.
 */
export function startForm({ feeTypes, reductions, classId, family, dossier }: Start) {
  const form: EnrolmentForm = {
    ...CHOICES,
    ...known(FAMILY, family),
    // The parents may have named another one since they applied.
    ...contactFrom(family, dossier),
    ...known(APPLICATION, dossier),
    selectedFamilyId: family?.id ?? null,
    class_id: classId ?? '',
  };
  return {
    ...form,
    ...withDuration(form.preferred_duration, reductions),
    preferred_services:
      form.class_id || form.preferred_level_id
        ? withMandatory(form.preferred_services, feeTypes)
        : form.preferred_services,
  };
}

/**
 * Part of a fee's name and its frequency; both must match. The parts must be in lower case, as the
 * name is lowered before comparing, and 'scolarit' stops before the accented letter.
 */
const MANDATORY = [
  ['scolarit', 'mensuel'],
  ['inscription', 'annuel'],
  ['assurance', 'annuel'],
] as const;

/** Every child is billed these, as soon as its class or level is known. */
export function withMandatory(services: readonly string[], feeTypes: readonly FeeType[]) {
  // Each rule yields at most one fee, the first that fits, so the order of `feeTypes` decides
  // between two candidates.
  const found = MANDATORY.flatMap(([part, frequency]) => {
    const fee = feeTypes.find(
      (one) => one.frequency === frequency && one.name.toLowerCase().includes(part),
    );
    // An empty list disappears in `flatMap`: a school without such a fee simply gets none.
    return fee ? [fee.id] : [];
  });
  // The Set keeps the first place of an id, so chosen services keep their order and a mandatory
  // one already among them is not billed twice. ['meals', 'school'] with 'school' and 'late' found
  // gives ['meals', 'school', 'late'].
  return [...new Set([...services, ...found])];
}

/** A duration brings its own reductions and drops those of the former one. */
export const withDuration = (duration: Duration, reductions: readonly Reduction[]) => ({
  preferred_duration: duration,
  selectedReductionIds: reductions
    .filter(({ applies_to_duration }) => applies_to_duration === duration)
    .map(({ id }) => id),
});

/** A parent's name is written first name first; the child gets the rest, or the only word. */
export function lastNameOf(family: Pick<Tables<'families'>, 'father_name' | 'mother_name'>) {
  // Splitting always gives at least one entry, the empty string for no name, so `words[0]!` holds.
  // 'Karim El Idrissi' gives 'El Idrissi', and 'Nadia' alone gives 'Nadia'.
  const words = (family.father_name ?? family.mother_name ?? '').trim().split(/\s+/);
  return words.slice(1).join(' ') || words[0]!;
}

/** The emergency contact was taken from the father or the mother, not typed. */
const isParents = ({ emergencyChoice }: EnrolmentForm) =>
  emergencyChoice === 'pere' || emergencyChoice === 'mere';

/** Another family's father or mother is not the one to call. */
export function withFamily(
  form: EnrolmentForm,
  chosen: Pick<EnrolmentForm, 'useExistingFamily' | 'selectedFamilyId'>,
): Partial<EnrolmentForm> {
  // Choosing the same family again must not wipe a contact that was taken from its parents.
  const same =
    chosen.useExistingFamily === form.useExistingFamily &&
    chosen.selectedFamilyId === form.selectedFamilyId;
  // A typed contact stays, as it does not depend on the family. Where the condition is false,
  // spreading `false` adds nothing.
  return { ...chosen, ...(!same && isParents(form) && { ...CONTACT, emergencyChoice: '' }) };
}

export type Parents = Pick<
  Tables<'families'>,
  'father_name' | 'mother_name' | 'phone_primary' | 'phone_secondary'
>;

/** Whom to call. Another person's details are typed, and are not lost by pressing "other" again. */
export function withContact(
  choice: 'pere' | 'mere' | 'autre',
  relation: string,
  form: EnrolmentForm,
  parents: Parents,
): Partial<EnrolmentForm> {
  const emergencyChoice = choice;
  // `isParents` looks at the form as it was before this press: coming from the father or mother
  // clears the copied details, coming from "other" or from no choice leaves what was typed.
  if (choice === 'autre') return { emergencyChoice, ...(isParents(form) && CONTACT) };
  // The second number goes with the mother, and the first stands in when it is empty: '' and '01'
  // give '01'.
  const { father_name, mother_name, phone_primary, phone_secondary } = parents;
  return {
    emergencyChoice,
    emergency_contact: (choice === 'pere' ? father_name : mother_name) ?? '',
    emergency_phone: choice === 'mere' ? phone_secondary || phone_primary : phoneOf(parents),
    emergency_relation: relation,
  };
}

const isFilled = (text: string) => text.trim() !== '';

/**
 * `emailTaken` is null while there is no answer; only `true` holds a family back.
 */
type Rules = { parentMode: boolean; emailTaken: boolean | null; feeTypes: readonly FeeType[] };

/** Whether a step may be left for the next one; the last step's answer is for sending. */
export function isComplete(step: number, form: EnrolmentForm, rules: Rules): boolean {
  const { parentMode, emailTaken, feeTypes } = rules;
  const anyService = form.preferred_services.length > 0;
  switch (step) {
    case 0:
      // A known family just has to be chosen; the typed fields are not looked at.
      if (form.useExistingFamily) return form.selectedFamilyId !== null;
      // One parent and one phone are enough, whichever they are. The address is optional, and an
      // emptied one is not held back by an earlier answer.
      return (
        (isFilled(form.father_name) || isFilled(form.mother_name)) &&
        (isFilled(form.phone_primary) || isFilled(form.phone_secondary)) &&
        !(isFilled(form.email) && emailTaken === true)
      );
    // The birth date is not required; `dossierFields` and `enrolmentRequest` send null for it.
    case 1:
      return isFilled(form.child_first_name) && isFilled(form.child_last_name);
    // The staff can go on without papers. For a parent the three scans are required, the photo and
    // further papers are not.
    case 3:
      return (
        !parentMode ||
        Boolean(form.doc_carnet_sante && form.doc_carte_identite && form.doc_certificat_naissance)
      );
    case 4:
      // The staff choose the services on the next step.
      return parentMode ? form.preferred_level_id !== '' && anyService : form.class_id !== '';
    // The parent's recap has no fields of its own, so it asks steps 3 and 4 again. The staff must
    // choose a service, unless the school has no yearly or monthly fee; without that exception
    // such a school could not enrol anybody.
    case 5:
      return parentMode
        ? isComplete(3, form, rules) && isComplete(4, form, rules)
        : form.class_id !== '' && (anyService || !feeTypes.some(isOffered));
    // The health step requires nothing.
    default:
      return true;
  }
}

/** Others are billed when they come up. */
const isOffered = ({ frequency }: Pick<FeeType, 'frequency'>) =>
  frequency === 'annuel' || frequency === 'mensuel';

/**
 * The fields that hold a string, so that `written` may trim them. Lists, booleans and fields that
 * can be null become `never` and drop out of the union.
 */
type Text = {
  [Key in keyof EnrolmentForm]: EnrolmentForm[Key] extends string ? Key : never;
}[keyof EnrolmentForm];

/** What was typed, null for nothing. */
const written = <Key extends Text>(form: EnrolmentForm, ...keys: Key[]) =>
  Object.fromEntries(keys.map((key) => [key, form[key].trim() || null])) as Record<
    Key,
    string | null
  >;

/**
 * Shared by `familyFields` and `dossierFields`, so the contact is written alike in both.
 */
const contactOf = (form: EnrolmentForm) => written(form, ...EMERGENCY_CONTACT);

/**
 * The first phone is trimmed but stays a string: left blank it goes out as '' and not as null,
 * unlike the second one.
 */
export const familyFields = (form: EnrolmentForm) => ({
  ...written(form, 'father_name', 'mother_name', 'phone_secondary', 'email', 'address', 'city'),
  phone_primary: form.phone_primary.trim(),
  ...contactOf(form),
});

/**
 * What a parent's application stores. The form's own choices, such as `class_id` or the
 * reductions, are left out, and the level's name goes along as a note. `pe_sieste` has no field in
 * the form and is always true.
 */
export const dossierFields = (form: EnrolmentForm, levelName: string | undefined) => ({
  child_first_name: form.child_first_name.trim(),
  child_last_name: form.child_last_name.trim(),
  child_gender: form.child_gender,
  pe_alimentation: form.pe_alimentation,
  pe_hygiene: form.pe_hygiene,
  pe_sieste: true,
  health_allergies: form.health_allergies,
  health_has_pai: form.health_has_pai,
  ...written(
    form,
    'child_birth_date',
    'health_blood_type',
    'health_doctor_name',
    'health_doctor_phone',
    'health_insurance_company',
    'health_insurance_number',
    'health_current_treatment',
    'health_pai_details',
    'preferred_level_id',
  ),
  ...contactOf(form),
  doc_carnet_sante: form.doc_carnet_sante,
  doc_carte_identite: form.doc_carte_identite,
  doc_certificat_naissance: form.doc_certificat_naissance,
  doc_photo_enfant: form.doc_photo_enfant,
  doc_autres: form.doc_autres,
  preferred_services: form.preferred_services,
  preferred_duration: form.preferred_duration,
  preferred_group_note: levelName || null,
});

/**
 * Written without their prefix because each serves twice: as the key in the request and, after
 * `health_`, as the name of the form's field.
 */
const HEALTH_TEXTS = [
  'blood_type',
  'doctor_name',
  'doctor_phone',
  'insurance_company',
  'insurance_number',
  'current_treatment',
  'pai_details',
] as const;

/**
 * Null when nothing was filled in, so blanks do not count as a health record: a blood type of ' '
 * alone gives null. A single allergy gives the whole object, with null for each blank text.
 */
function healthOf(form: EnrolmentForm): StaffEnrollmentForm['health'] {
  const texts = HEALTH_TEXTS.map((key) => [key, form[`health_${key}`].trim() || null] as const);
  const anything =
    form.health_allergies.length > 0 || form.health_has_pai || texts.some(([, text]) => text);
  return anything
    ? {
        ...Object.fromEntries(texts),
        allergies: form.health_allergies,
        has_pai: form.health_has_pai,
      }
    : null;
}

function documentsOf(form: EnrolmentForm): StaffEnrollmentForm['documents'] {
  const named = {
    carnet_sante: form.doc_carnet_sante,
    carte_identite: form.doc_carte_identite,
    certificat_naissance: form.doc_certificat_naissance,
    photo_enfant: form.doc_photo_enfant,
  };
  // One paper of any kind is enough for the object, in which the missing named ones stay null.
  return countDocuments(form) > 0 ? { ...named, autres: form.doc_autres } : null;
}

/**
 * Null and empty entries do not count: a photo and the further papers ['a', ''] make 2.
 */
export const countDocuments = (form: EnrolmentForm) =>
  [
    form.doc_carnet_sante,
    form.doc_carte_identite,
    form.doc_certificat_naissance,
    form.doc_photo_enfant,
    ...form.doc_autres,
  ].filter(Boolean).length;

/**
 * Family, child, first invoice, health and papers in one request. `family_id` depends on
 * `useExistingFamily`, so a family picked earlier and then given up is not sent. Without an
 * invoice the lines are empty, the total is 0, and period and due date are null.
 */
export const enrolmentRequest = (
  form: EnrolmentForm,
  invoice: ReturnType<typeof firstInvoice>,
  schoolId: string,
): StaffEnrollmentForm => ({
  school_id: schoolId,
  use_existing: form.useExistingFamily,
  family_id: form.useExistingFamily ? form.selectedFamilyId : null,
  ...familyFields(form),
  class_id: form.class_id,
  first_name: form.child_first_name.trim(),
  last_name: form.child_last_name.trim(),
  birth_date: form.child_birth_date || null,
  gender: form.child_gender,
  pe_profile: { alimentation: form.pe_alimentation, hygiene: form.pe_hygiene, sieste: true },
  student_status: form.preferred_services.length > 0 ? 'paiement_requis' : 'actif',
  photo_url: form.doc_photo_enfant,
  invoice_lines: invoice?.lines ?? [],
  invoice_total: invoice?.total ?? 0,
  invoice_period: invoice?.period ?? null,
  invoice_due_date: invoice?.dueDate ?? null,
  services: form.preferred_services,
  health: healthOf(form),
  documents: documentsOf(form),
});

/** What a level asks for each fee; 0 where the school has set no price. */
export const pricedFees = (
  { feeTypes, levelFees }: Pick<Prices, 'feeTypes' | 'levelFees'>,
  levelId: string | null | undefined,
) =>
  feeTypes.filter(isOffered).map((fee) => ({
    ...fee,
    amount:
      levelFees.find((one) => one.fee_type_id === fee.id && one.level_id === levelId)?.amount_mad ??
      0,
  }));
export type PricedFee = ReturnType<typeof pricedFees>[number];

/** What the staff chose to bill. */
export const billedOf = (form: EnrolmentForm, levelId: string | null): Billed => ({
  services: form.preferred_services,
  levelId,
  duration: form.preferred_duration,
  reductions: form.selectedReductionIds,
});
