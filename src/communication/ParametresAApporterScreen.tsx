import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import {
  createSupplyItemType,
  deleteSupplyItemType,
  fetchSupplyItemTypes,
  type SupplyItemType,
  updateSupplyItemType,
} from '@/data/supplies';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  AnimatedPress,
  Button,
  CardRow,
  ConfirmSheet,
  EmptyState,
  Icon,
  type IconName,
  IconTile,
  LoadList,
  ScreenHeader,
  SkeletonSec,
  useLoad,
  useOneAction,
} from '@/ui';

import { NEW_SUPPLY_ITEM, SupplyItemSheet } from './parts/SupplyItemSheet';

/** The school's catalogue of what families are usually asked to bring. */
export function ParametresAApporterScreen() {
  const { t } = useTranslation();
  const catalogue = useLoad(async () => fetchSupplyItemTypes(getSchoolId(), true), []);
  const [editing, setEditing] = useState<SupplyItemType | null>(null);
  const [form, setForm] = useState(NEW_SUPPLY_ITEM);
  const [open, setOpen] = useState(false);
  const [leaving, setLeaving] = useState<SupplyItemType | null>(null);
  const [problem, setProblem] = useState<string | null>(null);
  const saving = useOneAction({ reload: catalogue.reload, tell: setProblem });
  const { running, run } = useOneAction({ reload: catalogue.reload });
  const items = catalogue.data;

  const edit = (item: SupplyItemType | null) => {
    const { label, icon, color } = item ?? NEW_SUPPLY_ITEM;
    setEditing(item);
    setForm({ label, icon, color });
    setProblem(null);
    setOpen(true);
  };
  const store = () => {
    const values = { ...form, label: form.label.trim() };
    saving.run<unknown>(
      'save',
      (idOf) =>
        editing
          ? updateSupplyItemType(editing.id, { ...values, is_active: true })
          : createSupplyItemType({
              ...values,
              id: idOf(),
              school_id: getSchoolId(),
              sort_order: items!.length + 1,
            }),
      {
        success: t(editing ? 'supply.itemMisAJour' : 'supply.itemAjoute'),
        done: () => setOpen(false),
      },
    );
  };
  const deactivate = ({ id }: SupplyItemType) =>
    run(
      id,
      async () => {
        const answer = await deleteSupplyItemType(id);
        setLeaving(null);
        return answer;
      },
      { success: t('supply.itemSupprime') },
    );

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('supply.catalogueTitre')} />
      {catalogue.error === null && (
        <Button
          icon="add"
          label={t('supply.nouvelItem')}
          disabled={!items}
          onPress={() => edit(null)}
          style={styles.add}
        />
      )}
      <LoadList
        load={catalogue}
        data={items}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => (
          <Item
            item={item}
            first={index === 0}
            last={index === items!.length - 1}
            onOpen={() => edit(item)}
            onDelete={() => setLeaving(item)}
          />
        )}
        skeleton={<SkeletonSec cells={5} />}
        empty={
          <EmptyState
            icon="cube-outline"
            title={t('supply.aucunItem')}
            subtitle={t('supply.creezPremierItem')}
          />
        }
      />
      <SupplyItemSheet
        title={t(editing ? 'supply.modifierItem' : 'supply.nouvelItem')}
        visible={open}
        onClose={() => setOpen(false)}
        form={form}
        onChange={(values) => setForm((now) => ({ ...now, ...values }))}
        saving={saving.running !== null}
        problem={problem}
        onSave={store}
      />
      <ConfirmSheet
        visible={leaving !== null}
        onClose={() => setLeaving(null)}
        title={t('supply.confirmerSuppression')}
        message={t('supply.suppressionMsg', { label: leaving?.label ?? '' })}
        confirmLabel={t('common.delete')}
        loading={running !== null}
        onConfirm={() => leaving && deactivate(leaving)}
      />
    </View>
  );
}

type ItemProps = {
  item: SupplyItemType;
  first: boolean;
  last: boolean;
  onOpen: () => void;
  onDelete: () => void;
};

function Item({ item, first, last, onOpen, onDelete }: ItemProps) {
  const { t } = useTranslation();
  const { label, icon, color, is_active } = item;
  return (
    <CardRow first={first} last={last} style={styles.row}>
      <AnimatedPress
        accessibilityRole="button"
        onPress={onOpen}
        style={[styles.item, !is_active && styles.inactive]}
      >
        <IconTile icon={icon as IconName} color={color} size={38} />
        <View style={styles.texts}>
          <Text style={styles.label}>{label}</Text>
          {!is_active && <Text style={styles.note}>{t('supply.inactif')}</Text>}
        </View>
      </AnimatedPress>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t('common.delete')} ${label}`}
        onPress={onDelete}
        style={({ pressed }) => [
          styles.bin,
          !is_active && styles.inactive,
          pressed && styles.pressed,
        ]}
      >
        <Icon name="trash-outline" size={20} color={T.red} />
      </Pressable>
    </CardRow>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  add: { marginHorizontal: 16, marginTop: 16 },
  row: { gap: 0, alignItems: 'stretch', paddingHorizontal: 0, paddingVertical: 0 },
  item: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 62,
    paddingVertical: 10,
    paddingStart: 14,
  },
  inactive: { opacity: 0.4 },
  texts: { flex: 1, gap: 1 },
  label: { fontSize: 16, lineHeight: 22, color: T.label },
  note: { fontSize: 13, fontStyle: 'italic', color: T.secondary },
  bin: { width: 52, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
});
