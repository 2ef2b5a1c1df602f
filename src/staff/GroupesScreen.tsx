/*
 * Lists a school's groups and lets the user create, edit and delete them and assign their
 * teachers, in sheets over the list. `sheet` says which one is open and `chosen` holds only the id
 * of the group it is about. The group itself is looked up in the loaded list at each render, so a
 * reload also refreshes an open sheet. The four actions share one `useOneAction`, so they share
 * `running` and `problem` too.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import {
  addTeacherToGroup,
  createGroup,
  deleteGroup,
  fetchGroups,
  fetchPELevels,
  type Group,
  removeTeacherFromGroup,
  updateGroup,
} from '@/data/classes';
import { mapped } from '@/data/result';
import { fetchRow } from '@/data/saveTyped';
import { fetchStaff } from '@/data/staff';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  ConfirmSheet,
  EmptyState,
  groupNameOf,
  Icon,
  LoadList,
  ScreenHeader,
  showToast,
  SkeletonSec,
  useLoad,
  useOneAction,
  useRowForm,
} from '@/ui';

import { formOf, type GroupForm, NEW_GROUP, newPlaces, readPlaces } from './groupForm';
import { isClassRole } from './members';
import { GroupCard } from './parts/GroupCard';
import { GroupFormSheet } from './parts/GroupFormSheet';
import { GroupSheet } from './parts/GroupSheet';
import { TeacherPicker } from './parts/TeacherPicker';

const COLORS = [T.blue, T.indigo, T.purple, T.teal, T.green, T.orange, T.pink];

/**
 * 'edit' and 'delete' lie over the sheet of the group, which stays visible beneath them, while
 * 'teachers' takes its place. Closing any of these three leads back to 'group'.
 */
type Sheet = 'new' | 'group' | 'teachers' | 'edit' | 'delete';

/** The school's groups of children, and who looks after each. */
export function GroupesScreen() {
  const { t } = useTranslation();
  const load = useLoad(
    () => ({
      groups: fetchGroups(getSchoolId()),
      levels: fetchPELevels(getSchoolId()),
      staff: fetchStaff(getSchoolId()),
    }),
    [],
  );
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const [chosen, setChosen] = useState<string | null>(null);
  const [newGroup, setNewGroup] = useState(NEW_GROUP);
  const edited = useRowForm(NEW_GROUP);
  const [problem, setProblem] = useState<string | null>(null);
  // Reloads after a refusal too, since that may come from a colleague's change which this list
  // does not show yet.
  const { running, run } = useOneAction({
    reload: load.reload,
    reloadAlways: true,
    tell: setProblem,
  });

  const { groups = [], levels = [], staff = [] } = load.data ?? {};
  // This is -1 when no group is chosen or the chosen one is gone. `groups[-1]` is undefined, and
  // the sheets of a group are then not rendered.
  const position = groups.findIndex(({ id }) => id === chosen);
  const group = groups[position];
  // Its sheets went with a group that a colleague has deleted meanwhile.
  const untold = sheet !== null && sheet !== 'new' && !group ? problem : null;
  // The failure and the reload without the group may come in either order: the toast is shown once
  // both are there, and again only for a different text.
  useEffect(() => {
    if (untold) showToast(untold, 'error');
  }, [untold]);
  // Colours go by place in the list and start over after the seventh: index 8 gives 8 % 7 = 1,
  // indigo. A group can therefore change colour when the list changes.
  const colorAt = (index: number) => COLORS[index % COLORS.length]!;
  const active = staff.filter(({ status }) => status === 'actif');
  const teachers = active.filter(({ roles }) => isClassRole(roles.name));
  // A group may still name a teacher who is no longer active; the cards leave such a teacher out.
  const isActive = (teacher: Group['teachers'][number]) =>
    active.some(({ id }) => id === teacher.id);

  // Each change of sheet goes through here and clears the problem, so that the failure of one
  // sheet is not shown in the next.
  const show = (next: Sheet | null) => {
    setProblem(null);
    setSheet(next);
  };
  const open = ({ id }: Group) => {
    setChosen(id);
    show('group');
  };
  const begin = () => {
    // The first level is filled in only where none is set, so a draft that was closed without
    // saving comes back as it was left. Without levels it stays null.
    setNewGroup((now) => ({ ...now, level_id: now.level_id ?? levels[0]?.id ?? null }));
    show('new');
  };
  const edit = (group: Group) => {
    edited.fill(formOf(group), group);
    show('edit');
  };

  const create = ({ level_id, name, capacity }: GroupForm) =>
    run(
      'create',
      (idOf) =>
        createGroup({
          id: idOf(),
          school_id: getSchoolId(),
          level_id: level_id!,
          name: name.trim(),
          capacity: newPlaces(capacity),
        }),
      {
        success: t('home.groupeCree'),
        done: () => {
          show(null);
          // Puts the form back to its start except for the places, so that several groups of one
          // size can be entered in a row.
          setNewGroup((now) => ({ ...NEW_GROUP, capacity: now.capacity }));
        },
      },
    );

  // `store` gets a read of the stored row, turned into the same kind of form that `fill` was
  // given, and a write that takes the form to be saved. Only the name and the places are written:
  // the level of an existing group is not changed here.
  const save = ({ id }: Group) =>
    run(
      'edit',
      () =>
        edited.store(mapped(fetchRow('classes', id), formOf), ({ name, capacity }) =>
          updateGroup(id, { name: name.trim(), capacity: readPlaces(capacity) }),
        ),
      { success: t('home.groupeModifie'), done: () => show(null) },
    );

  const toggle = ({ id, teachers: own }: Group, teacher: string) => {
    // Whether to add or to remove is read from the group as drawn, so one function serves both the
    // group's sheet and the picker. With teachers a and b in the group, b is removed and c is
    // added. No sheet is closed, so several can be changed in turn.
    const assigned = own.some((one) => one.id === teacher);
    const change = assigned ? removeTeacherFromGroup : addTeacherToGroup;
    run('assign', () => change(getSchoolId(), id, teacher), {
      success: t(assigned ? 'home.educatriceRetiree' : 'home.educatriceAffectee'),
    });
  };

  const remove = ({ id }: Group) => {
    // Closes the confirmation before the call. It has no place for a problem, so a refusal is told
    // on the group's sheet, which only a success closes.
    show('group');
    run<unknown>('delete', () => deleteGroup(id), {
      success: t('common.delete'),
      done: () => show(null),
    });
  };

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.groupes')} />
      <LoadList
        load={load}
        data={load.data && groups}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => (
          <GroupCard
            group={item}
            teachers={item.teachers.filter(isActive)}
            color={colorAt(index)}
            onPress={() => open(item)}
          />
        )}
        skeleton={<SkeletonSec cells={4} />}
        empty={<EmptyState icon="people-outline" title={t('home.aucunGroupe')} />}
        ListHeaderComponent={
          load.data && (
            <AnimatedPress
              accessibilityRole="button"
              accessibilityLabel={t('home.nouveauGroupe')}
              onPress={begin}
              style={styles.add}
            >
              <Icon name="add-circle" size={24} color={T.indigo} />
              <Text style={styles.addLabel}>{t('home.nouveauGroupe')}</Text>
              <Icon name="chevron-forward" size={18} color={T.g3} />
            </AnimatedPress>
          )
        }
      />
      <GroupFormSheet
        visible={sheet === 'new'}
        onClose={() => show(null)}
        levels={levels}
        form={newGroup}
        onChange={(part) => setNewGroup((now) => ({ ...now, ...part }))}
        saving={running === 'create'}
        problem={problem}
        onSave={() => create(newGroup)}
      />
      {group && (
        <>
          <GroupSheet
            visible={sheet === 'group' || sheet === 'edit' || sheet === 'delete'}
            group={group}
            color={colorAt(position)}
            // Closed meanwhile, it could not tell a refusal.
            onClose={() => running === null && show(null)}
            busy={running !== null}
            problem={sheet === 'group' ? problem : null}
            onRemove={(teacher) => toggle(group, teacher)}
            onAdd={() => show('teachers')}
            onEdit={() => edit(group)}
            onDelete={() => show('delete')}
          />
          <TeacherPicker
            visible={sheet === 'teachers'}
            onClose={() => show('group')}
            group={group}
            groups={groups}
            teachers={teachers}
            busy={running !== null}
            problem={problem}
            onToggle={(teacher) => toggle(group, teacher)}
          />
          <GroupFormSheet
            visible={sheet === 'edit'}
            onClose={() => show('group')}
            form={edited.form}
            onChange={edited.change}
            saving={running === 'edit'}
            problem={problem}
            onSave={() => save(group)}
          />
          <ConfirmSheet
            visible={sheet === 'delete'}
            onClose={() => show('group')}
            message={t('common.question', {
              question: `${t('common.delete')} "${groupNameOf(group)}"`,
            })}
            confirmLabel={t('common.delete')}
            onConfirm={() => remove(group)}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    marginHorizontal: 16,
    marginBottom: 16,
    paddingHorizontal: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  addLabel: { flex: 1, fontSize: 17, fontWeight: '600', color: ink(T.indigo) },
});
