/*
 * Lists the school's supply item types and lets them be added, edited and deleted. One sheet
 * serves both adding and editing, and `editing` tells which: null stands for a new item. Saving
 * and deleting have separate runners, both given the catalogue's reload, so each has its own busy
 * state. A deletion first passes through `leaving`, which opens the confirmation.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { mapped } from '@/data/result';
import { fetchRow } from '@/data/saveTyped';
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
  useRowForm,
} from '@/ui';

import { NEW_SUPPLY_ITEM, type SupplyItemForm, SupplyItemSheet } from './parts/SupplyItemSheet';

/**
 * Keeps only the fields the sheet edits. It shapes the blank item and an existing one for the
 * form, and also the freshly fetched row in save, so that all of them have the same fields.
 */
const formOf = ({ label, icon, color }: SupplyItemForm) => ({ label, icon, color });

/** The school's catalogue of what families are usually asked to bring. */
export function ParametresAApporterScreen() {
  const { t } = useTranslation();
  // Inactive items are expected in this list: they are drawn dimmed and can be brought back by
  // editing them.
  const catalogue = useLoad(async () => fetchSupplyItemTypes(getSchoolId(), true), []);
  // Keeps its value after the sheet closes, so the title does not switch while it goes; edit
  // replaces it at the next opening.
  const [editing, setEditing] = useState<SupplyItemType | null>(null);
  const { form, change, fill, store } = useRowForm(NEW_SUPPLY_ITEM);
  const [open, setOpen] = useState(false);
  // The item whose deletion awaits an answer, or null when nothing is being asked.
  const [leaving, setLeaving] = useState<SupplyItemType | null>(null);
  const [problem, setProblem] = useState<string | null>(null);
  // Errors of saving go to `problem`, which the sheet shows beside the form. The runner for
  // deletions has no such place and is given no tell.
  const saving = useOneAction({ reload: catalogue.reload, tell: setProblem });
  const { running, run } = useOneAction({ reload: catalogue.reload });
  const items = catalogue.data;

  // Prepares everything before the sheet opens: the mode, the field values and an empty problem,
  // so that an error from an earlier attempt does not greet the next item.
  const edit = (item: SupplyItemType | null) => {
    setEditing(item);
    fill(formOf(item ?? NEW_SUPPLY_ITEM), item);
    setProblem(null);
    setOpen(true);
  };
  // When editing, store gets a way to fetch the row as it now stands and a way to write it; what
  // is written comes from `latest`, not from `form`. A new item goes to the end: with 4 items
  // loaded it gets sort_order 5. `items!` holds because the add button is disabled until the list
  // is there. Both paths trim the label.
  const save = () =>
    saving.run<unknown>(
      'save',
      (idOf) =>
        editing
          ? store(mapped(fetchRow('supply_item_types', editing.id), formOf), (latest) =>
              updateSupplyItemType(editing.id, {
                ...latest,
                label: latest.label.trim(),
                // One that was out of the catalogue comes back.
                ...(!editing.is_active && { is_active: true }),
              }),
            )
          : createSupplyItemType({
              ...form,
              label: form.label.trim(),
              id: idOf(),
              school_id: getSchoolId(),
              sort_order: items!.length + 1,
            }),
      {
        success: t(editing ? 'supply.itemMisAJour' : 'supply.itemAjoute'),
        // Closing is left to this callback rather than to the press, so the sheet and what was
        // typed stay in place while the call runs.
        done: () => setOpen(false),
      },
    );
  // The item's id serves as the name of the running action.
  const deactivate = ({ id }: SupplyItemType) =>
    run(
      id,
      async () => {
        const answer = await deleteSupplyItemType(id);
        // The confirmation stays open, showing its loading state, until the answer is in. It then
        // closes on success and failure alike, while the answer itself goes back to run.
        setLeaving(null);
        return answer;
      },
      { success: t('supply.itemSupprime') },
    );

  // The add button is absent when the catalogue failed to load and disabled while it is loading,
  // because the position of a new item is counted from the loaded rows.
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
        onChange={change}
        saving={saving.running !== null}
        problem={problem}
        onSave={save}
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

/**
 * first and last tell the card row where it stands in the list; a single item is both.
 */
type ItemProps = {
  item: SupplyItemType;
  first: boolean;
  last: boolean;
  onOpen: () => void;
  onDelete: () => void;
};

/**
 * Two separate press areas lie side by side: the wide one edits, the bin deletes. Both still work
 * on an inactive item, which is only dimmed and labelled. The bin's spoken label includes the
 * item's name, as the bins would otherwise all sound alike.
 */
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

/**
 * The row gives up its own gap and padding and stretches its children, so the two press areas fill
 * it to the edges and the bin is as tall as the text beside it.
 */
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
