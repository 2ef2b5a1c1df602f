import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Avatar, initialsOf, nameOf } from '@/ui';

import type { ChildToBook } from '../childToBook';

/** Heads a sheet that books for a child. */
export const BookedChild = ({ child, note }: { child: ChildToBook; note: string }) => (
  <View style={styles.row}>
    <Avatar uri={child.photo_url} initials={initialsOf(child)} size={44} borderRadius={14} />
    <View style={styles.texts}>
      <Text style={styles.name}>{nameOf(child)}</Text>
      <Text style={styles.note}>{note}</Text>
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 12 },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 17, fontWeight: '600', color: T.label },
  note: { fontSize: 14, lineHeight: 20, color: T.secondary },
});
