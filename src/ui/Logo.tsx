import Svg, { Circle, Defs, Line, LinearGradient, Path, Stop } from 'react-native-svg';

import { T } from '@/theme/tokens';

/** The sprout of the about screen. */
export const Logo = ({ size = 80 }) => (
  <Svg width={size} height={size} viewBox="0 0 100 100">
    <Defs>
      <LinearGradient id="sprout" x1="0" y1="0" x2="100" y2="100" gradientUnits="userSpaceOnUse">
        <Stop offset="0" stopColor={T.green} />
        <Stop offset="1" stopColor={T.teal} />
      </LinearGradient>
    </Defs>
    <Circle cx={50} cy={50} r={46} fill="url(#sprout)" opacity={0.1} />
    <Line x1={30} y1={22} x2={50} y2={20} stroke={T.green} strokeWidth={1} opacity={0.4} />
    <Line x1={50} y1={20} x2={66} y2={24} stroke={T.teal} strokeWidth={1} opacity={0.4} />
    <Path
      d="M50 78C47 62 53 42 50 20"
      fill="none"
      stroke="url(#sprout)"
      strokeWidth={4}
      strokeLinecap="round"
    />
    <Path d="M50 60C34 58 25 44 30 22C44 30 51 44 50 60Z" fill={T.green} opacity={0.9} />
    <Path d="M50 66C66 64 74 48 66 24C54 34 49 50 50 66Z" fill={T.teal} opacity={0.85} />
    <Circle cx={30} cy={22} r={3} fill={T.green} />
    <Circle cx={66} cy={24} r={3} fill={T.teal} />
    <Circle cx={50} cy={20} r={3.5} fill={T.blue} />
    <Circle cx={50} cy={80} r={4} fill="url(#sprout)" />
    <Circle cx={22} cy={32} r={1.5} fill={T.yellow} opacity={0.6} />
    <Circle cx={72} cy={18} r={1.5} fill={T.pink} opacity={0.5} />
    <Circle cx={38} cy={16} r={1} fill={T.purple} opacity={0.4} />
  </Svg>
);
