import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { deleteAlbum, updateAlbum } from '@/data/albums';
import { errorText } from '@/data/errors';
import { T } from '@/theme/tokens';
import {
  BottomSheet,
  Button,
  ConfirmSheet,
  showToast,
  TextField,
  useGoBack,
  useOneAction,
} from '@/ui';

import { RoundButton } from './RoundButton';

type Props = {
  id: string;
  title: string;
  onRenamed: (title: string) => void;
  adding: boolean;
  onAdd: () => void;
};

/** What the staff do with an album. */
export function AlbumActions({ id, title, onRenamed, adding, onAdd }: Props) {
  const { t } = useTranslation();
  const goBack = useGoBack();
  const [open, setOpen] = useState<'rename' | 'delete' | null>(null);
  const [typed, setTyped] = useState('');
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction(undefined, setProblem);
  const close = () => setOpen(null);

  function rename() {
    const next = typed.trim();
    if (next === title) return close();
    run('rename', async () => {
      const answer = await updateAlbum(id, { title: next });
      if (answer.error !== null) return answer;
      onRenamed(next);
      close();
      showToast(t('journal.enregistre'));
      return answer;
    });
  }
  const remove = () =>
    run('delete', async () => {
      const answer = await deleteAlbum(id);
      close();
      if (answer.error === null) goBack();
      else showToast(errorText(answer.error), 'error');
      return answer;
    });

  return (
    <View style={styles.row}>
      <RoundButton
        icon="pencil"
        color={T.indigo}
        label={t('album.renommer')}
        onPress={() => {
          setTyped(title);
          setOpen('rename');
        }}
      />
      <RoundButton
        icon="trash-outline"
        color={T.red}
        label={t('common.delete')}
        onPress={() => setOpen('delete')}
      />
      <RoundButton
        icon="add"
        color={T.blue}
        label={t('journal.choisirGalerie')}
        busy={adding}
        onPress={onAdd}
      />
      <BottomSheet
        visible={open === 'rename'}
        onClose={() => !running && close()}
        title={t('album.renommer')}
      >
        <TextField
          autoFocus
          title={t('album.titre')}
          value={typed}
          onChangeText={setTyped}
          placeholder={t('album.titreExemple')}
        />
        {problem && (
          <Text accessibilityLiveRegion="polite" style={styles.problem}>
            {problem}
          </Text>
        )}
        <View style={styles.buttons}>
          <Button
            label={t('common.cancel')}
            color={T.bg}
            textColor={T.placeholder}
            disabled={running !== null}
            onPress={close}
            style={styles.button}
          />
          <Button
            label={t('common.save')}
            loading={running !== null}
            disabled={typed.trim() === ''}
            onPress={rename}
            style={styles.button}
          />
        </View>
      </BottomSheet>
      <ConfirmSheet
        visible={open === 'delete'}
        onClose={close}
        title={t('common.delete')}
        message={`${t('common.delete')} "${title}" ?`}
        confirmLabel={t('common.delete')}
        loading={running !== null}
        onConfirm={remove}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 6 },
  problem: { marginTop: 12, fontSize: 15, textAlign: 'center', color: T.red },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 20 },
  button: { flex: 1 },
});
