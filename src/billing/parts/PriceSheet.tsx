/*
 * Sets the price of a fee for one level, either by changing a stored price or by adding one for a
 * level that has none. Whether price.fee is there decides between the two throughout: how the sum
 * is read, which fields show and which write is made. Each opening refills the form, and a refused
 * write reloads the grid, whose missing levels then decide what can still be chosen.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { isOffline } from '@/data/errors';
import { createLevelFee, type FeeType, type LevelFee, updateLevelFee } from '@/data/fees';
import { mapped } from '@/data/result';
import { fetchRow } from '@/data/saveTyped';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  Field,
  FormSheet,
  type IdOf,
  Pills,
  SumField,
  useOneAction,
  useOnOpening,
  useRowForm,
} from '@/ui';

import { readAmount, readPrice } from '../amounts';
import type { Level } from '../feeGrid';

/** The price of a level, or a first one for a level that has none. */
export type Price = { feeType: FeeType; fee?: LevelFee };

/**
 * Turns a stored price into form text, 120 into "120" and no price into an empty field. It serves
 * both the opening of the sheet and the row fetched afresh on saving, so the two can be compared
 * as the same kind of form.
 */
const formOf = (fee: Pick<LevelFee, 'amount_mad'> | undefined) => ({
  amount: fee ? String(fee.amount_mad) : '',
});

type Props = {
  visible: boolean;
  price: Price | undefined;
  /** The levels without a price, as the grid now stands. */
  missing: readonly Level[];
  onClose: () => void;
  reload: () => Promise<void>;
};

export function PriceSheet({ visible, price, missing, onClose, reload }: Props) {
  const { t } = useTranslation();
  const { form, change, fill, store } = useRowForm(formOf(undefined));
  const [levelId, setLevelId] = useState<string>();
  const [problem, setProblem] = useState<string | null>(null);
  // Failures go to the problem text inside the sheet, through tell.
  const { running, run } = useOneAction({ reload, tell: setProblem });

  // The component stays mounted while hidden, so without this an earlier sum, level or message
  // would show up again. The first missing level is preselected; if none is missing, levelId is
  // undefined.
  useOnOpening(visible, () => {
    fill(formOf(price?.fee), price?.fee ?? null);
    setLevelId(missing[0]?.id);
    setProblem(null);
  });

  // A price may be taken back to nothing, but none begins there.
  const amount = price?.fee ? readPrice(form.amount) : readAmount(form.amount);
  // A new price needs a level that is still missing. If a reload takes the chosen level out of the
  // list, this turns false and the button stays disabled until another level is picked.
  const isChosen = !!price?.fee || missing.some(({ id }) => id === levelId);

  function save() {
    if (!price || amount === null) return;
    const write = async (idOf: IdOf) => {
      // A change goes through store, which gets a way to fetch the row anew, and writes the sum
      // from the form that store hands on, not the one computed above. A new price takes its id
      // under a key of fee type and level, so that choosing another level asks for another id. The
      // level is set at this point, since the button is disabled without a valid choice.
      const answer = await (price.fee
        ? store(mapped(fetchRow('level_fees', price.fee.id), formOf), (latest) =>
            updateLevelFee(price.fee!.id, readPrice(latest.amount)!),
          )
        : createLevelFee({
            id: idOf(`${price.feeType.id} ${levelId}`),
            school_id: getSchoolId(),
            level_id: levelId!,
            fee_type_id: price.feeType.id,
            amount_mad: amount,
          }));
      // Refused: somebody else has set this price, so the level is no longer to be chosen.
      if (answer.error !== null && !isOffline(answer.error)) await reload();
      return answer;
    };
    // The two writes may answer with different data and none of it is used here, hence unknown.
    // The sheet closes through done.
    run<unknown>('save', write, { success: t('home.tarifModifie'), done: onClose });
  }

  return (
    <FormSheet
      visible={visible}
      onClose={onClose}
      title={price?.fee ? t('home.modifierTarif') : price?.feeType.name}
      running={running !== null}
      problem={problem}
      action={{
        icon: price?.fee ? 'checkmark' : 'add',
        label: t('common.save'),
        disabled: amount === null || !isChosen,
        onPress: save,
      }}
    >
      {price?.fee && (
        <Text style={styles.what}>{`${price.feeType.name} — ${price.fee.levels.name}`}</Text>
      )}
      {price && !price.fee && (
        <Field title={t('home.niveau')}>
          <Pills
            items={missing.map(({ id, name }) => ({ id, label: name }))}
            selected={levelId}
            onChange={setLevelId}
          />
        </Field>
      )}
      <SumField
        autoFocus
        title={t('home.montant')}
        value={form.amount}
        onChangeText={(text) => change({ amount: text })}
      />
    </FormSheet>
  );
}

const styles = StyleSheet.create({
  what: { fontSize: 16, fontWeight: '600', textAlign: 'center', color: T.label },
});
