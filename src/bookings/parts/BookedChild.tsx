/*
 * Puts a child's photo or initials beside the name and a note; the caller words the note, so the
 * row depends on nothing about the kind of booking.
 */
import { StyleSheet, View } from 'react-native';

import { Avatar, initialsOf, nameOf, RowTexts } from '@/ui';

import type { ChildToBook } from '../childToBook';

/** Heads a sheet that books for a child. */
export const BookedChild = ({ child, note }: { child: ChildToBook; note: string }) => (
  <View style={styles.row}>
    <Avatar uri={child.photo_url} initials={initialsOf(child)} size={44} borderRadius={14} />
    <RowTexts title={nameOf(child)} detail={note} size={17} />
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 12 },
});
