/*
 * Lists the files that families have sent to a school and opens one of them in a sheet. A single
 * load brings the files, the classes and the prices; the filter and its counts are worked out from
 * it at each render. The sheet can ask for a reload, and once a file is accepted the screen moves
 * on to the invoice. A file named in the route opens by itself as soon as the list holds it.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchPEClasses } from '@/data/classes';
import { fetchAllDossiers } from '@/data/enrolment';
import { mapped } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  LoadList,
  Pills,
  ScreenHeader,
  SkeletonFilterChips,
  SkeletonInvoiceCard,
  useLoad,
  useOpen,
} from '@/ui';

import type { Dossier } from './dossier';
import { fetchPrices } from './firstInvoice';
import { DossierCard } from './parts/DossierCard';
import { DossierSheet } from './parts/DossierSheet';

/**
 * Each entry is a status, a text key and a colour. "as const" keeps the statuses literal, so
 * Filter follows this list by itself. A file with a status not named here shows under "all" alone.
 */
const FILTERS = [
  ['all', 'common.all', T.blue],
  ['soumis', 'home.enAttente', T.orange],
  ['correction_demandee', 'inscription.correctionDemandee', T.red],
  ['valide', 'inscription.dossierValide', T.green],
] as const;
type Filter = (typeof FILTERS)[number][0];

/**
 * Dropped before anything is counted, so a "brouillon" is missing from the "all" pill as well as
 * from the list.
 */
const fetchSent = (schoolId: string) =>
  mapped(fetchAllDossiers(schoolId), (dossiers) =>
    dossiers.filter(({ status }) => status !== 'brouillon'),
  );

/** What families have applied for, for the direction to decide. */
export function DossiersModerationScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const { dossierId } = useLocalSearchParams<{ dossierId?: string }>();
  // The file still to be opened from the route; undefined without one, and again once it has been
  // opened.
  const [wanted, setWanted] = useState(dossierId);
  const [filter, setFilter] = useState<Filter>('all');
  // Only the id is kept. The file is looked up in the loaded list at each render, so the sheet
  // shows fresh data after a reload and gets null when the file is gone.
  const [openId, setOpenId] = useState<string | null>(null);
  // The prices are spread beside the other two results, which is why the whole of load.data can be
  // handed to the sheet as its prices.
  const load = useLoad(
    () => ({
      dossiers: fetchSent(getSchoolId()),
      classes: fetchPEClasses(getSchoolId()),
      ...fetchPrices(getSchoolId()),
    }),
    [],
  );

  // Empty until the load is done, so a wanted file simply waits for a later render.
  const dossiers = load.data?.dossiers ?? [];
  // Serves both the list and the pill counts, so the two cannot disagree.
  const withStatus = (status: Filter) =>
    status === 'all' ? dossiers : dossiers.filter((one) => one.status === status);
  // A notification leads to one file, once.
  if (wanted && dossiers.some(({ id }) => id === wanted)) {
    // State set while rendering makes React render again at once. Clearing the wish ends that
    // loop, and keeps a later reload from reopening a sheet that was closed.
    setWanted(undefined);
    setOpenId(wanted);
  }

  // A pill with no files shows its label alone: a length of 0 turns into null and is filtered out
  // before the join, while 3 gives the label followed by 3.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('inscription.dossiersPendants')} />
      <LoadList<Dossier>
        load={load}
        data={load.data && withStatus(filter)}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <DossierCard dossier={item} onOpen={setOpenId} />}
        ListHeaderComponent={
          load.data && (
            <View style={styles.filters}>
              <Pills
                scrollable
                filled
                items={FILTERS.map(([id, label, color]) => ({
                  id,
                  color,
                  label: [t(label), withStatus(id).length || null].filter(Boolean).join(' '),
                }))}
                selected={filter}
                onChange={setFilter}
              />
            </View>
          )
        }
        skeleton={
          <>
            <SkeletonFilterChips />
            {[0, 1, 2, 3].map((index) => (
              <SkeletonInvoiceCard key={index} />
            ))}
          </>
        }
        empty={<EmptyState icon="document-text-outline" title={t('inscription.aucunDossier')} />}
      />
      {load.data && (
        <DossierSheet
          dossier={dossiers.find(({ id }) => id === openId) ?? null}
          classes={load.data.classes}
          prices={load.data}
          reload={load.reload}
          onClose={() => setOpenId(null)}
          onAccepted={(invoiceId) =>
            // Once the sheet has gone and the news was read.
            setTimeout(
              () => openScreen({ pathname: '/facturation-detail', params: { invoiceId } }),
              600,
            )
          }
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  filters: { marginBottom: 14 },
});
