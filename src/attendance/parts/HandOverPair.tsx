/*
 * Puts the child and the person allowed to collect them on two equal cards, each with a picture, a
 * name and an optional line for class or relation. Both pictures get the same size, worked out
 * from the window's width.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import type { ActiveAuthorization } from '@/data/pickups';
import { R, T } from '@/theme/tokens';
import { Avatar, initialsOf, nameOf } from '@/ui';

import { PersonPicture } from './PersonPicture';

/** Who leaves with whom, as large as the screen allows. */
export function HandOverPair({ authorization }: { authorization: ActiveAuthorization }) {
  const { width } = useWindowDimensions();
  const { student, authorized_name, authorized_relation } = authorization;
  // Takes off the screen's padding at both sides and the gap between the cards, 16 each, then the
  // card's own padding of 8 at each side. A width of 390 gives 155; from 480 on, the limit of 200
  // holds. Change those paddings and this must follow.
  const size = Math.min(200, (width - 3 * 16) / 2 - 2 * 8);
  return (
    <View style={styles.pair}>
      <Person
        picture={
          <Avatar
            uri={student.photo_url}
            initials={initialsOf(student)}
            size={size}
            color={T.green}
            borderRadius={R.cell}
          />
        }
        name={nameOf(student)}
        line={student.class?.name}
      />
      <Person
        picture={<PersonPicture whole person={authorization} size={size} />}
        name={authorized_name}
        line={authorized_relation}
      />
    </View>
  );
}

type PersonProps = { picture: ReactNode; name: string; line: string | null | undefined };

/**
 * The double negation turns an empty line into false; React Native accepts strings only inside a
 * Text.
 */
const Person = ({ picture, name, line }: PersonProps) => (
  <View style={styles.person}>
    {picture}
    <Text maxFontSizeMultiplier={1} style={styles.name}>
      {name}
    </Text>
    {!!line && <Text style={styles.line}>{line}</Text>}
  </View>
);

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', gap: 16 },
  person: {
    flex: 1,
    alignItems: 'center',
    gap: 4,
    padding: 8,
    paddingBottom: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  name: { marginTop: 6, fontSize: 20, fontWeight: '700', textAlign: 'center', color: T.label },
  line: { fontSize: 15, textAlign: 'center', color: T.secondary },
});
