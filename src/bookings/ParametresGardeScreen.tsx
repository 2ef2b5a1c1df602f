/*
 * Lets a school manage the childcare slots it offers and choose whether bookings are confirmed
 * automatically. One load brings slots and configuration together, and the writes either reload it
 * or also patch it locally once they succeed. A single form sheet serves new and existing slots;
 * deleting starts in that sheet and passes through a confirmation sheet. The rows keep no state of
 * their own and hand each press back to the screen.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { mad } from '@/billing/amounts';
import {
  createGardeSlot,
  deleteGardeSlot,
  fetchGardeConfig,
  fetchGardeSlots,
  type GardeSlot,
  toggleGardeSlot,
  updateGardeConfig,
  updateGardeSlot,
} from '@/data/childcare';
import { mapped } from '@/data/result';
import { fetchRow } from '@/data/saveTyped';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { S, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Button,
  ConfirmSheet,
  EmptyState,
  IconTile,
  LoadScroll,
  RowTexts,
  ScreenHeader,
  Sec,
  shieldFinger,
  SkeletonSec,
  Switch,
  switchedOn,
  SwitchRow,
  useLoad,
  useOneAction,
  useRowActions,
  useRowForm,
} from '@/ui';

import { slotDay, timesOf } from './gardeSlot';
import { NEW_SLOT, rowOf, SlotForm, valuesOf } from './parts/SlotForm';

/** The childcare that the school offers, and who answers the families. */
export function ParametresGardeScreen() {
  const { t } = useTranslation();
  // Both parts share one data object, so a local patch must spread the current one and replace
  // only its own half, as the two update calls below do.
  const load = useLoad(
    () => ({ slots: fetchGardeSlots(getSchoolId()), config: fetchGardeConfig(getSchoolId()) }),
    [],
  );
  const { update, reload } = load;
  // Row actions are keyed by slot id, which lets a row look up its own running action with
  // doing.get(slot.id) and disable only its own switch.
  const { doing, run } = useRowActions({ reload, reloadAlways: true });
  const confirming = useOneAction({ reload, reloadAlways: true });
  const [problem, setProblem] = useState<string | null>(null);
  // A save has its own runner, apart from rows and the confirmation switch. What it has to tell
  // goes into problem, which the form sheet shows next to the fields.
  const saving = useOneAction({ reload, tell: setProblem });
  const { form, change, fill, store } = useRowForm(NEW_SLOT, [['start', 'end']]);
  // Null means that the form is for a new slot. It keeps its value when the sheet closes, and the
  // next call of edit replaces it.
  const [editing, setEditing] = useState<GardeSlot | null>(null);
  const [open, setOpen] = useState(false);
  // The slot waiting for the delete confirmation; a value here is what makes that sheet visible.
  const [leaving, setLeaving] = useState<GardeSlot | null>(null);

  // Editing target, field values and old problem are all replaced before the sheet opens, so
  // nothing left from an earlier slot or failed save shows up in it.
  const edit = (slot: GardeSlot | null) => {
    setEditing(slot);
    fill(slot ? valuesOf(slot) : NEW_SLOT, slot);
    setProblem(null);
    setOpen(true);
  };
  const save = () => {
    const school = getSchoolId();
    // An existing slot is fetched again first, and the update is built from the values that store
    // hands back, not directly from the form. A new slot is built from the form itself and gets
    // the fixed type 'quotidien'. The sheet closes in done, so a failed save leaves it open with
    // its values.
    saving.run<unknown>(
      'save',
      (idOf) =>
        editing
          ? store(mapped(fetchRow('garde_slots', editing.id), valuesOf), (latest) =>
              updateGardeSlot(editing.id, school, rowOf(latest)),
            )
          : createGardeSlot({
              ...rowOf(form),
              id: idOf(),
              school_id: school,
              slot_type: 'quotidien',
            }),
      { success: t('profil.profilMisAJour'), done: () => setOpen(false) },
    );
  };

  const remove = ({ id }: GardeSlot) => {
    // Below lie the switches of other slots.
    shieldFinger();
    // The confirmation closes before the deletion runs; from then on the running action is known
    // only by the slot's id.
    setLeaving(null);
    run(id, 'delete', async () => deleteGardeSlot(id, getSchoolId()), {
      success: t('common.delete'),
    });
  };
  // The new state is worked out from the slot as it was drawn when pressed: an active one runs
  // 'off' and sends false.
  const setActive = ({ id, is_active }: GardeSlot) =>
    run(id, is_active ? 'off' : 'on', async () => toggleGardeSlot(id, getSchoolId(), !is_active), {
      // The patch writes the value that was sent instead of flipping whatever the list holds now,
      // so a reload that came in between cannot turn it back. The other slots keep their objects.
      done: () =>
        update((now) => ({
          ...now,
          slots: now.slots.map((slot) =>
            slot.id === id ? { ...slot, is_active: !is_active } : slot,
          ),
        })),
    });
  // The running action's name, 'on' or 'off', goes in with the loaded value, so both names must
  // stay as setAutoConfirm passes them. The hint below follows this result too.
  const autoConfirm = switchedOn(!!load.data?.config.garde_auto_confirm, confirming.running);
  const setAutoConfirm = (garde_auto_confirm: boolean) =>
    confirming.run(
      garde_auto_confirm ? 'on' : 'off',
      async () => updateGardeConfig(getSchoolId(), { garde_auto_confirm }),
      {
        done: () => update((now) => ({ ...now, config: { ...now.config, garde_auto_confirm } })),
      },
    );

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('garde.creneaux')} />
      <LoadScroll load={load} skeleton={<SkeletonSec cells={3} />}>
        {({ slots }) => (
          <>
            <Sec>
              <SwitchRow
                last
                title={t('garde.autoConfirm')}
                hint={t(autoConfirm ? 'garde.autoConfirmOn' : 'garde.autoConfirmOff')}
                on={autoConfirm}
                onChange={setAutoConfirm}
              />
            </Sec>
            <Button
              icon="add"
              label={t('garde.nouveauCreneau')}
              onPress={() => edit(null)}
              style={styles.add}
            />
            {slots.length === 0 ? (
              <EmptyState
                icon="time-outline"
                title={t('garde.aucunCreneau')}
                subtitle={t('garde.aucunCreneauDesc')}
              />
            ) : (
              <Sec>
                {slots.map((slot, index) => (
                  <Slot
                    key={slot.id}
                    slot={slot}
                    doing={doing.get(slot.id)}
                    last={index === slots.length - 1}
                    onOpen={() => edit(slot)}
                    onToggle={() => setActive(slot)}
                  />
                ))}
              </Sec>
            )}
          </>
        )}
      </LoadScroll>
      <SlotForm
        visible={open}
        onClose={() => setOpen(false)}
        isNew={editing === null}
        values={form}
        onChange={change}
        saving={saving.running !== null}
        problem={problem}
        onSave={save}
        onDelete={() => {
          // The form closes first and editing still holds the slot, which then moves into the
          // confirmation. For a new slot editing is null, so no confirmation would open.
          setOpen(false);
          setLeaving(editing);
        }}
      />
      <ConfirmSheet
        visible={leaving !== null}
        onClose={() => setLeaving(null)}
        title={t('garde.supprimerCreneau')}
        message={t('garde.supprimerCreneauMsg')}
        confirmLabel={t('common.delete')}
        onConfirm={() => leaving && remove(leaving)}
      />
    </View>
  );
}

type SlotProps = {
  slot: GardeSlot;
  /** What is being done with it. */
  doing: string | undefined;
  /**
   * The last row leaves out the separator under it.
   */
  last: boolean;
  onOpen: () => void;
  onToggle: () => void;
};

/**
 * A slot without a name takes its times as the title, and the switch is then announced by those
 * times too. The details line repeats the times in either case.
 */
function Slot({ slot, doing, last, onOpen, onToggle }: SlotProps) {
  const { t } = useTranslation();
  const times = timesOf(slot);
  const details = inLine(
    leftToRight(times),
    slotDay(slot, t),
    t('garde.places', { count: slot.capacity }),
    mad(slot.price),
  );
  // The switch stands beside the pressable part and not inside it, so flipping it does not open
  // the form. An inactive slot is only dimmed: it can still be opened and switched on again.
  return (
    <View style={[styles.row, !last && styles.separated, !slot.is_active && styles.inactive]}>
      <AnimatedPress accessibilityRole="button" onPress={onOpen} style={styles.slot}>
        <IconTile icon="time-outline" color={T.teal} size={38} />
        <RowTexts title={slot.name || times} detail={details} />
      </AnimatedPress>
      <View style={styles.toggle}>
        <Switch
          accessibilityLabel={slot.name || times}
          value={switchedOn(slot.is_active, doing)}
          disabled={doing !== undefined}
          onValueChange={onToggle}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  add: { marginHorizontal: 16, marginBottom: 16 },
  row: { flexDirection: 'row' },
  separated: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  inactive: { opacity: 0.5 },
  slot: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingVertical: 10,
    paddingStart: 14,
  },
  toggle: { width: 62, alignItems: 'center', justifyContent: 'center' },
});
