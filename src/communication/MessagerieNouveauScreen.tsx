/*
 * Lets the signed-in person pick somebody to write to, from contacts grouped by kind. The contacts
 * are loaded once for a role and its switches, then turned into faces, then filtered by the search
 * into one flat list of headings and people. Each of these steps is memoized on the one before, so
 * typing repeats only the last. Choosing a person replaces this screen with the chat.
 */
import { useRouter } from 'expo-router';
import { memo, useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { type ContactSection, fetchMessagingContacts } from '@/data/contacts';
import { fold } from '@/i18n/fold';
import { getSchoolId, getUserId, useAuth } from '@/session/useAuth';
import { F, ink, T } from '@/theme/tokens';
import {
  Avatar,
  EmptyState,
  Icon,
  LoadList,
  ScreenHeader,
  SearchField,
  SkeletonSec,
  useLoad,
} from '@/ui';

import { RowSeparator } from './parts/ConversationRow';
import { type Face, useFaces } from './people';

/**
 * Derived from the section type, so it follows any change made there.
 */
type Contact = ContactSection['contacts'][number];

/**
 * The keys are the group keys that come with the contacts, which also stand in the flat list as
 * headings. A new kind of group needs its title here.
 */
const GROUPS = {
  director: 'messagerie.grpDirection',
  teacher: 'messagerie.grpEnseignants',
  parent: 'messagerie.grpParents',
} as const;

/** Whom the signed-in person may write to. */
export function MessagerieNouveauScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const role = useAuth(({ profile }) => profile?.role_name ?? '');
  // Taken apart into two values, so that the load below depends on the switches themselves and not
  // on the object that holds them.
  const { parentToDirector, parentToTeacher } = useAuth(({ msgConfig }) => msgConfig);
  const faceOf = useFaces();
  const [search, setSearch] = useState('');
  const groups = useLoad(
    async () =>
      fetchMessagingContacts(getSchoolId(), getUserId(), role, {
        parentToDirector,
        parentToTeacher,
      }),
    [role, parentToDirector, parentToTeacher],
  );

  // Apart from the search, so that a letter typed there draws no row anew.
  const people = useMemo(
    () =>
      groups.data?.map(({ key, contacts }) => ({
        key,
        faces: contacts.map((contact) => ({
          contact,
          face: faceOf({ ...contact, role_name: contact.role }),
        })),
      })),
    [groups.data, faceOf],
  );
  // Stays undefined until the contacts are there, which keeps "not loaded" distinct from "nobody
  // found".
  const rows = useMemo(() => {
    const wanted = fold(search.trim());
    return people?.flatMap(({ key, faces }) => {
      // Both sides are folded before comparing, and a match in either the name or the subtitle is
      // enough.
      const found = faces.filter(
        ({ contact, face }) =>
          fold(face.name).includes(wanted) || fold(contact.subtitle).includes(wanted),
      );
      // Counted among the people found, not the whole group: if 2 of 3 match, the index of the
      // last is 1.
      const last = found.length - 1;
      // A group without matches loses its heading too. One director, no teacher and two parents
      // found give: 'director', a person with last true, 'parent', a person with last false, a
      // person with last true.
      return found.length > 0
        ? [key, ...found.map((one, index) => ({ ...one, last: index === last }))]
        : [];
    });
  }, [people, search]);

  // replace, not push, so going back from the chat skips this picker.
  const write = useCallback(
    (contact: Contact, face: Face) =>
      router.replace({
        pathname: '/messagerie-chat',
        params: {
          recipientId: contact.id,
          recipientName: face.name,
          recipientAvatar: face.uri ?? '',
          recipientRole: contact.role,
        },
      }),
    [router],
  );

  // A string in rows is a heading, anything else a person; the keys and the drawing both rely on
  // that. The list gets no separator component, since that would also draw lines around headings.
  // The search field shows during loading as well and goes away only on an error.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('messagerie.newTitle')} />
      {groups.error === null && (
        <SearchField
          placeholder={t('common.search')}
          value={search}
          onChangeText={setSearch}
          boxStyle={styles.search}
        />
      )}
      <LoadList
        load={groups}
        data={rows}
        keyExtractor={(row) => (typeof row === 'string' ? row : row.contact.id)}
        renderItem={({ item }) =>
          typeof item === 'string' ? (
            <Text accessibilityRole="header" style={F.sectionTitle}>
              {t(GROUPS[item])}
            </Text>
          ) : (
            <ContactRow {...item} onPress={write} />
          )
        }
        contentContainerStyle={styles.list}
        skeleton={<SkeletonSec cells={5} />}
        empty={
          <EmptyState
            icon="chatbubbles-outline"
            title={t('messagerie.newEmptyTitle')}
            subtitle={t('messagerie.newEmptySubtitle')}
          />
        }
      />
    </View>
  );
}

type RowProps = {
  contact: Contact;
  face: Face;
  /**
   * Last within its group, not within the whole list; such a row draws no line below itself.
   */
  last: boolean;
  onPress: (contact: Contact, face: Face) => void;
};

/**
 * memo pays off because the contact and face objects survive a search unchanged and write is
 * stable. A row is drawn anew when its last flag flips, though, as when the people below it are
 * filtered out.
 */
const ContactRow = memo(function ContactRow({ contact, face, last, onPress }: RowProps) {
  return (
    <>
      <Pressable
        accessibilityRole="button"
        onPress={() => onPress(contact, face)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <Avatar uri={face.uri} initials={face.initials} fit={face.fit} size={46} />
        <View style={styles.texts}>
          <Text style={styles.name}>{face.name}</Text>
          {!!contact.subtitle && <Text style={styles.subtitle}>{contact.subtitle}</Text>}
        </View>
        <Icon name="chevron-forward" size={16} color={T.g3} />
      </Pressable>
      {!last && <RowSeparator />}
    </>
  );
});

/**
 * pressed follows row in the style array, so its backgroundColor replaces the card colour while a
 * finger is down.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  search: { marginHorizontal: 16, marginTop: 16 },
  list: { paddingTop: 0, paddingBottom: 24 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: T.card,
  },
  pressed: { backgroundColor: T.g5 },
  texts: { flex: 1, gap: 1 },
  name: { fontSize: 16, fontWeight: '500', color: T.label },
  subtitle: { fontSize: 13, color: ink(T.placeholder) },
});
