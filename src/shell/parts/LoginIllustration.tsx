/*
 * Draws a still picture from small shape components, placed by a shared transform helper on a 375
 * by 812 canvas that is scaled to cover its container and cropped where the proportions differ.
 * Later elements paint over earlier ones, so the order in the JSX is the depth: the sky first,
 * then the yellow hill with trees and children, then the orange ground with toys. The shapes have
 * full-strength colours, and one opacity in the styles fades them together.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Ellipse, G, Line, Path, Rect } from 'react-native-svg';

import { T } from '@/theme/tokens';

/**
 * Both the backdrop and the details inside the shapes, such as smiles, branches and the shine on a
 * balloon. Faded cream over cream stays cream, so the details look like gaps through to the page;
 * a different backdrop would make them show as a tint.
 */
const CREAM = '#FFF8F0';
const { orange, pink, yellow } = T;

/**
 * x and y count in units of the viewBox, or of the enclosing group for the two stacked bricks. A
 * turn is in degrees, clockwise, and a size of 1 leaves the shape as drawn.
 */
type Place = { x: number; y: number; turn?: number; size?: number };
type Coloured = Place & { color: string };

/**
 * SVG applies the list from the right: a shape is scaled, then turned about its own origin, then
 * moved, so neither size nor turn shifts the place of that origin. The cloud at 318, 112 with size
 * 0.8 has its path start, -22 12, land at 300.4, 121.6.
 */
const at = ({ x, y, turn = 0, size = 1 }: Place) =>
  `translate(${x} ${y}) rotate(${turn}) scale(${size})`;

/**
 * Four arcs run from the lower left corner over the top to 22 12, and closing the path draws the
 * flat base back to -22 12.
 */
const Cloud = ({ color, ...place }: Coloured) => (
  <Path
    transform={at(place)}
    fill={color}
    d="M-22 12a11 11 0 0 1-1-22a15 15 0 0 1 28-5a12 12 0 0 1 17 10a9 9 0 0 1 0 17z"
  />
);

/**
 * The origin is the middle of the body, which reaches from -20 to 20; the string hangs on down to
 * 71 and swings along with a turn. A balloon placed at y 668 therefore ends at 739. Strokes scale
 * too: at size 0.75 the string is 1.2 wide.
 */
const Balloon = ({ color, ...place }: Coloured) => (
  <G transform={at(place)}>
    <Path d="M0 22c6 10-6 16 0 27s-5 14-1 22" fill="none" stroke={color} strokeWidth={1.6} />
    <Path
      d="M0-20c11 0 17 8 17 18S8 20 0 20s-17-12-17-22S-11-20 0-20zM-4 24l4-5l4 5z"
      fill={color}
    />
    <Path
      d="M-9-4c0-5 3-9 7-10"
      fill="none"
      stroke={CREAM}
      strokeWidth={2.4}
      strokeLinecap="round"
    />
  </G>
);

/**
 * The rectangles inherit the fill of the group. The studs reach 2 units into the body, so no seam
 * shows. Of the stacked pair the upper brick sits 21 higher: its body ends at -9, one unit above
 * the lower body at -8, and the lower studs run up into it.
 */
const Brick = ({ color, ...place }: Coloured) => (
  <G transform={at(place)} fill={color}>
    <Rect x={-20} y={-8} width={40} height={20} rx={3} />
    <Rect x={-15} y={-14} width={11} height={8} rx={2} />
    <Rect x={4} y={-14} width={11} height={8} rx={2} />
  </G>
);

/**
 * The origin is the foot of the trunk and the tree grows towards negative y, so y is the ground it
 * stands on. The colour is that of the crown alone; the trunk is orange in both trees. The
 * branches come last, or the crown would cover them.
 */
const Tree = ({ color, ...place }: Coloured) => (
  <G transform={at(place)}>
    <Path d="M-5 0c2-18 2-30 1-48h8c-1 18-1 30 1 48z" fill={orange} />
    <Path
      fill={color}
      d="M-14-40a20 20 0 0 1-14-34a22 22 0 0 1 18-32a22 22 0 0 1 34 12a20 20 0 0 1 4 38a18 18 0 0 1-24 16a18 18 0 0 1-18 0z"
    />
    <Path d="M0-44v-28M0-56l9-9M0-62l-8-7" stroke={CREAM} strokeWidth={2.4} strokeLinecap="round" />
  </G>
);

/** Stands on its place, with the arms drawn from the shoulders. */
const Child = ({ color, arms, hair, ...place }: Coloured & { arms: string; hair: string }) => (
  <G transform={at(place)}>
    <Path
      d={`M-5-20V-3M5-20V-3${arms}`}
      fill="none"
      stroke={color}
      strokeWidth={6}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
    <Path
      d="M-6-41H6L12-18H-12z"
      fill={color}
      stroke={color}
      strokeWidth={4}
      strokeLinejoin="round"
    />
    <Circle cy={-55} r={11} fill={color} />
    <Path d={hair} fill={color} />
    <Path
      d="M-5-54c2 5 8 5 10 0"
      fill="none"
      stroke={CREAM}
      strokeWidth={2}
      strokeLinecap="round"
    />
  </G>
);

/**
 * Hair is drawn in the coordinates of a child, whose head is a circle of radius 11 round 0, -55.
 * These two loops start near its rim at -10 and 10; a change to the head has to be carried over to
 * all three hair paths.
 */
const PIGTAILS = 'M-10-59a5 5 0 1 1-6 6zM10-59a5 5 0 1 0 6 6z';
/**
 * Starts at y -64, just inside the top of the head at -66, so that tuft and head join.
 */
const TUFT = 'M-2-64c0-6 5-8 8-6c-3 1-3 4-2 7z';
/**
 * A half circle of radius 5 from -5 to 5, rising to y -70 above the head.
 */
const BUN = 'M-5-65a5 5 0 1 1 10 0z';

/** A nursery's playground, faint behind the form. Takes no touches. */
export const LoginIllustration = () => (
  <View pointerEvents="none" style={styles.backdrop}>
    <Svg
      width="100%"
      height="100%"
      viewBox="0 0 375 812"
      preserveAspectRatio="xMidYMid slice"
      style={styles.picture}
    >
      <Cloud x={62} y={74} color={orange} />
      <Cloud x={318} y={112} size={0.8} color={yellow} />
      <Cloud x={196} y={52} size={0.65} color={pink} />
      <Balloon x={40} y={186} turn={-7} color={pink} />
      <Balloon x={336} y={200} turn={8} color={orange} />
      <Balloon x={262} y={66} turn={5} size={0.75} color={yellow} />
      <G transform="translate(54 330) rotate(-6)">
        <Brick x={0} y={0} color={yellow} />
        <Brick x={7} y={-21} color={orange} />
      </G>
      <Brick x={326} y={336} turn={12} color={pink} />
      <G transform="translate(120 128) rotate(-18)">
        <Path d="M-6-5c-3-12 15-12 12 0z" fill={pink} />
        <Rect x={-16} y={-6} width={32} height={11} rx={5.5} fill={pink} />
        <Circle cy={13} r={8} fill="none" stroke={pink} strokeWidth={3.4} />
      </G>
      <G transform="translate(268 168) rotate(6)">
        <Path
          d="M-26-16h28v22h-28zM5-10h11l9 10v6H5z"
          fill={orange}
          stroke={orange}
          strokeWidth={3}
          strokeLinejoin="round"
        />
        <Path d="M10-6h5l5 6H10z" fill={CREAM} />
        {[-16, 14].map((x) => (
          <Circle key={x} cx={x} cy={9} r={5} fill={CREAM} stroke={orange} strokeWidth={4} />
        ))}
      </G>
      <Path
        transform="translate(96 232) rotate(12)"
        d="M0-13l4 8.500l9 1l-6.500 6.500l1.600 9.200L0 8l-8.100 4.200l1.600-9.200L-13-3.500l9-1z"
        fill={yellow}
        stroke={yellow}
        strokeWidth={3}
        strokeLinejoin="round"
      />
      <Path
        transform="translate(292 272) rotate(-12)"
        d="M0 12C-18 0-13-13-5-11C-2-10 0-7 0-6C0-7 2-10 5-11C13-13 18 0 0 12z"
        fill={pink}
      />

      {[
        [284, 604],
        [306, 590],
        [330, 602],
      ].map(([x, y]) => (
        <Path
          key={x}
          transform={`translate(${x} ${y})`}
          d="M-10-3c4-4 8-3 10 2c2-5 6-6 10-2"
          fill="none"
          stroke={orange}
          strokeWidth={2.4}
          strokeLinecap="round"
        />
      ))}
      <Path d="M0 742C58 724 118 732 188 744S320 752 375 734V812H0z" fill={yellow} />
      <Tree x={30} y={742} color={pink} />
      <Tree x={350} y={744} size={0.9} color={orange} />
      <Balloon x={74} y={668} color={yellow} />
      <Path d="M284 750a13 13 0 0 1 4-25a15 15 0 0 1 27 0a13 13 0 0 1 4 25z" fill={pink} />
      <Child x={104} y={744} color={orange} hair={PIGTAILS} arms="M-6-38L-17-55M6-38L17-55" />
      <Child x={156} y={748} size={0.9} color={pink} hair={TUFT} arms="M-6-38L-21-40M6-38L19-54" />
      <Child x={212} y={752} color={orange} hair={BUN} arms="M-6-38L-20-46M6-38L21-36" />
      <Child
        x={262}
        y={754}
        size={0.85}
        color={pink}
        hair={PIGTAILS}
        arms="M-6-38L-18-54M6-38L18-54"
      />
      <Circle cx={184} cy={742} r={8} fill={orange} />
      <Path d="M177 740c4 4 10 4 14 0" fill="none" stroke={CREAM} strokeWidth={2} />

      <Path d="M0 776C70 762 140 768 210 778S330 782 375 770V812H0z" fill={orange} />
      <G transform="translate(60 774)">
        <Circle cx={-9} cy={-33} r={4.5} fill={pink} />
        <Circle cx={9} cy={-33} r={4.5} fill={pink} />
        <Circle cy={-25} r={11} fill={pink} />
        <Ellipse cy={-8} rx={12} ry={11} fill={pink} />
        <Path
          d="M-10-12L-17-6M10-12L17-6M-8 0H-12M8 0H12"
          stroke={pink}
          strokeWidth={7}
          strokeLinecap="round"
        />
        <Ellipse cy={-21} rx={4.5} ry={3.5} fill={CREAM} />
        <Ellipse cy={-7} rx={6} ry={6} fill={CREAM} />
      </G>
      <Rect x={120} y={752} width={18} height={18} rx={3} fill={pink} />
      <G transform="translate(330 784)" stroke={pink} strokeWidth={4} strokeLinecap="round">
        <Path d="M-18-6H14L22-40M16-40H29" fill="none" />
        <Circle cx={-18} cy={-5} r={4} fill={CREAM} />
        <Circle cx={16} cy={-5} r={4} fill={CREAM} />
      </G>
      <G transform="translate(246 782)" fill={pink}>
        <Path d="M-12-12c0 8 6 12 12 12c8 0 13-5 13-13c-3 2-7 2-9-1z" />
        <Circle cx={-4} cy={-18} r={8} />
        <Path d="M-12-20l-6 3l6 2z" fill={orange} />
        <Circle cx={-6} cy={-20} r={1.4} fill={CREAM} />
        <Line x1={0} y1={0} x2={0} y2={5} stroke={pink} strokeWidth={2} />
      </G>
    </Svg>
  </View>
);

/**
 * Pinned to all four edges, the backdrop takes its size from its parent and no room in the layout.
 */
const styles = StyleSheet.create({
  backdrop: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0, backgroundColor: CREAM },
  // Over the whole picture: shapes that overlap would otherwise show through one another.
  picture: { opacity: 0.16 },
});
