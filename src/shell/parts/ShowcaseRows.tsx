/*
 * Shows sample list rows and then form fields, with the detail prop as the second text of the
 * rows. One string is shared by the search, text and sum fields and by the field in the sheet, so
 * typing in one fills the others, and the sheet's OK stays disabled while it is empty. The rows
 * and their trash buttons do nothing when pressed.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import * as Kit from '@/ui';

/**
 * The names serve as React keys and so must differ; the first and last rows are told by their
 * index.
 */
const CHILDREN = ['Yasmine El Alaoui', 'Adam Bennani', 'ياسمين العلوي'];

/** The rows that lists are made of, and the fields of forms. */
export function ShowcaseRows({ detail }: { detail: string }) {
  const [text, setText] = useState('');
  // Shared by the switch row and the toggle, which therefore move together.
  const [on, setOn] = useState(true);
  const [step, setStep] = useState(1);
  // Closing the sheet changes nothing but this: the typed text lives out here and is still there
  // when it opens again.
  const [open, setOpen] = useState(false);
  // Makes label and action from the step it leads to: at step 2, back reads 1 and forward reads 3.
  // From step 3 on the bar is told that it is at its end.
  const stepTo = (next: number) => ({ label: `${next}`, onPress: () => setStep(next) });

  return (
    <>
      {CHILDREN.map((name, index) => (
        <Kit.CardRow
          key={name}
          first={index === 0}
          last={index === CHILDREN.length - 1}
          onPress={() => {}}
        >
          <Kit.IconTile icon="person" color={T.indigo} />
          <Kit.RowTexts title={name} detail={detail} />
          <Kit.IconButton
            icon="trash-outline"
            label="IconButton"
            color={T.red}
            onPress={() => {}}
          />
        </Kit.CardRow>
      ))}
      <View style={styles.gap} />
      <Kit.ListCard onPress={() => {}}>
        <Kit.IconTile round icon="wallet-outline" color={T.green} size={44} />
        <Kit.RowTexts oneLine title="ListCard" detail={detail} size={17} />
      </Kit.ListCard>
      <Kit.Sec>
        <Kit.SwitchRow last title="SwitchRow" hint={detail} on={on} onChange={setOn} />
      </Kit.Sec>

      <View style={styles.inset}>
        <Kit.StepBar back={stepTo(step - 1)} forward={stepTo(step + 1)} atEnd={step >= 3}>
          <Kit.Figure value={step} label="StepBar" color={T.blue} />
        </Kit.StepBar>
        <Kit.SearchField placeholder="SearchField" value={text} onChangeText={setText} />
        <Kit.TextField title="TextField" value={text} onChangeText={setText} />
        <Kit.SumField onPage title="SumField" value={text} onChangeText={setText} />
        <Kit.Toggle label="Toggle" value={on} onChange={setOn} />
        <Kit.Problem text="Problem" />
        <Kit.Button label="FormSheet" onPress={() => setOpen(true)} />
      </View>
      <Kit.FormSheet
        visible={open}
        onClose={() => setOpen(false)}
        title="FormSheet"
        running={false}
        problem={null}
        action={{ label: 'OK', disabled: text === '', onPress: () => setOpen(false) }}
      >
        <Kit.TextField title="TextField" value={text} onChangeText={setText} />
      </Kit.FormSheet>
    </>
  );
}

const styles = StyleSheet.create({
  gap: { height: 16 },
  inset: { gap: 12, marginHorizontal: 16, marginBottom: 16 },
});
