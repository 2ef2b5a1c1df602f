/*
 * Edits a list of short texts that the parent owns: a chip for each present value, an input, and
 * rows of proposals for what is being typed. The typed text is held here, while additions and
 * removals go out through `onChange` as a whole new array and show as chips once the parent passes
 * it back in `values`. Proposals are worked out anew on each render. A tapped row, the submit key
 * and unmounting all hand their text to `withTags`, which decides whether there is anything to
 * report.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, View } from 'react-native';

import { ink, T } from '@/theme/tokens';

import type { IconName } from './Icon';
import { IconButton } from './IconButton';
import { takingOut } from './PressShield';
import { inputStyle, ProposalFrame, ProposalRow } from './ProposalFrame';
import { tagProposals, withTags } from './proposals';
import { useProposalList } from './useProposalList';

type Props = {
  label: string;
  values: readonly string[];
  onChange: (values: string[]) => void;
  suggestions: readonly string[];
  placeholder?: string;
  icon?: IconName;
  iconColor?: string;
};

/** Several short texts, picked from a list or typed. */
export function TagField({
  label,
  values,
  onChange,
  suggestions,
  placeholder,
  icon,
  iconColor = T.red,
}: Props) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const list = useProposalList();
  const { proposals, isNew } = tagProposals(suggestions, values, typed);
  const blank = typed.trim() === '';

  // When `withTags` gives nothing back the parent is not called, but the input is emptied either
  // way.
  const add = (text: string) => {
    const added = withTags(values, text);
    if (added) onChange(added);
    setTyped('');
  };

  // A typed allergy counts, also when the person goes on without adding it.
  const keepTyped = useEffectEvent(() => {
    const added = withTags(values, typed);
    if (added) onChange(added);
  });
  // The empty dependencies keep this cleanup for unmounting instead of running it after each
  // keystroke. The effect event is what lets it see the latest `typed`, `values` and `onChange`; a
  // plain closure would hold those of the first render, with an empty text.
  useEffect(() => () => keepTyped(), []);

  // The text of a value is both its key and what removal compares, so values must be distinct: two
  // equal ones would share a key and leave together. The background appends `15` as the alpha
  // byte, about 8%, so `iconColor` has to be a six-digit hex colour.
  const chips = values.length > 0 && (
    <View style={styles.chips}>
      {values.map((value) => (
        <View key={value} style={[styles.chip, { backgroundColor: `${iconColor}15` }]}>
          <Text style={[styles.chipText, { color: ink(iconColor) }]}>{value}</Text>
          <IconButton
            icon="close-circle"
            label={`${t('common.delete')} ${value}`}
            size={18}
            color={iconColor}
            hitSlop={8}
            onPress={takingOut(() => onChange(values.filter((other) => other !== value)))}
          />
        </View>
      ))}
    </View>
  );

  // The submit key takes the first proposal and falls back to the typed text when there is none.
  // `submitBehavior="submit"` keeps the focus, so several values can be entered in a row.
  return (
    <ProposalFrame
      label={label}
      icon={icon}
      color={iconColor}
      filled={values.length > 0}
      above={chips}
      list={
        list.open &&
        !blank &&
        (proposals.length > 0 || isNew) && (
          <>
            {proposals.map((proposal, index) => (
              <ProposalRow
                key={proposal}
                icon="add-circle-outline"
                color={iconColor}
                text={proposal}
                first={index === 0}
                onPress={() => add(proposal)}
              />
            ))}
            {isNew && (
              <ProposalRow
                icon="add"
                color={T.placeholder}
                text={t('common.addCustom', { value: typed.trim() })}
                faint
                first={proposals.length === 0}
                onPress={() => add(typed)}
              />
            )}
          </>
        )
      }
    >
      <TextInput
        {...list.focusEvents}
        accessibilityLabel={label}
        autoCorrect={false}
        placeholder={placeholder}
        placeholderTextColor={T.placeholder}
        returnKeyType="done"
        submitBehavior="submit"
        style={inputStyle}
        value={typed}
        onChangeText={setTyped}
        // A blank field adds nothing: its proposals are not shown, and an allergy is no guess.
        onSubmitEditing={() => !blank && add(proposals[0] ?? typed)}
      />
    </ProposalFrame>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 32,
    paddingStart: 12,
    paddingEnd: 8,
    paddingVertical: 5,
    borderRadius: 16,
  },
  chipText: { flexShrink: 1, fontSize: 14, fontWeight: '600' },
});
