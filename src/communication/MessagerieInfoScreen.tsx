/*
 * Shows a card about one person: picture, name and role, then the classes and children that come
 * with it. The user id from the route and the signed-in person's id and role together decide which
 * card is fetched. LoadScroll takes the load and a function that draws the card from its data.
 * Tapping a child opens that child's own screen.
 */
import { useLocalSearchParams } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchContactCard } from '@/data/contacts';
import { useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  Avatar,
  Cell,
  LoadScroll,
  ScreenHeader,
  Sec,
  SkeletonSec,
  useLoad,
  useOpen,
  nameOf,
} from '@/ui';

import { useFaces } from './people';

/** The other person of a conversation, and what the two have to do with each other. */
export function MessagerieInfoScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Only the id is read; the name and picture come from the fetched card.
  const { userId } = useLocalSearchParams<{ userId: string }>();
  // The id and the role are selected as two plain strings rather than as one object. They are
  // dependencies of the load below, where strings compare by value, while an object built at each
  // render would count as changed every time.
  const id = useAuth(({ profile }) => profile?.id ?? '');
  const role_name = useAuth(({ profile }) => profile?.role_name ?? '');
  const faceOf = useFaces();
  // The card depends on who is looking as well as on whom, hence the three dependencies.
  const card = useLoad(() => fetchContactCard(userId, { id, role_name }), [userId, id, role_name]);

  // Sections without entries are left out along with their titles. Class names serve as React
  // keys, so they need to be distinct within a card; children are keyed by id. Class rows have no
  // onPress and so hide the chevron, while child rows lead on to '/enfant'. In both lists last is
  // index === length - 1: of 3 entries, the one at index 2.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('messagerie.infoTitle')} />
      <LoadScroll load={card} skeleton={<SkeletonSec cells={4} />}>
        {({ person, classes, children }) => {
          const face = faceOf(person);
          return (
            <>
              <View style={styles.head}>
                <Avatar uri={face.uri} initials={face.initials} fit={face.fit} size={100} />
                <Text accessibilityRole="header" style={styles.name}>
                  {face.name}
                </Text>
                {!!face.role && <Text style={styles.role}>{face.role}</Text>}
              </View>
              {classes.length > 0 && (
                <Sec title={t('messagerie.classes')}>
                  {classes.map((name, index) => (
                    <Cell
                      key={name}
                      icon="school-outline"
                      iconColor={T.indigo}
                      title={name}
                      chevron={false}
                      last={index === classes.length - 1}
                    />
                  ))}
                </Sec>
              )}
              {children.length > 0 && (
                <Sec title={t('messagerie.enfantsConcernes')}>
                  {children.map((child, index) => (
                    <Cell
                      key={child.id}
                      icon="happy-outline"
                      iconColor={T.orange}
                      title={nameOf(child)}
                      subtitle={child.class_name}
                      last={index === children.length - 1}
                      onPress={() => openScreen({ pathname: '/enfant', params: { id: child.id } })}
                    />
                  ))}
                </Sec>
              )}
            </>
          );
        }}
      </LoadScroll>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { alignItems: 'center', gap: 4, paddingHorizontal: 24, paddingTop: 8, paddingBottom: 28 },
  name: { marginTop: 10, fontSize: 22, fontWeight: '700', textAlign: 'center', color: T.label },
  role: { fontSize: 15, color: ink(T.placeholder) },
});
