/*
 * Picks the form for the route: a notice for an unknown type, the editor for a stored photo entry,
 * and a new entry otherwise.
 */
import { useLocalSearchParams } from 'expo-router';
import { useTranslation } from 'react-i18next';

import { EmptyState, ScreenHeader } from '@/ui';

import { isEntryType } from './entry';
import { NewEntry } from './parts/NewEntry';
import { PhotoEntryEdit } from './parts/PhotoEntryEdit';

type Params = { type?: string; studentId?: string; recordId?: string };

export function JournalFormScreen() {
  const { t } = useTranslation();
  const { type = 'bottle', studentId, recordId } = useLocalSearchParams<Params>();

  if (!isEntryType(type)) {
    return (
      <>
        <ScreenHeader title={t('journal.title')} />
        <EmptyState icon="book-outline" title={t('common.noData')} />
      </>
    );
  }
  // The key remounts the editor for another record, so nothing typed for one carries over.
  if (type === 'photo' && recordId) return <PhotoEntryEdit key={recordId} recordId={recordId} />;
  // A recordId with another type is ignored.
  return <NewEntry type={type} studentId={studentId} />;
}
