/*
 * Lets a parent create an authorisation for one child and lists those still active. The route
 * names the child; one load fetches today's presence and the active list, and the presence decides
 * whether the form can be used. Pressing the button uploads the photo, then saves the row, and
 * success replaces the whole screen by the new authorisation's detail. The list is brought up to
 * date when that detail closes, not at the moment of saving.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { isAlreadySent } from '@/data/errors';
import {
  createAuthorization,
  getActiveAuthorizations,
  getTodayPresence,
  hasAlreadyLeft,
  type PickupAuthorization,
  type Presence,
  uploadPickupPhoto,
} from '@/data/pickups';
import { caught, failed } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  Field,
  FormScroll,
  Icon,
  LoadStates,
  Problem,
  ScreenHeader,
  useBackStep,
  useLoad,
  useOneAction,
  usePhotos,
} from '@/ui';

import { columnsOf, emptyDraft, isComplete } from './authorizationDraft';
import { AuthorizationDetail } from './parts/AuthorizationDetail';
import { AuthorizationForm, METHODS } from './parts/AuthorizationForm';
import { AuthorizationRow } from './parts/AuthorizationRow';

/** A parent names who else may collect the child, as long as the child is at the school. */
export function PickupAuthorizeScreen() {
  const { t } = useTranslation();
  const { studentId = '', studentName = '' } =
    useLocalSearchParams<Record<'studentId' | 'studentName', string>>();
  // Both requests go through `caught`, which turns a rejection into a result with an error. The
  // child's id is the dependency, so another child in the route loads anew.
  const load = useLoad(
    () => ({
      presence: caught(getTodayPresence(getSchoolId(), studentId, localDay())),
      authorizations: caught(getActiveAuthorizations(studentId)),
    }),
    [studentId],
  );

  const [draft, setDraft] = useState(() => emptyDraft('qr'));
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ tell: setProblem, title: t('pickup.authTitle') });
  const busy = running !== null;
  // Chooses the button's icon and label, and decides in `create` whether a failed photo upload
  // stops the saving.
  const byCode = draft.method === 'qr';
  const photos = usePhotos(1, setProblem);
  // While this is set, the detail stands in place of the form. A tap on a row sets it, and so does
  // a successful creation.
  const [open, setOpen] = useState<PickupAuthorization>();
  // The reload is needed because the detail may have revoked the authorisation, or it was created
  // a moment ago and the loaded list lacks it.
  const close = () => {
    setOpen(undefined);
    load.reload();
  };
  // Undefined while nothing is open, so the step back is taken over only for the detail.
  useBackStep(open && close);

  const create = () =>
    run(
      'create',
      async (idOf) => {
        const schoolId = getSchoolId();
        // Worked out before the upload, because the photo is uploaded under the name found in
        // these columns.
        const columns = columnsOf(draft, t);
        // At most one photo is held, hence `data?.[0]` below. By code, a failed upload leaves
        // `photo_url` undefined and the saving goes on; with another method it ends here with the
        // photo's error.
        const photo = await photos.upload((base64) =>
          uploadPickupPhoto(base64, columns.authorized_name, studentName, schoolId),
        );
        // By code it is out of sight, and nobody needs it.
        if (photo.error !== null && !byCode) return failed(photo.error);
        // Caught here because the error is read before it is handed on. Say 'Karim Alamo' was
        // saved but the answer got lost: sending the corrected 'Karim Alami' is refused as already
        // sent, and the reload brings the saved row into view. A child who has left in the
        // meantime also causes a reload, which closes the form.
        const answer = await caught(
          createAuthorization({
            ...columns,
            id: idOf(),
            school_id: schoolId,
            student_id: studentId,
            photo_url: photo.data?.[0],
          }),
        );
        // Not by the action's own `reload`: after a success, that would shield the button that shares the code.
        if (hasAlreadyLeft(answer.error) || isAlreadySent(answer.error ?? '')) load.reload();
        return answer;
      },
      {
        done(authorization) {
          // Keeps the chosen method for the next person and clears the rest.
          setDraft(emptyDraft(draft.method));
          // The photo is held outside the draft; left here, it would go with the next person's
          // authorisation.
          photos.remove(0);
          setOpen(authorization);
        },
      },
    );

  // Stands below all the hooks, since React needs the same hooks to run whether or not the detail
  // is open.
  if (open) {
    return (
      <View style={styles.screen}>
        <ScreenHeader title={t('pickup.authTitle')} onBack={close} />
        <AuthorizationDetail authorization={open} childName={studentName} onRevoked={close} />
      </View>
    );
  }
  // False until the load has succeeded, and for `left` and `not_arrived`. The form is then dimmed
  // and closed to touch and screen readers, and the button is disabled, but the active
  // authorisations above it can still be opened.
  const present = load.data?.presence.status === 'present';
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('pickup.authTitle')} />
      <LoadStates
        load={load}
        skeleton={<ActivityIndicator size="large" color={T.indigo} style={styles.waiting} />}
      >
        {({ presence, authorizations }) => (
          <FormScroll
            inert={busy}
            footer={
              <>
                <Problem text={problem} />
                <Button
                  icon={byCode ? 'qr-code-outline' : 'shield-checkmark-outline'}
                  label={t(byCode ? 'pickup.generateQR' : 'pickup.declareAuth')}
                  color={METHODS[draft.method].color}
                  loading={busy}
                  disabled={!present || !isComplete(draft) || photos.reading}
                  onPress={create}
                  style={styles.create}
                />
              </>
            }
          >
            <ChildCard name={studentName} presence={presence} />
            {authorizations.length > 0 && (
              <Field title={`${t('pickup.activeAuthorizations')} (${authorizations.length})`}>
                {authorizations.map((authorization, index) => (
                  <AuthorizationRow
                    key={authorization.id}
                    authorization={authorization}
                    first={index === 0}
                    last={index === authorizations.length - 1}
                    onOpen={setOpen}
                  />
                ))}
              </Field>
            )}
            <View
              aria-hidden={!present}
              pointerEvents={present ? 'auto' : 'none'}
              style={!present && styles.closed}
            >
              <AuthorizationForm
                draft={draft}
                photos={photos}
                onChange={(values) => setDraft((now) => ({ ...now, ...values }))}
              />
            </View>
          </FormScroll>
        )}
      </LoadStates>
    </View>
  );
}

/**
 * Has one text for each presence status; a new status needs its entry here, or the badge has no
 * key to translate.
 */
const BADGES = {
  present: 'pickup.checkedIn',
  left: 'pickup.alreadyLeftTitle',
  not_arrived: 'pickup.notCheckedInTitle',
} as const;

/**
 * Shows the child with a status badge and, unless the child is present, a notice above it that
 * explains why the form is closed.
 */
function ChildCard({ name, presence }: { name: string; presence: Presence }) {
  const { t } = useTranslation();
  // `checkoutTime` may be null even in the type of a child who left; the notice then shows no
  // time. Otherwise the first five characters are kept, so '16:45:00' reads '16:45'.
  const { status, checkoutTime } = presence;
  const color = status === 'present' ? T.green : T.orange;
  return (
    <>
      {status !== 'present' && (
        <View style={styles.notice}>
          <Icon name="information-circle" size={22} color={T.orange} />
          <Text style={styles.noticeText}>
            {status === 'left'
              ? t('pickup.alreadyLeftMsg', { name, time: (checkoutTime ?? '').slice(0, 5) })
              : t('pickup.notCheckedInMsg', { name })}
          </Text>
        </View>
      )}
      <View style={styles.child}>
        <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
          <Icon name="person" size={24} color={color} />
        </View>
        <View style={styles.texts}>
          <Text style={styles.name}>{name}</Text>
          <Text style={[styles.badge, { color: ink(color) }]}>{t(BADGES[status])}</Text>
        </View>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  waiting: { marginTop: 80 },
  create: { minHeight: 56 },
  closed: { opacity: 0.45 },
  child: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  tile: {
    width: 48,
    height: 48,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 18, fontWeight: '700', color: T.label },
  badge: { fontSize: 14, fontWeight: '600' },
  notice: {
    flexDirection: 'row',
    gap: 10,
    marginTop: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: `${T.orange}18`,
  },
  noticeText: { flex: 1, fontSize: 15, lineHeight: 21, color: T.label },
});
