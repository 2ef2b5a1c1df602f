/*
 * Lets the user pick a class and one of three views of its day, and leads to the pick-up screen.
 * The classes are loaded first; the one to show is then worked out on each render from the loaded
 * rows and the chosen id. View, choice and the state of the picker live here, above `ClassViews`,
 * which is keyed by class: a change of class mounts it anew, while the selected view stays.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { localDay } from '@/data/day';
import { T } from '@/theme/tokens';
import {
  BottomSheet,
  IconButton,
  LevelClassPicker,
  LoadStates,
  TabHeader,
  useMyClasses,
  useNow,
  useOpen,
} from '@/ui';

import { ClassBones, type ClassView, ClassViews } from './parts/ClassViews';

/**
 * The ids are the values of `ClassView` and the labels are translation keys; `as const` keeps both
 * as literal types, so `setView` accepts an id without a cast.
 */
const VIEWS = [
  { id: 'now', label: 'pointage.maintenant', color: T.green },
  { id: 'history', label: 'pointage.historique', color: T.blue },
  { id: 'stats', label: 'pointage.stats', color: T.purple },
] as const;

/** Who has come, who is still missing and who has gone home, class by class. */
export function PointageScreen() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const openScreen = useOpen();
  // The function is passed, not its result, so that the day can be worked out again while the
  // screen stays mounted, for instance when the app is opened the next morning.
  const today = useNow(localDay);
  const [view, setView] = useState<ClassView>('now');
  // Holds just the id, so that a reload of the classes cannot leave an outdated class object on
  // screen.
  const [chosen, setChosen] = useState<string>();
  const [choosing, setChoosing] = useState(false);
  const classes = useMyClasses();

  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <TabHeader title={t('pointage.title')}>
        <IconButton
          icon="qr-code-outline"
          label={t('pickup.retraitShort')}
          size={22}
          color={T.indigo}
          onPress={() => openScreen('/retrait')}
          style={styles.pickup}
        />
      </TabHeader>
      <View style={styles.views}>
        {VIEWS.map(({ id, label, color }) => (
          <Pressable
            key={id}
            accessibilityRole="button"
            accessibilityState={{ selected: id === view }}
            hitSlop={4}
            onPress={() => setView(id)}
            style={({ pressed }) => [
              styles.view,
              id === view && { backgroundColor: color },
              pressed && styles.pressed,
            ]}
          >
            <Text style={[styles.viewLabel, id === view && styles.chosen]}>{t(label)}</Text>
          </Pressable>
        ))}
      </View>

      <LoadStates load={classes} skeleton={<ClassBones />}>
        {(rows) => {
          // The first class stands in while nothing is chosen, and also when the chosen one is no
          // longer among the rows. With no classes at all this is undefined, hence the `open?.id`
          // below.
          const open = rows.find(({ id }) => id === chosen) ?? rows[0];
          return (
            <>
              <ClassViews
                key={open?.id}
                open={open}
                today={today}
                view={view}
                onChangeClass={() => setChoosing(true)}
                reloadClasses={classes.reload}
              />
              <BottomSheet
                visible={choosing}
                onClose={() => setChoosing(false)}
                title={t('pointage.choisirClasse')}
              >
                <LevelClassPicker
                  classes={rows}
                  selectedClassId={open?.id}
                  onSelect={(id, byLevel) => {
                    setChosen(id);
                    // A class that came with the choice of a level is shown at once, but the sheet
                    // stays open so that another class of that level can still be picked.
                    if (!byLevel) setChoosing(false);
                  }}
                />
              </BottomSheet>
            </>
          );
        }}
      </LoadStates>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  pickup: {
    width: 44,
    height: 44,
    borderRadius: 22,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  views: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingVertical: 10 },
  view: {
    minHeight: 38,
    paddingHorizontal: 16,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
  },
  viewLabel: { fontSize: 14, fontWeight: '600', color: T.secondary },
  chosen: { color: T.card },
});
