/*
 * Sums up an enrolment before it is confirmed: the child, the group, the family and, if any
 * service is chosen, the totals. Everything is read from the form and the lists passed in, and
 * nothing is changed here; the two buttons just call back to the owner, who also decides when the
 * sheet is visible. Texts that may be missing go through one small component that leaves out empty
 * lines, so the blocks need few conditions of their own.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Group } from '@/data/classes';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, S, T } from '@/theme/tokens';
import { BottomSheet, Button, groupNameOf } from '@/ui';

import { billedOf, type EnrolmentForm, type PricedFee } from '../enrolmentForm';
import type { Prices } from '../firstInvoice';

import type { KnownFamily } from './FamilyStep';
import { FeeTotals } from './FeeTotals';
import { dayText } from './RecapStep';

/**
 * The form holds ids, so the families come along to turn the selected one into a name. The group
 * arrives already looked up, and while it is undefined its line is left out and the totals are
 * worked out with a null level.
 */
type Props = {
  visible: boolean;
  onClose: () => void;
  onConfirm: () => void;
  form: EnrolmentForm;
  families: readonly KnownFamily[];
  group: Group | undefined;
  fees: readonly PricedFee[];
  prices: Prices;
};

/** Shows the staff whom they are about to enrol, and for how much. */
export function ConfirmEnrolmentSheet({
  visible,
  onClose,
  onConfirm,
  form,
  families,
  group,
  fees,
  prices,
}: Props) {
  const { t } = useTranslation();
  // Undefined when no family has the selected id, which the optional reads below allow for.
  const existing = families.find(({ id }) => id === form.selectedFamilyId);
  // A blank number stays an empty string and is not wrapped for its direction, so its line is
  // dropped like any other empty one.
  const phone = form.phone_primary.trim();
  // A known family is shown by one name, the father's, or the mother's when his is null or
  // undefined. A new one shows what was typed: both parents and the phone, with the email added
  // below in its own colour.
  const family = form.useExistingFamily
    ? [existing?.father_name ?? existing?.mother_name]
    : [form.father_name, form.mother_name, phone && leftToRight(phone)];
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('inscription.recapTitle')}>
      <Block title={t('home.infosEnfant')}>
        <Line text={`${form.child_first_name.trim()} ${form.child_last_name.trim()}`} />
        {form.child_birth_date !== '' && (
          <Line text={`${t('home.dateNaissance')} : ${dayText(form.child_birth_date)}`} />
        )}
        <Line text={t(form.child_gender === 'M' ? 'home.garcon' : 'home.fille')} />
      </Block>
      <Block title={t('inscription.stepGroupe')}>
        <Line text={group && `${groupNameOf(group)} (${group.level_name})`} />
      </Block>
      <Block title={t('home.infosFamille')}>
        {family.map((text, index) => (
          <Line key={index} text={text} />
        ))}
        {!form.useExistingFamily && <Line text={form.email} color={T.blue} />}
      </Block>
      {form.preferred_services.length > 0 && (
        <Block title={t('inscription.stepFacturation')}>
          <View style={styles.totals}>
            <FeeTotals
              billed={billedOf(form, group?.level_id ?? null)}
              prices={prices}
              fees={fees}
            />
          </View>
        </Block>
      )}
      <View style={styles.buttons}>
        <Button
          label={t('common.cancel')}
          color={T.bg}
          textColor={T.placeholder}
          onPress={onClose}
          style={styles.button}
        />
        <Button
          label={t('common.confirm')}
          color={T.green}
          onPress={onConfirm}
          style={styles.button}
        />
      </View>
    </BottomSheet>
  );
}

/**
 * The title is drawn even when each line under it is left out.
 */
const Block = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={styles.block}>
    <Text style={styles.title}>{title}</Text>
    {children}
  </View>
);

/**
 * The double negation matters: an empty text would otherwise be returned as a string, and React
 * Native does not accept a string outside a Text, whereas false draws nothing. Text is trimmed
 * both for the test and for display, so " " gives no line.
 */
const Line = ({ text, color = T.label }: { text: string | null | undefined; color?: string }) =>
  !!text?.trim() && <Text style={[styles.line, { color: ink(color) }]}>{text.trim()}</Text>;

/**
 * Both buttons take an equal share of the row, however long their labels are.
 */
const styles = StyleSheet.create({
  block: {
    gap: 4,
    paddingVertical: 12,
    borderBottomWidth: S.separator,
    borderBottomColor: T.g4,
  },
  title: { fontSize: 13, fontWeight: '600', color: ink(T.placeholder) },
  line: { fontSize: 16, lineHeight: 22 },
  // The card of the totals has room round its rows, which the sheet has already.
  totals: { marginHorizontal: -14, marginBottom: -10 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 18 },
  button: { flex: 1 },
});
