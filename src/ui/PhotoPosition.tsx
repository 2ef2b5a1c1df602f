import { StyleSheet, Text } from 'react-native';

import { T } from '@/theme/tokens';

/** Over the corner of a photo: which one of several it is, "2 / 3". */
export const PhotoPosition = ({ children }: { children: string }) => (
  <Text style={styles.position}>{children}</Text>
);

const styles = StyleSheet.create({
  position: {
    position: 'absolute',
    top: 10,
    end: 10,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 13,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
    color: T.card,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
});
