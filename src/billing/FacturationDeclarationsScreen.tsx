/*
 * Loads the payment declarations still pending for the school, lets the user narrow them by fee
 * category and draws each as a card that can reload the list. Categories are filtered from the
 * rows already loaded, so picking one sends no request. A payment id in the route marks its card
 * as wanted and has the list scroll to it once. The scroll target is looked up among the filtered
 * rows, so a row hidden by the category is not scrolled to until it shows.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FlatList, StyleSheet, View } from 'react-native';

import { fetchPendingPayments, type PendingPaymentDeclaration } from '@/data/payments';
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
} from '@/ui';

import { DeclarationCard } from './parts/DeclarationCard';

/** Names of fees, as the school's catalogue has them. */
const CATEGORIES = ['Garde', 'Cantine', 'Scolarité'];

/** What parents have declared and the direction has not decided yet. */
export function FacturationDeclarationsScreen() {
  const { t } = useTranslation();
  const { paymentId } = useLocalSearchParams<{ paymentId?: string }>();
  const [category, setCategory] = useState('all');
  const load = useLoad(async () => fetchPendingPayments(getSchoolId()), []);

  // Before the first answer this is empty, which keeps the pills away. The title tests load.data
  // instead, so "(0)" appears only once an empty answer has really come.
  const declared = load.data ?? [];
  // A declaration counts under each category its fee_types includes: one with Garde and Cantine
  // adds 1 to both pills, but only 1 to "all".
  const of = (name: string) =>
    name === 'all' ? declared : declared.filter(({ fee_types }) => fee_types.includes(name));
  const shown = of(category);
  const { list, onScrollToIndexFailed } = useScrollTo(shown.find(({ id }) => id === paymentId));

  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={[t('facturation.declarations'), load.data && `(${declared.length})`]
          .filter(Boolean)
          .join(' ')}
      />
      {declared.length > 0 && (
        <View style={styles.categories}>
          <Pills
            scrollable
            filled
            items={['all', ...CATEGORIES]
              .filter((name) => name === 'all' || of(name).length > 0)
              .map((name) => ({
                id: name,
                label: `${name === 'all' ? t('common.all') : name} (${of(name).length})`,
              }))}
            selected={category}
            onChange={setCategory}
          />
        </View>
      )}
      <LoadList
        ref={list}
        onScrollToIndexFailed={onScrollToIndexFailed}
        load={load}
        data={load.data && shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <DeclarationCard declared={item} wanted={item.id === paymentId} reload={load.reload} />
        )}
        skeleton={
          <>
            <SkeletonFilterChips count={3} />
            {[0, 1, 2].map((index) => (
              <SkeletonInvoiceCard key={index} />
            ))}
          </>
        }
        empty={
          <EmptyState
            icon="checkmark-circle-outline"
            iconColor={T.green}
            title={t('facturation.aucuneDeclaration')}
            subtitle={t('facturation.aucuneDeclarationDesc')}
          />
        }
      />
    </View>
  );
}

/** Brings a row into sight, once it is there; from then on the list is the person's. */
function useScrollTo(row: PendingPaymentDeclaration | undefined) {
  const list = useRef<FlatList<PendingPaymentDeclaration>>(null);
  // Id of the row already scrolled to; a ref, because changing it needs no new render.
  const reached = useRef<string>(undefined);
  useEffect(() => {
    // A reload can bring the same payment as a new object and run this effect again; comparing ids
    // keeps the list from jumping back.
    if (!row || reached.current === row.id) return;
    // The list has to be laid out first.
    const timer = setTimeout(() => {
      // Marked when the timer fires, not when it is set: if the row changes within the 250 ms, the
      // cleanup drops the timer and the next run may still scroll.
      reached.current = row.id;
      list.current?.scrollToItem({ item: row, viewPosition: 0.1 });
    }, 250);
    return () => clearTimeout(timer);
  }, [row]);

  // The offset is an estimate from the average row: index 12 at 180 each gives 2160.
  const onScrollToIndexFailed = (far: { index: number; averageItemLength: number }) => {
    // Rows out of sight are not measured yet: go near, then there.
    list.current?.scrollToOffset({ offset: far.index * far.averageItemLength });
    setTimeout(() => row && list.current?.scrollToItem({ item: row, viewPosition: 0.1 }), 200);
  };
  return { list, onScrollToIndexFailed };
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  categories: { paddingTop: 16 },
});
