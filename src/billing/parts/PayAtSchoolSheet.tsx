/*
 * Shows a short notice in a bottom sheet, with an icon, a message and one button to acknowledge
 * it. It records nothing: the button and the sheet's own closing both call onClose, and the caller
 * then has to turn visible off.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';
import { BottomSheet, Button, Icon } from '@/ui';

type Props = { visible: boolean; onClose: () => void };

/** For parents of a school that takes no declarations. */
export function PayAtSchoolSheet({ visible, onClose }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('home.reglementEcoleTitre')}>
      <View style={styles.tile}>
        <Icon name="business-outline" size={32} color={T.blue} />
      </View>
      <Text style={styles.text}>{t('home.reglementEcoleMsg')}</Text>
      <Button label={t('home.jaiCompris')} onPress={onClose} />
    </BottomSheet>
  );
}

/**
 * The text has no flex or fixed height, so a longer translation makes the sheet taller instead of
 * being cut.
 */
const styles = StyleSheet.create({
  tile: {
    alignSelf: 'center',
    width: 68,
    height: 68,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${T.blue}10`,
  },
  text: {
    marginVertical: 18,
    fontSize: 15,
    lineHeight: 22,
    textAlign: 'center',
    color: T.secondary,
  },
});
