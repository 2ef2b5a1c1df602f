import { useTranslation } from 'react-i18next';
import type { StyleProp, TextStyle } from 'react-native';

import { FieldNote } from '@/ui';

import { mad, readPrice } from './amounts';

type Props = { typed: string; stored: number; style?: StyleProp<TextStyle> };

/** Under a price that is saved as another one than was typed. */
export function StoredPrice({ typed, stored, style }: Props) {
  const { t } = useTranslation();
  if (readPrice(typed) === stored) return null;
  return <FieldNote text={t('common.willBeSaved', { value: mad(stored) })} style={style} />;
}
