/*
 * Offers three round buttons for an album: rename, delete and add photos. Renaming opens a form
 * sheet and deleting a confirm sheet, both steered by the one `open` state, while adding is handed
 * to the parent through `onAdd`. A new title goes back through `onRenamed`, as the parent owns the
 * title shown; after a deletion the screen is left with `goBack`.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { deleteAlbum, fetchAlbumById, updateAlbum } from '@/data/albums';
import { T } from '@/theme/tokens';
import { Button, ConfirmSheet, FormSheet, TextField, useGoBack, useOneAction } from '@/ui';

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
  // One value for both sheets, so they can't be open at the same time.
  const [open, setOpen] = useState<'rename' | 'delete' | null>(null);
  const [typed, setTyped] = useState('');
  const [problem, setProblem] = useState<string | null>(null);
  // Problems of a rename land in `problem`, which the form sheet shows beside the text field.
  // `deleting` has no such place, as its sheet closes on failure too.
  const renaming = useOneAction({ tell: setProblem });
  const deleting = useOneAction();
  const close = () => setOpen(null);
  // The sheet closes first and doesn't wait for the request below. If a rename was left
  // unanswered, the title on screen may differ from the stored one, so the album is read again and
  // its title passed on. When that read brings no data, the title stays as it is.
  const leave = async () => {
    close();
    if (!renaming.unanswered) return;
    const { data } = await fetchAlbumById(id);
    if (data) onRenamed(data.title);
  };

  function rename() {
    // Compared and saved without outer spaces: "Trip " over the title "Trip" counts as unchanged
    // and passes `close`, while "Trips" passes false. Blank text doesn't get here from the save
    // button, which is disabled for it.
    const changed = typed.trim();
    renaming.run('rename', () => updateAlbum(id, { title: changed }), {
      unchanged: changed === title && close,
      success: t('journal.enregistre'),
      done() {
        onRenamed(changed);
        close();
      },
    });
  }

  return (
    <View style={styles.row}>
      <RoundButton
        icon="pencil"
        color={T.indigo}
        label={t('album.renommer')}
        onPress={() => {
          // Text and problem are reset before opening; otherwise the sheet would come back with
          // what was typed or went wrong the last time.
          setTyped(title);
          setProblem(null);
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
      <FormSheet
        visible={open === 'rename'}
        title={t('album.renommer')}
        onClose={leave}
        running={renaming.running !== null}
        problem={problem}
        action={{ label: t('common.save'), disabled: typed.trim() === '', onPress: rename }}
        footer={
          <Button
            label={t('common.cancel')}
            color="transparent"
            textColor={T.placeholder}
            disabled={renaming.running !== null}
            onPress={leave}
          />
        }
      >
        <TextField
          autoFocus
          title={t('album.titre')}
          value={typed}
          onChangeText={setTyped}
          placeholder={t('album.titreExemple')}
        />
      </FormSheet>
      <ConfirmSheet
        visible={open === 'delete'}
        onClose={() => deleting.running === null && close()}
        title={t('common.delete')}
        message={t('common.question', { question: `${t('common.delete')} "${title}"` })}
        confirmLabel={t('common.delete')}
        loading={deleting.running !== null}
        onConfirm={() =>
          deleting.run('delete', () => deleteAlbum(id).finally(close), { done: goBack })
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', gap: 6 } });
