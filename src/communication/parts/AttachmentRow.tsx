/*
 * Draws one attachment as a row with a tile for its kind, its name and up to two actions. The
 * callbacks decide what appears: onPress makes the row a button with extension and download icon,
 * onRemove adds a delete button. The two are independent, and with neither the row only shows the
 * file.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Icon, IconButton, IconTile, takingOut } from '@/ui';

import { attachmentKind } from '../announcement';

type Props = {
  name: string;
  /** Opens it. */
  onPress?: () => void;
  /**
   * Takes it off again; the button appears only when this is given.
   */
  onRemove?: () => void;
};

/** A file that goes with an announcement. */
export function AttachmentRow({ name, onPress, onRemove }: Props) {
  const { t } = useTranslation();
  const { extension, icon, color } = attachmentKind(name);
  // Without onPress the row is disabled and has no button role, while the nested delete button
  // still takes its own presses. The name is cut in the middle, so its ending stays readable.
  return (
    <Pressable
      accessibilityRole={onPress && 'button'}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <IconTile icon={icon} color={color} />
      <View style={styles.texts}>
        <Text numberOfLines={1} ellipsizeMode="middle" style={styles.name}>
          {name}
        </Text>
        {onPress && <Text style={styles.extension}>{extension.toUpperCase()}</Text>}
      </View>
      {onPress && <Icon name="download-outline" size={20} color={T.blue} />}
      {onRemove && (
        <IconButton
          icon="close-circle"
          label={`${t('common.delete')} ${name}`}
          color={T.red}
          onPress={takingOut(onRemove)}
        />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 1 },
  name: { fontSize: 15, fontWeight: '500', color: T.label },
  extension: { fontSize: 12, color: ink(T.placeholder) },
});
