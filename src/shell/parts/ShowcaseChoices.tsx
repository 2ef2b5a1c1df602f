/*
 * Lays out the choosing controls of the ui kit in one column, over the sample lists below. What is
 * chosen lives in local state and is gone when the component unmounts. Some controls share a
 * value: the segments, the single-choice pills and the three journal choices all read and set the
 * same mood, so a tap in one moves the others, and both steppers count the same amount. The search
 * palette and the password dialog hang on one more state, set by the two buttons at the end.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localDay, localTime } from '@/data/day';
import { ink, T } from '@/theme/tokens';
import * as Kit from '@/ui';

/**
 * The ids are strings, as the chosen ids in the state are. Two classes share the level PS, so one
 * level has more than one class in it.
 */
const CLASSES = [
  { id: '1', name: 'Papillons', level: { name: 'PS' } },
  { id: '2', name: 'Lutins', level: { name: 'Crèche' } },
  { id: '3', name: 'Coccinelles', level: { name: 'PS' } },
  { id: '4', name: 'Étoiles', level: { name: 'GS' } },
];

/**
 * The index becomes the id, so the '0' chosen at the start is Yasmine. A long hyphenated name and
 * one in Arabic show how the chips cope with width and direction.
 */
const CHILDREN = ['Yasmine', 'Adam', 'Inès', 'Mohamed-Amine', 'ياسمين', 'Lina', 'Rayan'].map(
  (first_name, index) => ({ id: `${index}`, first_name, last_name: 'El Alaoui', photo_url: null }),
);

/**
 * The texts are translation keys, turned into labels at each render. The order matters: some
 * controls get only the first three or four. The const assertion keeps ids, keys and icon names as
 * literal types instead of plain strings.
 */
const MOODS = [
  { id: 'happy', text: 'journal.tresContent', icon: 'happy-outline', color: T.green },
  { id: 'glad', text: 'journal.content', icon: 'sunny-outline', color: T.yellow },
  { id: 'calm', text: 'journal.calme', icon: 'leaf-outline', color: T.teal },
  { id: 'tired', text: 'journal.fatigue', icon: 'moon-outline', color: T.indigo },
  { id: 'other', text: 'journal.humeur', icon: 'ellipse-outline', color: T.red },
] as const;

const CITIES = ['Casablanca', 'Fès', 'Marrakech', 'Meknès', 'Rabat', 'Salé', 'Tanger', 'Tétouan'];
/**
 * The tag chosen at the start, 'Gluten', is spelled as it is here.
 */
const ALLERGIES = ['Arachides', 'Lait de vache', 'Œufs', 'Gluten'];

/**
 * Gives a new list and leaves the old one alone, since React skips a render when the state is
 * still the same array. ['happy'] with 'calm' becomes ['happy', 'calm'], and with 'happy' again
 * ['calm']. The comma after Item keeps the parser from reading a JSX tag.
 */
const toggled = <Item,>(list: Item[], item: Item) =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];

/** The controls with which a person chooses, each holding what was chosen. */
export function ShowcaseChoices() {
  const { t } = useTranslation();
  // 'calm' is third in MOODS, so even the controls with three items can show it. After 'tired' or
  // 'other' is picked in a longer one, they hold an id that is not among their items.
  const [one, setOne] = useState<string>('calm');
  const [several, setSeveral] = useState<string[]>(['happy']);
  const [child, setChild] = useState<string[]>(['0']);
  // Has to fit the bounds given to both steppers: 50 to 300 in steps of 50.
  const [amount, setAmount] = useState(150);
  // Passed without a call, so that React runs it for the first render only; the same goes for the
  // date below. The latest date allowed is worked out anew at each render instead.
  const [time, setTime] = useState(localTime);
  const [date, setDate] = useState(localDay);
  const [city, setCity] = useState('');
  const [allergies, setAllergies] = useState<string[]>(['Gluten']);
  const [classId, setClassId] = useState('1');
  // A level toggle puts its ids in place of the list unless all of them are chosen, and then
  // empties it: with ['3'] chosen, the ids ['1', '3'] give both, and the same ids again give none.
  const [classIds, setClassIds] = useState<string[]>(['3']);
  // Kept beside the class id, which stays as it was when everyone is selected.
  const [everyone, setEveryone] = useState(false);
  const [listed, setListed] = useState<string[]>([]);
  // One value instead of two flags, so the palette and the dialog cannot be open together.
  const [layer, setLayer] = useState<'password' | 'search' | null>(null);

  // Takes the key out and puts the translated label in; done while rendering, it follows a change
  // of language.
  const items = MOODS.map(({ text, ...mood }) => ({ ...mood, label: t(text) }));

  // The handler given to the password dialog asks no backend: 13 characters or more succeed, and
  // 12 or fewer answer 'Failed to fetch', so both outcomes can be shown.
  return (
    <View style={styles.column}>
      <Text style={styles.name}>SegCtrl</Text>
      <Kit.SegCtrl items={items.slice(0, 3)} active={one} onChange={setOne} />

      <Text style={styles.name}>Pills</Text>
      <Kit.Pills items={items} selected={one} onChange={setOne} />
      <View style={styles.wide}>
        <Kit.Pills
          multi
          scrollable
          items={items}
          selected={several}
          onChange={(id) => setSeveral(toggled(several, id))}
        />
      </View>

      <Text style={styles.name}>JournalChoice</Text>
      <Kit.JournalChoice layout="tiles" items={items.slice(0, 4)} value={one} onChange={setOne} />
      <Kit.JournalChoice items={items.slice(0, 3)} value={one} onChange={setOne} />
      <Kit.JournalChoice items={items} value={one} onChange={setOne} />

      <Text style={styles.name}>ChildChips</Text>
      <View style={styles.wide}>
        <Kit.ChildChips multi selected={child} onChange={setChild}>
          {CHILDREN}
        </Kit.ChildChips>
      </View>

      <Text style={styles.name}>Stepper</Text>
      <Kit.Stepper value={amount} min={50} max={300} step={50} onChange={setAmount} />
      <Kit.Stepper
        variant="journal"
        value={amount}
        min={50}
        max={300}
        step={50}
        unit="ml"
        onChange={setAmount}
      />

      <Text style={styles.name}>TimePicker</Text>
      <Kit.TimePicker value={time} onChange={setTime} />

      <Text style={styles.name}>DatePickerField</Text>
      <Kit.DatePickerField
        value={date}
        maxDate={localDay()}
        placeholder={t('enfant.dateNaissance')}
        onChange={setDate}
      />

      <Kit.AutocompleteField
        label="AutocompleteField"
        icon="location-outline"
        value={city}
        options={CITIES}
        placeholder="Casablanca"
        onChange={setCity}
      />
      <Kit.TagField
        label="TagField"
        icon="medical-outline"
        values={allergies}
        suggestions={ALLERGIES}
        placeholder="Arachides"
        onChange={setAllergies}
      />

      <Text style={styles.name}>LevelClassPicker</Text>
      <Kit.LevelClassPicker
        classes={CLASSES}
        showAll
        allSelected={everyone}
        onSelectAll={() => setEveryone(true)}
        selectedClassId={classId}
        onSelect={(id) => {
          // Without this the picker would still be told that all are selected after a single class
          // was picked. React renders once for both changes.
          setEveryone(false);
          setClassId(id);
        }}
      />
      <Kit.LevelClassPicker
        classes={CLASSES}
        selectedClassIds={classIds}
        onToggleClass={(id) => setClassIds(toggled(classIds, id))}
        onToggleLevel={(ids) =>
          setClassIds(ids.every((id) => classIds.includes(id)) ? [] : [...ids])
        }
      />

      <Text style={styles.name}>ClassChildList</Text>
      <Kit.ClassChildList
        multi
        keepAcrossClasses
        variant="journal"
        selected={listed}
        onChange={setListed}
      />

      <View style={styles.buttons}>
        <Kit.SearchButton onPress={() => setLayer('search')} />
        <Kit.Button label="ChangePasswordModal" onPress={() => setLayer('password')} />
      </View>
      <Kit.SearchPalette
        visible={layer === 'search'}
        role="director"
        onClose={() => setLayer(null)}
      />
      <Kit.ChangePasswordModal
        visible={layer === 'password'}
        onChangePassword={async (password) => ({
          error: password.length > 12 ? null : 'Failed to fetch',
        })}
        onDone={() => setLayer(null)}
      />
    </View>
  );
}

/**
 * The negative margin of the wide rows cancels the 16 of the column, so that they reach its outer
 * edges.
 */
const styles = StyleSheet.create({
  column: { gap: 12, marginHorizontal: 16, marginBottom: 24 },
  name: { marginTop: 12, fontSize: 13, fontWeight: '600', color: ink(T.placeholder) },
  wide: { marginHorizontal: -16 },
  buttons: { flexDirection: 'row', alignItems: 'center', gap: 16, marginTop: 12 },
});
