/*
 * Shows a bottom sheet that confirms a result: a badge with a name, any extra content, then a row
 * of buttons. The badge starts to bounce in after 200 ms and the name to fade in after 400 ms, and
 * both finish at 700 ms. `SuccessHead` can also be used without the sheet.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { BounceIn, FadeIn } from 'react-native-reanimated';

import { ink, T } from '@/theme/tokens';

import { BottomSheet } from './BottomSheet';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';

export type SuccessAction = {
  /**
   * Also the button's React key, so labels within one sheet must differ.
   */
  label: string;
  onPress: () => void;
  variant?: 'primary' | 'secondary';
  /**
   * Counts only for a primary button; a secondary one takes the neutral colours.
   */
  color?: string;
  loading?: boolean;
};

type Props = Outcome & {
  visible: boolean;
  /**
   * Handed to the sheet alone. An action that should close it has to do so in its own `onPress`.
   */
  onClose: () => void;
  title?: string;
  children?: ReactNode;
  actions: SuccessAction[];
};

/** Tells what was created or saved, and offers the next steps. */
export const SuccessSheet = ({ visible, onClose, title, children, actions, ...outcome }: Props) => (
  <BottomSheet visible={visible} onClose={onClose} title={title}>
    <SuccessHead {...outcome} />
    {children}
    <View style={styles.buttons}>
      {actions.map(({ label, onPress, variant, color = T.green, loading }) => {
        // A single action is drawn as primary whatever its variant. With two or more, those
        // without a variant look secondary.
        const primary = variant === 'primary' || actions.length === 1;
        return (
          <Button
            key={label}
            label={label}
            color={primary ? color : T.bg}
            textColor={primary ? T.card : T.placeholder}
            loading={loading}
            onPress={onPress}
            style={styles.button}
          />
        );
      })}
    </View>
  </BottomSheet>
);

/**
 * What `SuccessSheet` does not take by name is collected and passed on to `SuccessHead`, so a
 * field added here reaches the head without a change to the sheet.
 */
type Outcome = { icon?: IconName; iconColor?: string; name: string; subtitle?: string };

/** The badge that bounces in over what was done. */
export const SuccessHead = ({
  icon = 'checkmark-circle',
  iconColor = T.green,
  name,
  subtitle,
}: Outcome) => (
  <View style={styles.head}>
    <Animated.View
      entering={BounceIn.delay(200).duration(500)}
      style={[styles.badge, { backgroundColor: `${iconColor}10` }]}
    >
      <Icon name={icon} size={40} color={iconColor} />
    </Animated.View>
    <Animated.Text entering={FadeIn.delay(400).duration(300)} style={styles.name}>
      {name}
    </Animated.Text>
    {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
  </View>
);

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 6, paddingTop: 8 },
  badge: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 6,
  },
  name: { fontSize: 18, fontWeight: '700', color: T.label, textAlign: 'center' },
  subtitle: { fontSize: 14, color: ink(T.placeholder), textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 22 },
  button: { flex: 1 },
});
