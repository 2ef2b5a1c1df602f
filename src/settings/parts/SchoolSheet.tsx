/*
 * Edits the school's details and its logo, which are stored in two different ways. The text fields
 * change the held form and are written together by store. The logo is uploaded or removed at once
 * by SchoolLogo, and its new address then goes into the form through change, so the preview
 * follows. That is why store leaves the address out of its write.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { failed, mapped, ok } from '@/data/result';
import { removeSchoolLogo, updateSchoolInfo, uploadSchoolLogo } from '@/data/school';
import { getSchoolId } from '@/session/useAuth';
import { F, R, S, T } from '@/theme/tokens';
import { Button, Field, Icon, pickPhoto, Problem, showToast, TextField, useOneAction } from '@/ui';

import { columnsOf, type SCHOOL } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { SettingsSheet, type SheetProps } from './SettingsSheet';

/**
 * What stands beside column and title is passed to the TextField as it is, so an entry may carry
 * any of its props. The column must be a text of the form, because the field reads and writes it
 * by that name.
 */
const DETAILS = [
  { column: 'address', title: 'home.adresse' },
  { column: 'city', title: 'home.ville', autoCapitalize: 'words' },
  { column: 'phone', title: 'profil.telephone', keyboardType: 'phone-pad' },
  {
    column: 'email',
    title: 'profil.email',
    keyboardType: 'email-address',
    autoCapitalize: 'none',
  },
] as const;

/**
 * The numeric keyboard is a help for typing: the values remain text in the form, so zeros at the
 * start are kept.
 */
const FOR_THE_STATE = [
  {
    column: 'ice',
    title: 'profil.ice',
    keyboardType: 'numeric',
    placeholder: '000000000000000',
  },
  { column: 'if_fiscal', title: 'profil.ifFiscal', keyboardType: 'numeric' },
  { column: 'patente', title: 'profil.patente' },
  { column: 'rc', title: 'profil.rc' },
  { column: 'cnss', title: 'profil.cnss', keyboardType: 'numeric' },
] as const;

/** The school as invoices and contracts name it. */
export function SchoolSheet(sheet: SheetProps<Held<typeof SCHOOL>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  // The id picks the school to update, and logo_url is taken out because it has already been
  // stored by itself. The name is trimmed here and kept apart from columnsOf: ' Atlas ' is sent as
  // 'Atlas'.
  const store = ({ id, logo_url: _stored, name, ...details }: typeof form) =>
    mapped(updateSchoolInfo(id, { name: name.trim(), ...columnsOf(details) }), () => null);
  // Draws either list; the computed key in change means one handler serves every column.
  const fields = (list: typeof DETAILS | typeof FOR_THE_STATE) =>
    list.map(({ column, title, ...input }) => (
      <TextField
        {...input}
        key={column}
        title={t(title)}
        value={form[column]}
        onChangeText={(text) => change({ [column]: text })}
      />
    ));

  // A name of spaces alone trims to '' and disables the sheet, so the school cannot be stored
  // without a name.
  return (
    <SettingsSheet
      {...sheet}
      title={t('profil.infosStructure')}
      disabled={!form.name.trim()}
      store={store}
    >
      <SchoolLogo address={form.logo_url} onChange={(logo_url) => change({ logo_url })} />
      <TextField
        title={`${t('parametres.nomEcole')} *`}
        autoCapitalize="words"
        value={form.name}
        onChangeText={(name) => change({ name })}
      />
      {fields(DETAILS)}
      <Text accessibilityRole="header" style={styles.heading}>
        {t('profil.infoFiscal')}
      </Text>
      {fields(FOR_THE_STATE)}
    </SettingsSheet>
  );
}

/**
 * An empty address stands for no logo: it shows the icon instead of the picture and hides the
 * remove button.
 */
type LogoProps = { address: string; onChange: (address: string) => void };

/** Stored at once, whatever becomes of the fields below it. */
function SchoolLogo({ address, onChange }: LogoProps) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  // Problems with the logo appear under the logo, apart from those of the sheet. Both buttons
  // share this one action, so an upload and a removal cannot be started side by side.
  const { running, run } = useOneAction({ tell: setProblem });
  const busy = running !== null;

  // Ends in one of three ways: an error from the picker, ok(null) when no photo was chosen, or the
  // answer of the upload. The error is tested first, since a failed pick must not pass for a
  // choice that was called off.
  async function replace() {
    const picked = await pickPhoto('library', { maxDimension: 1024, quality: 0.85, png: true });
    if (picked.error !== null) return picked;
    if (!picked.data) return ok(null);
    const { base64 } = picked.data;
    // How every PNG begins.
    const extension = base64.startsWith('iVBOR') ? 'png' : 'jpg';
    // The extension follows the picked data and not the png option, so a picture that came as JPEG
    // is not uploaded under a PNG name.
    return uploadSchoolLogo(getSchoolId(), base64, extension);
  }
  // Success is turned into '', so that removal can share done with the upload: both hand over the
  // address that now holds. A failure is told in the app's general words for a failed save.
  const remove = async () => {
    const { error } = await removeSchoolLogo(getSchoolId());
    return error === null ? ok('') : failed(t('journal.erreurSauvegarde'));
  };
  // The test is for null and not for any empty value: null means nothing was chosen and nothing
  // changes, while '' means the logo was removed and must reach the form. With a plain falsy test
  // the old picture would stay on screen after a removal.
  const done = (stored: string | null) => {
    if (stored === null) return;
    onChange(stored);
    showToast(t('profil.profilMisAJour'));
  };

  return (
    <Field title={t('profil.logoSchool')}>
      <View style={styles.logo}>
        <View style={styles.preview}>
          {address ? (
            <Image
              accessibilityLabel=""
              source={address}
              contentFit="contain"
              style={styles.image}
            />
          ) : (
            <Icon name="image-outline" size={32} color={T.g3} />
          )}
        </View>
        <View style={styles.buttons}>
          <Button
            icon="cloud-upload-outline"
            label={t(address ? 'profil.replaceLogo' : 'profil.uploadLogo')}
            loading={running === 'replace'}
            disabled={busy}
            onPress={() => run('replace', replace, { done })}
          />
          {address !== '' && (
            <Button
              icon="trash-outline"
              label={t('profil.removeLogo')}
              color={`${T.red}12`}
              textColor={T.red}
              disabled={busy}
              onPress={() => run('remove', remove, { done })}
            />
          )}
        </View>
      </View>
      <Problem text={problem} />
    </Field>
  );
}

/**
 * The picture of 98 is centred in the box of 110, which leaves 6 on each side, so a logo does not
 * touch the rounded corners.
 */
const styles = StyleSheet.create({
  logo: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  preview: {
    width: 110,
    height: 110,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    backgroundColor: T.bg,
    overflow: 'hidden',
  },
  image: { width: 98, height: 98 },
  buttons: { flex: 1, gap: 10 },
  heading: {
    ...F.fieldLabel,
    marginTop: 24,
    paddingHorizontal: 0,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
});
