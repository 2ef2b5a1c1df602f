/*
 * Lists the school's fees, each with its price per level, and opens one sheet to change a price or
 * add one. Fee types, level prices and levels are loaded together, and `feeGrid` joins them into
 * one section per fee type. A press in a section fills `price` and opens `PriceSheet`, which gets
 * `load.reload` to bring the list up to date.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { fetchPELevels } from '@/data/classes';
import { fetchFeeTypes, fetchLevelFees, type LevelFee } from '@/data/fees';
import { getSchoolId } from '@/session/useAuth';
import { ink, S, T } from '@/theme/tokens';
import { Icon, LoadScroll, ScreenHeader, Sec, SkeletonSec, useLoad } from '@/ui';

import { mad } from './amounts';
import { type FeeSection, feeGrid } from './feeGrid';
import { feeLook, frequencyLabel } from './feeLook';
import { Badge } from './parts/Badge';
import { type Price, PriceSheet } from './parts/PriceSheet';

/** What each fee costs on each level. */
export function FacturationConfigScreen() {
  const { t } = useTranslation();
  // Kept apart from `editing`, so that closing the sheet does not empty it: the last price stays
  // until the next press replaces it.
  const [price, setPrice] = useState<Price>();
  const [editing, setEditing] = useState(false);
  // Used for both cases: a price with `fee` is an existing one, a price without it is a new one
  // for that fee type.
  const edit = (next: Price) => {
    setPrice(next);
    setEditing(true);
  };
  const load = useLoad(
    () => ({
      feeTypes: fetchFeeTypes(getSchoolId()),
      levelFees: fetchLevelFees(getSchoolId()),
      levels: fetchPELevels(getSchoolId()),
    }),
    [],
  );
  // Worked out anew at each drawing from the loaded data, so a reload reaches the sections and the
  // sheet without a copy to keep in step.
  const sections = load.data && feeGrid(load.data.feeTypes, load.data.levelFees, load.data.levels);
  // The sheet's `missing` is looked up by fee type in the current sections and not stored with the
  // price, so it is right again after a reload. It is an empty list before the first press, or if
  // the fee type is gone.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.grilleTarifaire')} />
      <LoadScroll
        load={load}
        skeleton={
          <>
            <SkeletonSec cells={4} />
            <SkeletonSec cells={3} />
          </>
        }
      >
        {() =>
          sections?.map((section) => (
            <Prices
              key={section.feeType.id}
              section={section}
              onEdit={(fee) => edit({ feeType: section.feeType, fee })}
              onAdd={() => edit({ feeType: section.feeType })}
            />
          ))
        }
      </LoadScroll>
      <PriceSheet
        visible={editing}
        price={price}
        missing={sections?.find(({ feeType }) => feeType.id === price?.feeType.id)?.missing ?? []}
        onClose={() => setEditing(false)}
        reload={load.reload}
      />
    </View>
  );
}

type PricesProps = { section: FeeSection; onEdit: (fee: LevelFee) => void; onAdd: () => void };

/**
 * One fee type: a row for each level that has a price, then a single row naming those that have
 * none. With three levels of which one is priced, that makes one price row and one row with the
 * other two names. Without any price a dash stands in, and the row for adding can still follow it.
 */
function Prices({ section: { feeType, fees, missing }, onEdit, onAdd }: PricesProps) {
  const { t } = useTranslation();
  // The look hangs on the fee's name, so a renamed fee may get another icon and colour.
  const { icon, color } = feeLook(feeType.name);
  return (
    <Sec title={feeType.name}>
      <View style={styles.row}>
        <Icon name={icon} size={22} color={color} />
        <View>
          <Badge label={t(frequencyLabel(feeType.frequency))} color={color} />
        </View>
      </View>
      {fees.map((fee) => (
        <Pressable
          key={fee.id}
          accessibilityRole="button"
          onPress={() => onEdit(fee)}
          style={({ pressed }) => [styles.row, styles.parted, pressed && styles.pressed]}
        >
          <Text style={styles.level}>{fee.levels.name}</Text>
          <Text style={styles.amount}>{mad(fee.amount_mad)}</Text>
          <Icon name="pencil" size={15} color={T.g3} />
        </Pressable>
      ))}
      {fees.length === 0 && <Text style={[styles.none, styles.parted]}>—</Text>}
      {missing.length > 0 && (
        <Pressable
          accessibilityRole="button"
          onPress={onAdd}
          style={({ pressed }) => [styles.row, styles.parted, pressed && styles.pressed]}
        >
          <Icon name="add-circle-outline" size={22} color={T.blue} />
          <Text style={[styles.level, styles.add]}>
            {missing.map(({ name }) => name).join(t('journal.listSeparator'))}
          </Text>
          <Icon name="chevron-forward" size={16} color={T.blue} />
        </Pressable>
      )}
    </Sec>
  );
}

/**
 * `parted` draws its line on top, and the first row of a section goes without it, so lines fall
 * only between rows.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 50,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  pressed: { opacity: 0.6 },
  level: { flex: 1, fontSize: 16, color: T.label },
  amount: { fontSize: 16, fontWeight: '600', color: T.label },
  none: { padding: 14, fontSize: 16, textAlign: 'center', color: ink(T.placeholder) },
  add: { color: ink(T.blue) },
});
