import type { RefCallback } from 'react';
import Code from 'react-native-qrcode-svg';

import { T } from '@/theme/tokens';

/** The drawn code, which makes a PNG of itself. */
export type QrPicture = {
  toDataURL(done: (base64: string) => void, size: { width: number; height: number }): void;
};

type Props = { value: string; size: number; ref?: RefCallback<QrPicture> };

export const QrCode = ({ value, size, ref }: Props) => (
  <Code
    value={value}
    size={size}
    color={T.label}
    backgroundColor={T.card}
    // Scanners find no code without a light frame round it, four of its squares wide.
    quietZone={size * 0.18}
    getRef={ref}
  />
);
