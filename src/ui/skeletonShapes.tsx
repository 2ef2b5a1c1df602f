/*
 * Draws grey placeholders in the outline of cards, rows and whole panels while the real content is
 * awaited. Each component is a fixed arrangement of `Box` elements with sizes written in place,
 * and takes at most a few props for counts, sizes or a missing separator. Repeated parts go
 * through `times`, and larger shapes are put together from smaller ones, as a section is from
 * cells. The layout comes from one style sheet at the end, where several shapes share a style, so
 * a change there can move more than one of them.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { R, S, T } from '@/theme/tokens';

import { SkeletonBox as Box } from './Skeleton';

/**
 * Calls `draw` with 0 to `count` - 1; a count of 0 draws nothing. The elements land in an array,
 * so `draw` has to give each one a key. The index will do, because these lists are never
 * reordered.
 */
const times = (count: number, draw: (index: number) => ReactNode) =>
  Array.from({ length: count }, (_, index) => draw(index));

/**
 * Without an avatar the icon and the two lines of text (15 + 4 + 11) are both 30 high, which with
 * the paddings of 10 gives 50, the `minHeight` of the cell. The avatar of 36 raises that to 56.
 * `last` leaves out the separator, which would otherwise lie on the edge of the card.
 */
export const SkeletonCell = ({ last = false, hasAvatar = false }) => (
  <View style={[styles.cell, !last && styles.separated]}>
    {hasAvatar ? (
      <Box width={36} height={36} borderRadius={12} />
    ) : (
      <Box width={30} height={30} borderRadius={R.icon} />
    )}
    <View style={styles.texts}>
      <Box width="65%" height={15} />
      <Box width="40%" height={11} />
    </View>
    <Box width={14} height={14} borderRadius={7} />
  </View>
);

/**
 * The last cell has the index `cells` - 1: with 3 cells, 0 and 1 get a separator and 2 does not.
 * With 0 cells the title still stands above an empty card.
 */
export const SkeletonSec = ({ cells = 3 }) => (
  <View style={styles.section}>
    <Box width={100} height={11} borderRadius={4} style={styles.sectionTitle} />
    <View style={styles.sectionCard}>
      {times(cells, (index) => (
        <SkeletonCell key={index} last={index === cells - 1} />
      ))}
    </View>
  </View>
);

/**
 * Shares the `cell` style with `SkeletonCell`, so the two keep the same paddings and separator.
 * The percentages count from the column that is left beside the icon, not from the screen.
 */
export const SkeletonTL = ({ last = false }) => (
  <View style={[styles.cell, !last && styles.separated]}>
    <Box width={36} height={36} borderRadius={R.iconLg} />
    <View style={styles.texts}>
      <View style={styles.spread}>
        <Box width="50%" height={14} />
        <Box width={36} height={11} />
      </View>
      <Box width="70%" height={12} />
    </View>
  </View>
);

/**
 * Half the size as radius makes the box a circle: 28 for the default of 56. The caption below
 * keeps its width of 32 whatever the size.
 */
export const SkeletonRing = ({ size = 56 }) => (
  <View style={styles.ring}>
    <Box width={size} height={size} borderRadius={size / 2} />
    <Box width={32} height={9} />
  </View>
);

/**
 * The rings keep their size, and the free width is spread evenly between and around them.
 */
export const SkeletonRingsRow = ({ count = 4, size = 56 }) => (
  <View style={[styles.card, styles.rings]}>
    {times(count, (index) => (
      <SkeletonRing key={index} size={size} />
    ))}
  </View>
);

/**
 * The `tile` style has `flex: 1`, so the card needs a row as its parent to take an equal share of
 * the width. In a column it would grow in height instead.
 */
export const SkeletonKpiCard = () => (
  <View style={styles.tile}>
    <Box width={32} height={32} borderRadius={10} />
    <Box width={40} height={16} />
    <Box width={50} height={9} />
  </View>
);

/**
 * Gives the cards the row they need: however many there are, they divide the width that the gaps
 * of 8 leave.
 */
export const SkeletonKpiRow = ({ count = 3 }) => (
  <View style={styles.kpis}>
    {times(count, (index) => (
      <SkeletonKpiCard key={index} />
    ))}
  </View>
);

/**
 * The texts stay at the start and the circle is pushed to the end, since `header` puts the free
 * width between them.
 */
export const SkeletonHeader = () => (
  <View style={styles.header}>
    <View style={styles.lines}>
      <Box width={110} height={11} />
      <Box width={180} height={26} borderRadius={6} />
    </View>
    <Box width={42} height={42} borderRadius={21} />
  </View>
);

/**
 * Each action is 22% wide, so four take 88% and leave 12% for three gaps of 10. A fifth would need
 * 110% and wraps to the next line.
 */
export const SkeletonQuickActions = ({ count = 4 }) => (
  <View style={styles.actions}>
    <Box width={90} height={10} />
    <View style={styles.actionTiles}>
      {times(count, (index) => (
        <View key={index} style={styles.action}>
          <Box width={72} height={72} borderRadius={18} />
          <Box width={44} height={9} />
        </View>
      ))}
    </View>
  </View>
);

/**
 * Stands directly on the background: unlike the cards it has no panel, and brings its own side
 * margins and the space of 5 below it.
 */
export const SkeletonFeedRow = () => (
  <View style={styles.feedRow}>
    <Box width={30} height={30} borderRadius={10} />
    <View style={styles.texts}>
      <Box width="75%" height={12} />
      <Box width="45%" height={10} />
    </View>
    <Box width={12} height={12} borderRadius={6} />
  </View>
);

/**
 * The coloured strip lies outside the flow, 4 wide along the start edge, and the card's hidden
 * overflow cuts it to the rounded corners. The body therefore has a start padding of 18, which
 * leaves 14 beside the strip, the same as at the other end. Both use start and end, so they change
 * sides together in a right-to-left layout.
 */
export const SkeletonInvoiceCard = () => (
  <View style={[styles.card, styles.invoice]}>
    <View style={styles.strip} />
    <View style={styles.invoiceBody}>
      <View style={styles.row}>
        <Box width={38} height={38} borderRadius={12} />
        <View style={styles.texts}>
          <Box width="60%" height={13} />
          <Box width="35%" height={10} />
        </View>
        <Box width={60} height={22} />
      </View>
      <View style={styles.amounts}>
        <Box width={80} height={15} />
        <Box width={50} height={11} />
      </View>
    </View>
  </View>
);

/**
 * `card` gives the panel and the side margins, `row` the direction and the gap, and `child` adds
 * only what is particular to this shape.
 */
export const SkeletonChildCard = () => (
  <View style={[styles.card, styles.row, styles.child]}>
    <Box width={52} height={52} borderRadius={17} />
    <View style={styles.texts}>
      <Box width="55%" height={16} />
      <Box width="35%" height={11} />
    </View>
    <Box width={60} height={24} borderRadius={12} />
  </View>
);

export const SkeletonSearchBox = () => (
  <View style={styles.search}>
    <Box height={38} borderRadius={10} />
  </View>
);

/**
 * Only the first chip is 60 wide. The default row takes 60 + 3 × 80 + 3 × 8 = 324, and it does not
 * wrap.
 */
export const SkeletonFilterChips = ({ count = 4 }) => (
  <View style={styles.chips}>
    {times(count, (index) => (
      <Box key={index} width={index === 0 ? 60 : 80} height={34} borderRadius={10} />
    ))}
  </View>
);

/**
 * Uses the same `tile` style as `SkeletonKpiCard`, with smaller boxes for the texts.
 */
export const SkeletonSummaryRow = ({ count = 4 }) => (
  <View style={styles.summary}>
    {times(count, (index) => (
      <View key={index} style={styles.tile}>
        <Box width={32} height={32} borderRadius={10} />
        <Box width={28} height={14} />
        <Box width={36} height={9} />
      </View>
    ))}
  </View>
);

/**
 * Five boxes of 17% make 85% and leave room for four gaps of 8; a sixth would come to 102%. So the
 * 11 boxes stand in rows of 5, 5 and 1, the last one centred. `months` has to stretch itself,
 * because the card centres its children and the percentages need a full width to count from.
 */
export const SkeletonCalendar = () => (
  <View style={[styles.card, styles.calendar]}>
    <Box width={80} height={14} />
    <View style={styles.months}>
      {times(11, (index) => (
        <Box key={index} width="17%" height={55} borderRadius={12} />
      ))}
    </View>
  </View>
);

export const SkeletonBubbles = ({ count = 6 }) => (
  <View style={styles.bubbles}>
    {times(count, (index) => {
      // Of each three bubbles the first stands at the start and the next two at the end: with 6,
      // the indexes 0 and 3 against 1, 2, 4 and 5. The heights alternate separately, 44 for even
      // and 32 for odd indexes.
      const own = index % 3 !== 0;
      return (
        <Box
          key={index}
          width={own ? '65%' : '55%'}
          height={index % 2 === 1 ? 32 : 44}
          borderRadius={16}
          style={{ alignSelf: own ? 'flex-end' : 'flex-start' }}
        />
      );
    })}
  </View>
);

/**
 * The lines between the blocks are boxes too, 1 high and without rounding, and the one above the
 * total is 2 high. The total reuses `spread`, so its two boxes stand on the same edges as the rows
 * above it.
 */
export const SkeletonDetail = () => (
  <View style={styles.detail}>
    <View style={styles.spread}>
      <View style={styles.lines}>
        <Box width={150} height={16} />
        <Box width={100} height={10} />
        <Box width={80} height={10} />
      </View>
      <Box width={70} height={26} borderRadius={10} />
    </View>
    <Box height={1} borderRadius={0} style={styles.divider} />
    <View style={styles.lines}>
      <Box width={50} height={9} />
      <Box width={130} height={14} />
      <Box width={90} height={11} />
    </View>
    <Box height={1} borderRadius={0} style={styles.divider} />
    <View style={styles.detailRows}>
      {times(3, (index) => (
        <View key={index} style={styles.spread}>
          <Box width="55%" height={13} />
          <Box width={70} height={13} />
        </View>
      ))}
    </View>
    <Box height={2} borderRadius={0} style={styles.rule} />
    <View style={[styles.spread, styles.total]}>
      <Box width={60} height={16} />
      <Box width={90} height={16} />
    </View>
  </View>
);

/**
 * The two small tiles and their gap make 89 + 2 + 89 = 180, the height of the large one; change
 * these numbers together. The tiles have no radius of their own, as the hidden overflow of the
 * frame rounds the outer corners.
 */
export const SkeletonMosaic = () => (
  <View style={styles.mosaic}>
    <View style={styles.tiles}>
      <Box width="67%" height={180} borderRadius={0} />
      <View style={styles.smallTiles}>
        <Box height={89} borderRadius={0} />
        <Box height={89} borderRadius={0} />
      </View>
    </View>
    <View style={styles.caption}>
      <Box width={100} height={15} />
      <Box width={60} height={11} />
    </View>
  </View>
);

/**
 * `as const` keeps 'row' and 'center' as literal types; widened to string they would not fit a
 * style.
 */
const row = { flexDirection: 'row', alignItems: 'center' } as const;
const panel = { backgroundColor: T.card, borderRadius: R.card } as const;

/**
 * Stands below the components that use it, which works because they read it only when they are
 * drawn. `row` and `panel` have to come before it, since they are spread while the sheet is being
 * created.
 */
const styles = StyleSheet.create({
  row: { ...row, gap: 12 },
  cell: { ...row, gap: 12, minHeight: 50, paddingHorizontal: 16, paddingVertical: 10 },
  separated: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  texts: { flex: 1, gap: 4 },
  lines: { gap: 6 },
  spread: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between' },
  card: { ...panel, marginHorizontal: 16 },

  section: { marginBottom: 20 },
  sectionTitle: { marginHorizontal: 16, marginBottom: 8 },
  sectionCard: {
    marginHorizontal: 16,
    borderRadius: R.cell,
    backgroundColor: T.card,
    overflow: 'hidden',
  },

  ring: { alignItems: 'center', gap: 6 },
  rings: { flexDirection: 'row', justifyContent: 'space-evenly', marginTop: 16, padding: 14 },

  tile: { ...panel, flex: 1, alignItems: 'center', gap: 6, paddingVertical: 14 },
  kpis: {
    flexDirection: 'row',
    gap: 8,
    marginHorizontal: 16,
    marginTop: 8,
    marginBottom: 10,
  },
  summary: { flexDirection: 'row', gap: 8, marginHorizontal: 16, marginTop: 14 },

  header: { ...row, justifyContent: 'space-between', paddingHorizontal: 16, paddingVertical: 12 },
  actions: { gap: 12, paddingHorizontal: 16, paddingVertical: 16 },
  actionTiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  action: { width: '22%', alignItems: 'center', gap: 6 },
  feedRow: { ...row, gap: 12, marginHorizontal: 16, marginBottom: 5, paddingVertical: 8 },

  invoice: { marginBottom: 8, overflow: 'hidden' },
  strip: {
    position: 'absolute',
    start: 0,
    top: 0,
    bottom: 0,
    width: 4,
    backgroundColor: T.g5,
  },
  invoiceBody: { gap: 12, paddingVertical: 14, paddingStart: 18, paddingEnd: 14 },
  amounts: { ...row, gap: 8 },
  child: { marginTop: 12, padding: 16 },

  search: { marginHorizontal: 16, marginVertical: 8 },
  chips: { flexDirection: 'row', gap: 8, marginHorizontal: 16, marginVertical: 8 },
  calendar: { alignItems: 'center', gap: 14, marginTop: 16, padding: 16 },
  months: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 8,
  },
  bubbles: { gap: 10, marginHorizontal: 16 },

  detail: { ...panel, marginHorizontal: 16, marginTop: 16, padding: 20 },
  divider: { marginVertical: 14 },
  detailRows: { gap: 10 },
  rule: { marginTop: 8 },
  total: { marginTop: 10 },

  mosaic: {
    marginHorizontal: 16,
    marginTop: 12,
    marginBottom: 16,
    borderRadius: 16,
    backgroundColor: T.card,
    overflow: 'hidden',
  },
  tiles: { flexDirection: 'row', gap: 2, height: 180 },
  smallTiles: { flex: 1, gap: 2 },
  caption: { gap: 6, padding: 14 },
});
