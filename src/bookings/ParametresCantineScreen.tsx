/*
 * Edits the canteen settings of the school: how the menu is shown and whether, at what price and
 * on what terms single lunches can be booked. The stored settings become a form, and what the user
 * types is kept apart as the differences from it; laying one over the other gives the values on
 * screen. The save button appears while differences remain or an earlier save is unanswered.
 * Saving reads the settings again, and after a success the written form becomes the new base for
 * comparison.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { StoredPrice } from '@/billing/StoredPrice';
import { type CantineConfig, fetchCantineConfig, updateCantineConfig } from '@/data/canteen';
import { mapped } from '@/data/result';
import { saveTyped } from '@/data/saveTyped';
import { isRTL } from '@/device/direction';
import { getSchoolId } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  AboveKeyboard,
  Button,
  FormFooter,
  Input,
  LoadScroll,
  Pills,
  ScreenHeader,
  Sec,
  SkeletonSec,
  Switch,
  useLoad,
  useOneAction,
} from '@/ui';

import { wholeNumber, withoutSign } from './wholeNumber';

/**
 * Each entry is at once the stored value and the label on its pill. A stored deadline that is not
 * in this list matches none of the pills.
 */
const DEADLINES = ['12h', '24h', '48h'] as const;
/**
 * Each entry also completes a translation key, such as cantine.mode_image, so a new mode needs its
 * text there and a case in formOf.
 */
const MODES = ['tableau', 'image'] as const;

/**
 * Turns the settings into flat, simple values, which lets changesIn compare them with a plain
 * inequality. The price becomes text because it is edited in a text field, and a menu mode other
 * than 'image' is read as 'tableau'.
 */
const formOf = (config: CantineConfig) => ({
  price: String(config.cantine_occasionnel_prix),
  deadline: config.cantine_reservation_deadline,
  autoConfirm: config.cantine_auto_confirm,
  mode: config.cantine_menu_mode === 'image' ? 'image' : 'tableau',
  occasional: config.cantine_occasional_enabled,
});
type Form = ReturnType<typeof formOf>;

/**
 * The single reading of the typed price: the preview under the field and the save both go through
 * it, so the amount displayed is the amount sent.
 */
const priceOf = (typed: string) => wholeNumber(typed, 30);

/** What of the typed values differs from the stored ones. */
const changesIn = (typed: Partial<Form>, stored: Form): Partial<Form> =>
  Object.fromEntries(
    Object.entries(typed).filter(([name, value]) => value !== stored[name as keyof Form]),
  );

/** How the school shows its menu, and on what terms parents book single lunches. */
export function ParametresCantineScreen() {
  const { t } = useTranslation();
  const load = useLoad(async () => fetchCantineConfig(getSchoolId()), []);
  // An unanswered save keeps the button on screen even when no difference is left, so it can be
  // pressed again.
  const { running, run, unanswered } = useOneAction({ title: t('cantine.configTitle') });
  // Contains only fields that differ from the stored form, so an empty object means that nothing
  // is waiting to be saved.
  const [typed, setTyped] = useState<Partial<Form>>({});
  /** In the words in which it was typed, until the settings are read again. */
  const [saved, setSaved] = useState<{ over: CantineConfig | undefined; form: Form } | null>(null);
  const read = useMemo(() => load.data && formOf(load.data), [load.data]);
  // The saved form counts only while the loaded object is the very one it was saved over. A reload
  // brings a new object, and from then on the values read from it win.
  const stored = saved && saved.over === load.data ? saved.form : read;
  const form = stored && { ...stored, ...typed };
  // Compared afresh because the base may have moved since typing. If the price was saved as 30
  // while the deadline was being changed, typed still holds both, but only the deadline counts as
  // a difference.
  const changed = !!stored && (unanswered || Object.keys(changesIn(typed, stored)).length > 0);
  // Drops a field that returns to its stored value: with 25 stored, typing 30 keeps a price of 30,
  // and typing 25 again leaves nothing, which hides the button.
  const change = (values: Partial<Form>) => setTyped(changesIn({ ...typed, ...values }, stored!));

  // Hands over three states, the form as opened, the form as typed and a fresh read of the
  // settings. What gets written is the form that saveTyped passes back, not necessarily the one on
  // screen.
  const save = () =>
    run(
      'save',
      async () =>
        saveTyped({
          opened: stored!,
          typed: form!,
          stored: mapped(fetchCantineConfig(getSchoolId()), formOf),
          write: async (latest) => {
            // All five fields are sent, including the price, deadline and confirmation that are
            // hidden while single lunches are off, so switching them off does not lose those
            // terms.
            const { price, deadline, autoConfirm, mode, occasional } = latest;
            const answer = await updateCantineConfig(getSchoolId(), {
              cantine_occasionnel_prix: priceOf(price),
              cantine_reservation_deadline: deadline,
              cantine_auto_confirm: autoConfirm,
              cantine_menu_mode: mode,
              cantine_occasional_enabled: occasional,
            });
            // After a failure neither state is touched, so the typed values stay in the form and
            // can be sent again.
            if (answer.error === null) {
              // The loaded object is the one from the moment of pressing save, so a reload that
              // finished meanwhile makes this entry lose to the newer data.
              setSaved({ over: load.data, form: latest });
              // Each edit creates a new object, so being the same object means that nothing was
              // typed during the save. Otherwise the newer edits are kept and remain to be saved.
              setTyped((now) => (now === typed ? {} : now));
            }
            return answer;
          },
        }),
      { success: t('journal.enregistre') },
    );

  return (
    <AboveKeyboard>
      <ScreenHeader title={t('cantine.configTitle')} />
      <LoadScroll load={load} skeleton={<SkeletonSec cells={3} />}>
        {() => {
          // Relies on LoadScroll calling this only after loading, as form is undefined before
          // that.
          const { price, deadline, autoConfirm, mode, occasional } = form!;
          return (
            <>
              <Setting title={t('cantine.menuMode')} hint={t('cantine.menuModeHint')}>
                <Row label={t('cantine.menuModeLabel')}>
                  <Pills
                    filled
                    items={MODES.map((id) => ({ id, label: t(`cantine.mode_${id}`) }))}
                    selected={mode}
                    onChange={(id) => change({ mode: id })}
                  />
                </Row>
              </Setting>
              <Setting title={t('cantine.occasionalTitle')} hint={t('cantine.occasionalHint')}>
                <Row label={t('cantine.occasionalLabel')}>
                  <Switch
                    accessibilityLabel={t('cantine.occasionalLabel')}
                    value={occasional}
                    onValueChange={(on) => change({ occasional: on })}
                  />
                </Row>
              </Setting>
              {occasional && (
                <>
                  <Setting
                    title={t('cantine.prixOccasionnel')}
                    hint={t('cantine.prixOccasionnelHint')}
                  >
                    <Row label={t('cantine.prixOccasionnel')}>
                      <Input
                        accessibilityLabel={t('cantine.prixOccasionnel')}
                        keyboardType="number-pad"
                        value={price}
                        onChangeText={(text) => change({ price: withoutSign(text) })}
                        style={styles.price}
                      />
                      <Text style={styles.unit}>MAD</Text>
                    </Row>
                    <StoredPrice typed={price} stored={priceOf(price)} style={styles.stored} />
                  </Setting>
                  <Setting title={t('cantine.deadline')} hint={t('cantine.deadlineHint')}>
                    <Row label={t('cantine.delaiMin')}>
                      <Pills
                        filled
                        items={DEADLINES.map((id) => ({ id, label: id }))}
                        selected={deadline as (typeof DEADLINES)[number]}
                        onChange={(id) => change({ deadline: id })}
                      />
                    </Row>
                  </Setting>
                  <Setting title={t('cantine.confirmation')} hint={t('cantine.autoConfirmHint')}>
                    <Row label={t('cantine.autoConfirm')}>
                      <Switch
                        accessibilityLabel={t('cantine.autoConfirm')}
                        value={autoConfirm}
                        onValueChange={(on) => change({ autoConfirm: on })}
                      />
                    </Row>
                  </Setting>
                </>
              )}
            </>
          );
        }}
      </LoadScroll>
      {changed && (
        <FormFooter>
          <Button label={t('common.save')} loading={running !== null} onPress={save} />
        </FormFooter>
      )}
    </AboveKeyboard>
  );
}

type SettingProps = { title: string; hint: string; children: ReactNode };

/**
 * The hint stands outside the section, below it, which is why the section gets a small bottom
 * margin of its own and the hint carries the larger gap to the next setting.
 */
const Setting = ({ title, hint, children }: SettingProps) => (
  <View>
    <Sec title={title} style={styles.section}>
      {children}
    </Sec>
    <Text style={styles.hint}>{hint}</Text>
  </View>
);

/**
 * Label and control share a line while they fit. When a wide control wraps onto its own line, its
 * automatic start margin still pushes it to the far edge.
 */
const Row = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={styles.row}>
    <Text style={styles.label}>{label}</Text>
    <View style={styles.control}>{children}</View>
  </View>
);

/**
 * The negative top margin of the stored price draws it up towards the row with the field, whose
 * padding would otherwise set the two apart.
 */
const styles = StyleSheet.create({
  section: { marginBottom: 8 },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  label: { flexGrow: 1, fontSize: 16, color: T.label },
  control: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 40,
    marginStart: 'auto',
  },
  price: {
    width: 70,
    minHeight: 44,
    fontSize: 18,
    fontWeight: '600',
    // Beside the unit.
    textAlign: isRTL ? 'left' : 'right',
    color: T.label,
  },
  stored: { marginTop: -4, paddingHorizontal: 14, paddingBottom: 10, alignSelf: 'flex-end' },
  unit: { fontSize: 15, fontWeight: '600', color: ink(T.placeholder) },
  hint: {
    marginHorizontal: 30,
    marginBottom: 20,
    fontSize: 13,
    lineHeight: 18,
    color: ink(T.placeholder),
  },
});
