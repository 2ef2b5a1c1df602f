/*
 * Shows the parent's side menu as a panel that slides in over a dimmed page. A press on an entry
 * goes through run, which stores the action in useDrawer and calls onClose; the owner then sets
 * visible to false, and that starts the slide out. When the closing timer ends, the layer is
 * hidden and the stored action runs. A press on the scrim only closes and stores no action of its
 * own.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { selectedKid, useParentKids } from '@/children/parentKids';
import { isRTL } from '@/device/direction';
import { inLine } from '@/i18n/leftToRight';
import { useSideInset } from '@/theme/insets';
import { R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  Cell,
  Icon,
  type IconName,
  Layer,
  RowTexts,
  Sec,
  useOpened,
} from '@/ui';

export type MenuEntry = {
  key: string;
  icon: IconName;
  color: string;
  label: string;
  /**
   * Called once the menu has gone, not at the moment of the press.
   */
  onPress: () => void;
};

type Props = {
  visible: boolean;
  onClose: () => void;
  user: { fullName: string; avatarUrl?: string | null; initials: string };
  onOpenProfile: () => void;
  shortcuts: readonly MenuEntry[];
  school: readonly MenuEntry[];
  onOpenSettings: () => void;
};

const OPEN_MS = 280;
/**
 * Both the length of the slide out and the delay before the layer is hidden. A shorter delay would
 * cut the slide off.
 */
const CLOSE_MS = 220;

/**
 * Takes 84% of the window up to 340: a window of 400 gives 336, and from 405 on the limit holds.
 */
export const drawerWidth = (window: number) => Math.min(340, Math.round(window * 0.84));

/** The parent's menu at the side. What is chosen runs once the menu has gone. */
export function ParentMenuDrawer({
  visible,
  onClose,
  user,
  onOpenProfile,
  shortcuts,
  school,
  onOpenSettings,
}: Props) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  const side = useSideInset();
  // The side inset is added here and taken up again by paddingStart, so the content keeps the full
  // drawer width.
  const width = side + drawerWidth(useWindowDimensions().width);
  const { shown, choose, panel, scrim } = useDrawer(visible, width);
  // Bookings and permits are for this child.
  const ofWhom = useParentKids((state) => state.kids.length > 1 && selectedKid(state)?.first_name);
  // The action is stored first and the closing asked for second. A further press during the slide
  // out replaces the stored action.
  const run = (action: () => void) => () => {
    choose(action);
    onClose();
  };

  return (
    <Layer
      transparent
      animationType="none"
      aria-label={t('parentMenu.menu')}
      visible={useOpened(shown)}
      onRequestClose={onClose}
    >
      <Animated.View style={[styles.scrim, scrim]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('common.close')}
          onPress={onClose}
          style={styles.fill}
        />
      </Animated.View>
      <Animated.View
        style={[
          styles.panel,
          {
            width,
            paddingTop: insets.top + 12,
            paddingBottom: insets.bottom + 12,
            paddingStart: side,
          },
          panel,
        ]}
      >
        <ScrollView showsVerticalScrollIndicator={false} style={styles.fill}>
          <AnimatedPress
            accessibilityRole="button"
            accessibilityLabel={t('profil.monProfil')}
            onPress={run(onOpenProfile)}
            style={styles.profile}
          >
            <Avatar
              uri={user.avatarUrl}
              initials={user.initials}
              size={46}
              borderRadius={23}
              color={T.indigo}
            />
            <RowTexts
              oneLine
              title={user.fullName}
              detail={t('parentMenu.voirMonProfil')}
              size={17}
            />
            <Icon name="chevron-forward" size={15} color={T.g3} />
          </AnimatedPress>
          <Group title={inLine(t('parentMenu.raccourcis'), ofWhom)} entries={shortcuts} run={run} />
          <Group title={t('parentMenu.ecole')} entries={school} run={run} />
        </ScrollView>
        <Sec style={styles.settings}>
          <Cell
            last
            icon="settings-outline"
            iconColor={T.g}
            title={t('profil.parametres')}
            onPress={run(onOpenSettings)}
          />
        </Sec>
      </Animated.View>
    </Layer>
  );
}

/** Slides the panel in and out, and runs the last choice after it has gone. */
function useDrawer(visible: boolean, width: number) {
  // Outlasts visible: it turns true as soon as the menu opens, but false only after the slide out,
  // which keeps the layer up while the panel moves.
  const [shown, setShown] = useState(visible);
  // Set while rendering, so React renders again at once with the layer shown. The check on shown
  // keeps this from looping.
  if (visible && !shown) setShown(true);

  // A ref, because storing a choice needs no render and the timeout must read the latest one.
  const chosen = useRef<(() => void) | null>(null);
  // From 0, beyond the edge, to 1, in its place.
  const place = useSharedValue(0);
  const shade = useSharedValue(0);
  useEffect(() => {
    if (visible) {
      // Reopening before the slide out has ended drops the choice that was still waiting.
      chosen.current = null;
      place.set(withTiming(1, { duration: OPEN_MS, easing: Easing.bezier(0.32, 0.72, 0, 1) }));
      shade.set(withTiming(1, { duration: OPEN_MS, easing: Easing.out(Easing.quad) }));
      return;
    }
    place.set(withTiming(0, { duration: CLOSE_MS, easing: Easing.in(Easing.quad) }));
    shade.set(withTiming(0, { duration: CLOSE_MS }));
    // This also runs when the drawer mounts closed; it then finds no choice and changes nothing.
    const gone = setTimeout(() => {
      setShown(false);
      const act = chosen.current;
      // Emptied before the action runs, so that one choice can't run twice.
      chosen.current = null;
      act?.();
    }, CLOSE_MS);
    // Stops the timeout when the menu is reopened or unmounted; otherwise it would hide a menu
    // that has just been opened again.
    return () => clearTimeout(gone);
  }, [visible, place, shade]);

  // The panel waits one full width outside its edge. For a width of 340 read left to right, place
  // 0 shifts it by -340, 0.5 by -170 and 1 by nothing. Right to left it hangs at the other edge,
  // so the sign turns.
  const beyond = isRTL ? width : -width;
  return {
    shown,
    choose: (action: () => void) => {
      chosen.current = action;
    },
    panel: useAnimatedStyle(() => ({ transform: [{ translateX: beyond * (1 - place.get()) }] })),
    scrim: useAnimatedStyle(() => ({ opacity: shade.get() })),
  };
}

type GroupProps = {
  title: string;
  entries: readonly MenuEntry[];
  /**
   * Wraps an entry's action into a press handler that stores it and closes the menu.
   */
  run: (action: () => void) => () => void;
};

/**
 * Without entries the title is left out too, so no empty section appears.
 */
const Group = ({ title, entries, run }: GroupProps) =>
  entries.length > 0 && (
    <Sec title={title}>
      {entries.map(({ key, icon, color, label, onPress }, index) => (
        <Cell
          key={key}
          icon={icon}
          iconColor={color}
          title={label}
          last={index === entries.length - 1}
          onPress={run(onPress)}
        />
      ))}
    </Sec>
  );

/**
 * The panel's start edge follows the reading direction, in step with the sign chosen in useDrawer.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.32)' },
  panel: { position: 'absolute', start: 0, top: 0, bottom: 0, backgroundColor: T.bg },
  profile: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 20,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  settings: { marginTop: 8, marginBottom: 0 },
});
