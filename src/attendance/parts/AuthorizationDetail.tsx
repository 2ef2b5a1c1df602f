/*
 * Shows one pickup authorisation and lets the parent share it, save its code as an image or revoke
 * it. Sharing and saving both start from the QR code drawn on screen, reached through a ref and
 * written to a PNG file. Revoking goes through a confirmation sheet that shows its own failures.
 * The two action runners are joined into one busy flag, so the buttons are disabled together while
 * either works.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { errorText } from '@/data/errors';
import { isNoLongerActive, type PickupAuthorization, revokeAuthorization } from '@/data/pickups';
import { caught, failed, ok } from '@/data/result';
import { writeBase64 } from '@/device/fileTransfer';
import { addToGallery, mayAddToGallery } from '@/device/mediaLibrary';
import { shareFile, shareText } from '@/device/share';
import { withSystemUi } from '@/session/appLock';
import { ink, R, T } from '@/theme/tokens';
import { Button, ConfirmSheet, Icon, QrCode, type QrPicture, showToast, useOneAction } from '@/ui';

import { PersonPicture } from './PersonPicture';
import { timeAndDay } from './timeAndDay';

/**
 * Size of the exported image, independent of the 272 points the code takes on screen.
 */
const PICTURE = { width: 800, height: 800 };

type Props = { authorization: PickupAuthorization; childName: string; onRevoked: () => void };

/** What a parent passes on to the person who is to collect the child. */
export function AuthorizationDetail({ authorization, childName, onRevoked }: Props) {
  const { t } = useTranslation();
  const { authorized_name, authorized_relation, method, cin, token, photo_url } = authorization;
  // Whatever is not 'cin' counts as a code, so the QR code, the token and the share and save
  // buttons appear together.
  const byCode = method !== 'cin';
  // Filled by the QrCode's ref callback and null while no code is drawn, as with a 'cin'
  // authorisation.
  const drawn = useRef<QrPicture>(null);
  const [asking, setAsking] = useState(false);
  const { running, run } = useOneAction();
  const [problem, setProblem] = useState<string | null>(null);
  // Has its own runner so that a failed revocation is told through setProblem and appears inside
  // the sheet, which lies over the rest of the screen.
  const revoking = useOneAction({ tell: setProblem });
  // Sharing, saving and revoking exclude one another: one in progress disables all four buttons'
  // work and keeps the sheet from closing.
  const busy = running !== null || revoking.running !== null;

  async function pictureFile() {
    // toDataURL answers through a callback, wrapped here in a promise. The ref must be set, which
    // holds because share and saveImage are offered only when byCode has drawn the code.
    const base64 = await new Promise<string>((done) => drawn.current!.toDataURL(done, PICTURE));
    // The time in milliseconds gives each export its own file name.
    return writeBase64(base64, `qr_retrait_${Date.now()}.png`);
  }

  async function share() {
    const picture = await pictureFile();
    const file = () => shareFile(picture, t('pickup.share'), 'image/png');
    // A truthy result means the picture was shared and ends the action; otherwise the token goes
    // out as plain text below.
    if (await withSystemUi(file)) return ok(null);
    // The text must carry the token itself, since no picture goes with it. A missing relation
    // becomes an empty string.
    const message = t('pickup.shareMessage', {
      student: childName,
      name: authorized_name,
      relation: authorized_relation ?? '',
      token,
    });
    // Not awaited: the action reports success as soon as the text has been passed on.
    shareText(t('pickup.share'), message);
    return ok(null);
  }

  async function saveImage() {
    // Permission comes first, so a refusal ends the action before any image file is written.
    if (!(await withSystemUi(mayAddToGallery))) {
      return failed(t('pickup.permissionDenied'));
    }
    await addToGallery(await pictureFile());
    return ok(null);
  }

  async function revoke() {
    const answer = await caught(revokeAuthorization(authorization.id));
    // Success and ordinary failures go straight back to the runner. Only an authorisation that is
    // no longer active goes on to the lines below.
    if (answer.error === null || !isNoLongerActive(answer.error)) return answer;
    // Used or expired meanwhile: there is nothing left to show here.
    showToast(errorText(answer.error), 'error');
    // Called here because this answer still carries an error, while the done callback given to the
    // runner belongs to a successful revocation.
    onRevoked();
    return answer;
  }

  return (
    <ScrollView contentContainerStyle={styles.content}>
      <View style={styles.card}>
        {byCode ? (
          <>
            <QrCode
              ref={(code) => {
                drawn.current = code;
              }}
              value={token}
              size={272}
            />
            <Text selectable maxFontSizeMultiplier={1.3} style={styles.token}>
              {token}
            </Text>
          </>
        ) : photo_url ? (
          <PersonPicture whole person={authorization} size={200} />
        ) : (
          <Icon name="card-outline" size={96} color={T.orange} />
        )}
      </View>
      <View style={styles.texts}>
        <Text style={styles.name}>{authorized_name}</Text>
        {authorized_relation && <Text style={styles.line}>{authorized_relation}</Text>}
        <Text style={styles.line}>{t('pickup.forChild', { name: childName })}</Text>
        {cin && <Text style={styles.cin}>{`${t('pickup.cinLabel')}: ${cin}`}</Text>}
        <View style={styles.valid}>
          <Icon name="checkmark-circle" size={16} color={T.green} />
          <Text style={styles.validText}>{t('pickup.validUntilDeparture')}</Text>
        </View>
        <Text style={styles.created}>
          {t('pickup.createdAt', { time: timeAndDay(authorization.created_at) })}
        </Text>
      </View>
      {byCode && (
        <>
          <Button
            icon="share-social-outline"
            color={T.indigo}
            label={t('pickup.share')}
            disabled={busy}
            onPress={() => run('share', share, { stores: false })}
            style={styles.share}
          />
          <Button
            color="transparent"
            textColor={T.indigo}
            label={t('pickup.saveImage')}
            disabled={busy}
            onPress={() => run('save', saveImage, { success: t('pickup.savedToGallery') })}
          />
        </>
      )}
      <Button
        color="transparent"
        textColor={T.red}
        label={t('pickup.revoke')}
        disabled={busy}
        onPress={() => {
          // Clears the message of an earlier attempt, which would otherwise greet the parent when
          // the sheet opens again.
          setProblem(null);
          setAsking(true);
        }}
      />
      <ConfirmSheet
        visible={asking}
        onClose={() => !busy && setAsking(false)}
        title={t('pickup.revokeTitle')}
        message={t('pickup.revokeMessage', { name: authorized_name })}
        confirmLabel={t('pickup.revoke')}
        loading={busy}
        problem={problem}
        onConfirm={() =>
          revoking.run('revoke', revoke, { success: t('pickup.revoked'), done: onRevoked })
        }
      />
    </ScrollView>
  );
}

/**
 * The tint behind the validity line appends two hex digits of opacity to T.green, which works only
 * while that token is a six-digit hex colour.
 */
const styles = StyleSheet.create({
  content: { gap: 8, padding: 16 },
  card: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    minHeight: 180,
    padding: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  token: { fontSize: 20, fontWeight: '700', letterSpacing: 3, color: T.label },
  texts: { alignItems: 'center', gap: 6, paddingVertical: 12 },
  name: { fontSize: 24, fontWeight: '700', textAlign: 'center', color: T.label },
  line: { fontSize: 16, textAlign: 'center', color: T.secondary },
  cin: { fontSize: 16, fontWeight: '700', color: ink(T.orange) },
  valid: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    marginTop: 4,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 16,
    backgroundColor: `${T.green}18`,
  },
  validText: { flexShrink: 1, fontSize: 14, fontWeight: '600', color: T.label },
  created: { fontSize: 14, color: ink(T.placeholder) },
  share: { minHeight: 56 },
});
