/*
 * Runs two sheets one after the other: a menu for the post in record, then a confirmation for the
 * post chosen to be deleted. Either menu entry first closes the menu through the caller. Editing
 * goes on to the journal form, while deleting waits for the confirmation and then reports the post
 * to onDeleted.
 */
import type { Href } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { type DailyRecord, deleteJournalRecord } from '@/data/journal';
import { T } from '@/theme/tokens';
import { BottomSheet, Cell, ConfirmSheet, useOneAction } from '@/ui';

type Props = {
  /** The post whose menu is open. */
  record: DailyRecord | null;
  onClose: () => void;
  onOpen: (href: Href) => void;
  onDeleted: (record: DailyRecord) => void;
};

/** Changes or deletes a photo post. */
export function PostMenu({ record, onClose, onOpen, onDeleted }: Props) {
  const { t } = useTranslation();
  // Kept apart from record, because the caller may clear record as soon as the menu closes, while
  // the confirmation still needs the post.
  const [doomed, setDoomed] = useState<DailyRecord | null>(null);
  const { running, run } = useOneAction();

  const remove = (post: DailyRecord) =>
    run(
      'delete',
      async () => {
        const answer = await deleteJournalRecord(post.id);
        // Closes the confirmation once an answer has come, whatever it says. If the call throws,
        // this line is skipped and the confirmation stays open.
        setDoomed(null);
        return answer;
      },
      { success: `${t('common.delete')} ✓`, done: () => onDeleted(post) },
    );

  return (
    <>
      <BottomSheet visible={record !== null} onClose={onClose} title={t('journal.photo')}>
        <Cell
          icon="pencil-outline"
          iconColor={T.blue}
          title={t('journal.modifier')}
          onPress={() => {
            onClose();
            onOpen({
              pathname: '/(screens)/journal-form',
              params: { type: 'photo', recordId: record!.id, studentId: record!.student_id },
            });
          }}
        />
        <Cell
          red
          last
          icon="trash-outline"
          iconColor={T.red}
          title={t('common.delete')}
          chevron={false}
          onPress={() => {
            onClose();
            // record is the value from this render, so it still holds the post although onClose
            // has just run.
            setDoomed(record);
          }}
        />
      </BottomSheet>
      <ConfirmSheet
        visible={doomed !== null}
        onClose={() => setDoomed(null)}
        message={t('journal.supprimerEntreeMsg')}
        confirmLabel={t('common.delete')}
        cancelLabel={t('common.cancel')}
        loading={running !== null}
        onConfirm={() => doomed && remove(doomed)}
      />
    </>
  );
}
