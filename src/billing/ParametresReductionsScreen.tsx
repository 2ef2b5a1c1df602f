/*
 * Edits two billing settings on one page: the lengths of a trimester and a semester, and the list
 * of reductions. A single load brings the rules, the fee types for the reduction sheet and the
 * lengths. Rules are switched on and off in place, with the loaded list patched on success, while
 * creating and editing go through one shared sheet. The lengths have a form of their own, which
 * validates the pair, stores it and uses the same reload.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { fetchAllReductions, fetchFeeTypes, type Reduction, updateReduction } from '@/data/fees';
import {
  fetchPeriodLengths,
  type PeriodLengths,
  updatePeriodLengths,
} from '@/data/invoiceComputation';
import { mapped } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, S, T } from '@/theme/tokens';
import {
  AboveKeyboard,
  Button,
  EmptyState,
  Icon,
  IconButton,
  type IconName,
  IconTile,
  Input,
  LoadScroll,
  ScreenHeader,
  Sec,
  showToast,
  SkeletonSec,
  Switch,
  switchedOn,
  useLoad,
  useOneAction,
  useRowActions,
  useRowForm,
} from '@/ui';

import { reductionText } from './amounts';
import { Badge } from './parts/Badge';
import { ReductionSheet } from './parts/ReductionSheet';
import { digitsOf, readLengths } from './reductionRule';

/** What takes something off invoices, and how many months a trimester and a semester have. */
export function ParametresReductionsScreen() {
  const { t } = useTranslation();
  const load = useLoad(
    () => ({
      rules: fetchAllReductions(getSchoolId()),
      feeTypes: fetchFeeTypes(getSchoolId()),
      lengths: fetchPeriodLengths(getSchoolId()),
    }),
    [],
  );
  // Running actions are kept by rule id, so a row can look up its own and block its switch while
  // the other rows stay usable.
  const { doing, run } = useRowActions({ reload: load.reload, reloadAlways: true });
  // Null opens the sheet for a new rule. Closing changes `editing` alone, so the sheet keeps its
  // rule, and its content doesn't switch to that of a new one on the way out.
  const [edited, setEdited] = useState<Reduction | null>(null);
  const [editing, setEditing] = useState(false);
  const edit = (rule: Reduction | null) => {
    setEdited(rule);
    setEditing(true);
  };

  // Direction, request and message all follow from the state the rule had when pressed: an active
  // one runs 'off', sends is_active false and announces 'desactivee'. The row passes the action
  // name to switchedOn.
  const toggle = ({ id, is_active }: Reduction) =>
    run(id, is_active ? 'off' : 'on', () => updateReduction(id, { is_active: !is_active }), {
      success: t(is_active ? 'reductions.desactivee' : 'reductions.activee'),
      // Writes the value just sent into the loaded data, so the row is right without waiting for a
      // reload. The other rules keep their objects.
      done: () =>
        load.update((now) => ({
          ...now,
          rules: now.rules.map((rule) =>
            rule.id === id ? { ...rule, is_active: !is_active } : rule,
          ),
        })),
    });

  // The key of Lengths is made of the loaded numbers, such as '3 6'. When a reload brings other
  // numbers, the form is mounted anew and starts from them; with the same numbers it stays mounted
  // and keeps what has been typed.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('reductions.title')} />
      <AboveKeyboard>
        <LoadScroll
          load={load}
          skeleton={
            <>
              <SkeletonSec cells={4} />
              <SkeletonSec cells={3} />
            </>
          }
        >
          {({ rules, feeTypes, lengths }) => (
            <>
              <Lengths
                key={`${lengths.trimester_months} ${lengths.semester_months}`}
                lengths={lengths}
                reload={load.reload}
              />
              <View style={styles.head}>
                <Text accessibilityRole="header" style={styles.title}>
                  {t('reductions.title')}
                </Text>
                <IconButton
                  icon="add-circle"
                  label={t('reductions.creer')}
                  size={30}
                  onPress={() => edit(null)}
                />
              </View>
              {rules.length > 0 ? (
                <Sec>
                  {rules.map((rule, index) => (
                    <Rule
                      key={rule.id}
                      rule={rule}
                      doing={doing.get(rule.id)}
                      first={index === 0}
                      onEdit={() => edit(rule)}
                      onToggle={() => toggle(rule)}
                    />
                  ))}
                </Sec>
              ) : (
                <EmptyState icon="pricetag-outline" title={t('reductions.aucune')} />
              )}
              <ReductionSheet
                visible={editing}
                rule={edited}
                feeTypes={feeTypes}
                onClose={() => setEditing(false)}
                reload={load.reload}
              />
            </>
          )}
        </LoadScroll>
      </AboveKeyboard>
    </View>
  );
}

/**
 * The inputs work on text, so 3 becomes '3'. Saving puts freshly fetched lengths through the same
 * function, which gives `store` the shape the form has.
 */
const formOf = (lengths: PeriodLengths) => ({
  trimester: String(lengths.trimester_months),
  semester: String(lengths.semester_months),
});

type LengthsProps = { lengths: PeriodLengths; reload: () => Promise<void> };

/**
 * Form for the two period lengths. Typed text stays local until saved, and both values are read
 * and written together.
 */
function Lengths({ lengths, reload }: LengthsProps) {
  const { t } = useTranslation();
  // The two fields are passed as one group, matching readLengths, which takes them as a pair.
  const { form, change, store } = useRowForm(formOf(lengths), [['trimester', 'semester']]);
  const { running, run } = useOneAction({ reload });

  // Gives nothing usable for a pair that readLengths refuses, so the same call serves as check and
  // as conversion to numbers.
  const read = ({ trimester, semester }: typeof form) => readLengths(trimester, semester);
  function save() {
    // Checked before anything runs: a refused pair costs a message and no request, and the typed
    // text stays for correction.
    if (!read(form)) return showToast(t('reductions.dureesInvalides'), 'error');
    // `store` receives the current lengths from the server and a writer. The writer reads the
    // values `store` hands it rather than the form directly, so what is sent is what `store`
    // settled on.
    run(
      'save',
      async () =>
        store(mapped(fetchPeriodLengths(getSchoolId()), formOf), (latest) =>
          updatePeriodLengths(getSchoolId(), read(latest)!),
        ),
      { success: t('reductions.dureesEnregistrees') },
    );
  }

  // A plain function called during render, not a component. As a component defined in here it
  // would be a new type on each render, and the input would be mounted again and lose focus at
  // every key. Non-digits are removed while typing, and a cleared field counts as 0 for the unit's
  // plural form.
  const months = (label: string, value: string, onChange: (value: string) => void) => (
    <View style={styles.length}>
      <Text style={styles.lengthName}>{label}</Text>
      <Input
        accessibilityLabel={label}
        keyboardType="number-pad"
        value={value}
        onChangeText={(text) => onChange(digitsOf(text))}
        style={styles.months}
      />
      <Text style={styles.unit}>{t('enfant.mois', { count: Number(value) || 0 })}</Text>
    </View>
  );
  return (
    <Sec title={t('reductions.dureesPeriode')}>
      <View style={styles.lengths}>
        <Text style={styles.hint}>{t('reductions.dureesHint')}</Text>
        {months(t('home.trimestriel'), form.trimester, (trimester) => change({ trimester }))}
        {months(t('facture.semestriel'), form.semester, (semester) => change({ semester }))}
        <Button label={t('common.save')} loading={running !== null} onPress={save} />
      </View>
    </Sec>
  );
}

/**
 * `rule` is the loaded row; the callbacks take no argument because the screen has already bound
 * them to it.
 */
type RuleProps = {
  rule: Reduction;
  /** What is being done with it. */
  doing: string | undefined;
  first: boolean;
  onEdit: () => void;
  onToggle: () => void;
};

/**
 * One row with two separate targets: the texts open the sheet, the switch turns the rule on or
 * off. An inactive rule is dimmed but can still be edited and switched.
 */
function Rule({ rule, doing, first, onEdit, onToggle }: RuleProps) {
  const { t } = useTranslation();
  // Any type other than 'pourcentage' gets the green colour and the cash icon.
  const percent = rule.type === 'pourcentage';
  const color = percent ? T.blue : T.green;
  // The rule's own icon wins; the one for its type steps in when the stored value is null or
  // undefined.
  const icon = (rule.icon as IconName) ?? (percent ? 'trending-down' : 'cash-outline');
  return (
    <View style={[styles.rule, !first && styles.parted, !rule.is_active && styles.inactive]}>
      <Pressable
        accessibilityRole="button"
        onPress={onEdit}
        style={({ pressed }) => [styles.facts, pressed && styles.pressed]}
      >
        <IconTile icon={icon} color={color} size={38} />
        <View style={styles.texts}>
          <Text style={styles.name}>{rule.name}</Text>
          <View style={styles.details}>
            <Text style={styles.value}>{reductionText(rule)}</Text>
            {rule.is_auto && <Badge label={t('reductions.auto')} color={T.orange} />}
          </View>
        </View>
        <Icon name="pencil" size={16} color={T.g3} />
      </Pressable>
      <Switch
        accessibilityLabel={rule.name}
        value={switchedOn(rule.is_active, doing)}
        disabled={doing !== undefined}
        onValueChange={onToggle}
      />
    </View>
  );
}

/**
 * The start padding and the height belong to `facts`, not to `rule`, so the pressable part reaches
 * the edge of the row. Start and end are used instead of left and right, which lets the row mirror
 * in a right-to-left layout.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginHorizontal: 16,
    marginBottom: 10,
  },
  title: {
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  pressed: { opacity: 0.6 },
  lengths: { gap: 12, padding: 16 },
  hint: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  length: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  lengthName: { flex: 1, fontSize: 16, color: T.label },
  months: {
    width: 72,
    minHeight: 48,
    borderRadius: R.cell,
    fontSize: 18,
    fontWeight: '700',
    textAlign: 'center',
    color: T.label,
    backgroundColor: T.bg,
  },
  unit: { fontSize: 15, color: ink(T.placeholder) },
  rule: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingEnd: 14 },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  inactive: { opacity: 0.5 },
  facts: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 68,
    paddingStart: 14,
    paddingVertical: 10,
  },
  texts: { flex: 1, gap: 3 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  details: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  value: { fontSize: 14, fontWeight: '600', color: ink(T.red) },
});
