/*
 * Shows one profile field as a cell and edits it in a bottom sheet. A tap copies the value into
 * local state, so typing leaves the profile alone until save hands the text to updateOwnProfile.
 * That function also updates the session, and the cell changes once the parent passes the new
 * value down.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { leftToRight } from '@/i18n/leftToRight';
import { refreshProfile } from '@/session/useAuth';
import { F, T } from '@/theme/tokens';
import { BottomSheet, Button, Cell, Input, useOneAction } from '@/ui';

import { type OwnField, updateOwnProfile } from '../ownProfile';

type Props = { field: OwnField; title: string; value: string | null; last?: boolean };

/** One text of the signed-in person's card, and the sheet that changes it. */
export function FieldRow({ field, title, value, last }: Props) {
  const { t } = useTranslation();
  /** What the sheet was opened with; null while it is closed. */
  const [opened, setOpened] = useState<string | null>(null);
  // The draft; edit fills it afresh at each opening, so text left from a cancelled change does not
  // come back.
  const [text, setText] = useState('');
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run, unanswered } = useOneAction({ tell: setProblem });

  // A null value opens as '', which still differs from null, so an empty field can be opened as
  // well.
  const edit = () => {
    setText(value ?? '');
    setProblem(null);
    setOpened(value ?? '');
  };
  // The sheet calls this while no action is running, so a save under way keeps it open. If
  // unanswered is set, the profile is refreshed, since the cell may no longer match what is
  // stored.
  const close = () => {
    setOpened(null);
    if (unanswered) void refreshProfile();
  };
  // Spaces at the ends are dropped and an empty result is stored as null: ' 06 ' becomes '06', and
  // '  ' becomes null.
  const save = () =>
    run('save', () => updateOwnProfile(field, text.trim() || null), {
      unchanged: text === opened && close,
      success: t('profil.profilMisAJour'),
      // No refresh is needed here, because updateOwnProfile has already put the value into the
      // session.
      done: () => setOpened(null),
    });

  const shown = value && field === 'phone' ? leftToRight(value) : value;
  return (
    <>
      <Cell title={title} subtitle={shown || t('profil.nonRenseigne')} last={last} onPress={edit} />
      <BottomSheet
        visible={opened !== null}
        onClose={() => running === null && close()}
        title={title}
      >
        <Input
          autoFocus
          accessibilityLabel={title}
          autoCapitalize={field === 'cin' ? 'characters' : 'words'}
          keyboardType={field === 'phone' ? 'phone-pad' : 'default'}
          placeholder={title}
          placeholderTextColor={T.placeholder}
          returnKeyType="done"
          style={[F.textInput, styles.input]}
          value={text}
          onChangeText={setText}
          onSubmitEditing={save}
        />
        {problem && (
          <Text accessibilityLiveRegion="polite" style={[F.errorHint, styles.problem]}>
            {problem}
          </Text>
        )}
        <Button
          label={t('common.save')}
          loading={running !== null}
          onPress={save}
          style={styles.save}
        />
      </BottomSheet>
    </>
  );
}

const styles = StyleSheet.create({
  input: { minHeight: 50, marginHorizontal: 0, backgroundColor: T.bg },
  problem: { paddingHorizontal: 0, paddingTop: 8 },
  save: { marginTop: 14 },
});
