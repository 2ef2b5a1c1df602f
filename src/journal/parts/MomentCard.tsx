import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, IconTile } from '@/ui';

/** Leads to filming a Moment. */
export function MomentCard({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <AnimatedPress accessibilityRole="button" onPress={onPress} style={styles.card}>
      <IconTile icon="videocam-outline" color={T.pink} />
      <View style={styles.texts}>
        <Text style={styles.title}>{t('moments.short')}</Text>
        <Text style={styles.text}>{t('moments.journalCardSub')}</Text>
      </View>
      <Icon name="chevron-forward" size={18} color={T.g3} />
    </AnimatedPress>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 64,
    marginHorizontal: 16,
    marginTop: 10,
    paddingHorizontal: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
  text: { fontSize: 13, color: ink(T.placeholder) },
});
