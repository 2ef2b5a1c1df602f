import { useId } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

/** Darkens a block from one edge on, so that white text can be read over any video. */
export function Shade({ from }: { from: 'top' | 'bottom' }) {
  const id = `shade${useId().replace(/[^a-zA-Z0-9]/g, '')}`;
  const [top, bottom] = from === 'top' ? [0.55, 0] : [0, 0.65];
  return (
    <Svg width="100%" height="100%" pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
          <Stop offset="0" stopColor="#000" stopOpacity={top} />
          <Stop offset="1" stopColor="#000" stopOpacity={bottom} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

/** For white text that stands on the video itself. */
export const TEXT_SHADOW = {
  textShadowColor: 'rgba(0,0,0,0.5)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 4,
};
