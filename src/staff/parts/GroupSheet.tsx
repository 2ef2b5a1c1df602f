/*
 * A bottom sheet that lists a group's teachers and offers to remove or add one, and to edit or
 * delete the group. GroupSheet keeps visibility, closing and the title for itself and passes the
 * rest to Details, which draws the content. Nothing is changed here: the buttons call the caller's
 * handlers, and the list follows when a new group prop arrives.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Group } from '@/data/classes';
import { ink, S, T } from '@/theme/tokens';
import {
  Avatar,
  BottomSheet,
  Button,
  groupNameOf,
  IconButton,
  initialsOf,
  nameOf,
  Problem,
  RowTexts,
} from '@/ui';

import { GroupIcon } from './GroupCard';

type Props = {
  visible: boolean;
  /**
   * Needed even while the sheet is hidden, because the title is worked out from it on each render.
   * The caller has to keep some group in place during closing.
   */
  group: Group;
  color: string;
  onClose: () => void;
  /** An assignment is being changed. */
  busy: boolean;
  /**
   * Gets the teacher's id alone; the group is the one the caller passed in.
   */
  onRemove: (teacherId: string) => void;
  onAdd: () => void;
  onEdit: () => void;
  onDelete: () => void;
  problem: string | null;
};

/** A group's teachers, and what can be changed of it. */
export const GroupSheet = ({ visible, group, onClose, ...details }: Props) => (
  <BottomSheet visible={visible} onClose={onClose} title={groupNameOf(group)}>
    <Details group={group} {...details} />
  </BottomSheet>
);

/**
 * Derived from Props, so a new handler added there reaches Details through the rest spread without
 * being listed twice.
 */
type DetailsProps = Omit<Props, 'visible' | 'onClose'>;

function Details({ group, color, busy, onRemove, onAdd, onEdit, onDelete, problem }: DetailsProps) {
  const { t } = useTranslation();
  // is_empty is read from the group and not worked out from student_count or teachers. It alone
  // decides whether the delete button is drawn, so a group that is not empty offers no way to
  // delete it from here.
  const { level_name, student_count, capacity, teachers, is_empty } = group;
  // Glued to the translated count: a capacity of 20 adds ' / 20' after the number of children.
  // Null or 0 adds nothing, so no limit of zero is ever shown.
  const places = capacity ? ` / ${capacity}` : '';
  // While busy, the remove buttons, edit and delete are disabled, so none of them can start a
  // second change on top of the running one.
  return (
    <>
      <View style={styles.head}>
        <GroupIcon color={color} />
        <RowTexts
          title={level_name}
          detail={t('enfant.nEnfants', { count: student_count }) + places}
        />
      </View>
      {teachers.length === 0 && <Text style={styles.nobody}>{t('home.pasEducatrice')}</Text>}
      {teachers.map((teacher) => {
        // Used for the row and again in the button's label, so that a screen reader can tell one
        // remove button from the next.
        const name = nameOf(teacher);
        return (
          <View key={teacher.id} style={styles.teacher}>
            <Avatar uri={teacher.avatar_url} initials={initialsOf(teacher)} />
            <Text style={styles.name}>{name}</Text>
            <IconButton
              icon="remove-circle"
              label={`${t('common.delete')} ${name}`}
              size={26}
              color={T.red}
              disabled={busy}
              onPress={() => onRemove(teacher.id)}
            />
          </View>
        );
      })}
      <Problem text={problem} />
      <Button
        icon="person-add-outline"
        label={t('home.ajouterEducateur')}
        onPress={onAdd}
        style={styles.add}
      />
      <View style={styles.buttons}>
        <Button
          icon="create-outline"
          label={t('enfant.modifier')}
          color={T.orange}
          disabled={busy}
          onPress={onEdit}
          style={styles.button}
        />
        {is_empty && (
          <Button
            icon="trash-outline"
            label={t('common.delete')}
            color={T.red}
            disabled={busy}
            onPress={onDelete}
            style={styles.button}
          />
        )}
      </View>
    </>
  );
}

/**
 * Both lower buttons have flex 1: they share the row equally, and edit takes the full width when
 * delete is absent.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 10 },
  nobody: { paddingVertical: 14, fontSize: 15, fontStyle: 'italic', color: ink(T.placeholder) },
  teacher: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 58,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  name: { flex: 1, fontSize: 16, color: T.label },
  add: { marginTop: 18 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 10 },
  button: { flex: 1 },
});
