/*
 * Lets the user put together a list of things to bring, each with an amount. Tiles of the
 * catalogue switch their item on and off and hold its stepper, while a further tile opens a small
 * form for an item typed by hand. Typed items are listed below the grid with a stepper and a
 * remove button. The list belongs to the caller, and each change hands over a new array.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { SupplyItemType } from '@/data/supplies';
import { R, T } from '@/theme/tokens';
import { Button, Field, IconButton, type IconName, Stepper, TextField } from '@/ui';

import { type ChosenSupplyItem, chosenItem, typedItem } from '../supplyDraft';

import { SupplyTile, TileGrid } from './SupplyTile';

/**
 * Shared by all the steppers here. As the amount stops at 1, an item is taken out by its tile or
 * its remove button, not by counting down.
 */
const AMOUNT = { min: 1, max: 50 };

type Props = {
  types: readonly SupplyItemType[];
  items: readonly ChosenSupplyItem[];
  onChange: (items: ChosenSupplyItem[]) => void;
};

/** What to bring and how much of it: from the school's catalogue, or typed in. */
export function SupplyItems({ types, items, onChange }: Props) {
  const { t } = useTranslation();
  const [typing, setTyping] = useState(false);
  // Compares by reference, so the item must come from the current list.
  const remove = (item: ChosenSupplyItem) => onChange(items.filter((other) => other !== item));
  // Takes the item first and the amount later, which fits the stepper's onChange. The changed item
  // is a copy in the same place: with B set to 3, A×1, B×2 becomes A×1, B×3.
  const setAmount = (item: ChosenSupplyItem) => (qty: number) =>
    onChange(items.map((other) => (other === item ? { ...item, qty } : other)));

  return (
    <>
      <TileGrid>
        {types.map((type) => {
          // Having an entry in the list is what makes a tile selected; there is no separate state
          // for it. Pressing a selected tile drops the entry together with its amount, and the
          // next press makes a new one.
          const item = items.find(({ itemTypeId }) => itemTypeId === type.id);
          return (
            <SupplyTile
              key={type.id}
              icon={type.icon as IconName}
              color={type.color}
              label={type.label}
              selected={item !== undefined}
              onPress={() => (item ? remove(item) : onChange([...items, chosenItem(type)]))}
            >
              {item && (
                <View style={styles.amount}>
                  <Text style={styles.amountLabel}>{t('supply.quantite')}</Text>
                  <Stepper
                    variant="journal"
                    {...AMOUNT}
                    value={item.qty}
                    onChange={setAmount(item)}
                  />
                </View>
              )}
            </SupplyTile>
          );
        })}
        <SupplyTile
          icon="ellipsis-horizontal"
          color={T.placeholder}
          label={t('supply.ajouterAutre')}
          selected={typing}
          onPress={() => setTyping(!typing)}
        />
      </TileGrid>
      {typing && (
        <TypedItem
          onClose={() => setTyping(false)}
          onAdd={(item) => {
            // Closes the form before the item is handed over; unmounting it discards the name and
            // the amount.
            setTyping(false);
            // The new item's itemTypeId becomes the key of its row below, so it has to differ from
            // those of the other typed items.
            onChange([...items, item]);
          }}
        />
      )}
      {items
        .filter(({ isCustom }) => isCustom)
        .map((item) => (
          <View key={item.itemTypeId} style={styles.typed}>
            <Text numberOfLines={1} style={styles.name}>
              {item.label}
            </Text>
            <Stepper {...AMOUNT} value={item.qty} onChange={setAmount(item)} />
            <IconButton
              icon="close-circle"
              label={`${t('common.delete')} ${item.label}`}
              color={T.red}
              onPress={() => remove(item)}
              style={styles.remove}
            />
          </View>
        ))}
    </>
  );
}

type TypedProps = { onClose: () => void; onAdd: (item: ChosenSupplyItem) => void };

/**
 * Mounted just while typing, so it opens empty and with an amount of 1 each time. The draft stays
 * in here until the add button turns it into an item, and cancelling leaves the list untouched.
 */
function TypedItem({ onClose, onAdd }: TypedProps) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  const [amount, setAmount] = useState(1);
  return (
    <View style={styles.form}>
      <TextField
        title={t('supply.autreNom')}
        placeholder={t('supply.autreNomPlaceholder')}
        value={name}
        onChangeText={setName}
        autoFocus
      />
      <Field title={t('supply.quantite')}>
        <Stepper {...AMOUNT} value={amount} onChange={setAmount} />
      </Field>
      <View style={styles.buttons}>
        <Button
          label={t('common.cancel')}
          color={T.card}
          textColor={T.placeholder}
          onPress={onClose}
          style={styles.button}
        />
        <Button
          label={t('common.add')}
          disabled={name.trim() === ''}
          onPress={() => onAdd(typedItem(name, amount))}
          style={styles.button}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  amount: { padding: 6, paddingTop: 0, gap: 4 },
  amountLabel: { paddingHorizontal: 6, fontSize: 13, color: T.secondary },
  form: { paddingBottom: 4 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 16 },
  button: { flex: 1 },
  typed: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 10,
    paddingStart: 14,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  name: { flex: 1, fontSize: 16, color: T.label },
  remove: { width: 44, height: 52 },
});
