/*
 * Draws one supply request as a card row with its details on one side and its actions or badges on
 * the other. The request's status, together with who is looking, decides which texts and buttons
 * appear. The row changes nothing itself: pressing an action hands the request to the caller. On
 * narrow windows the actions move below the details.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';

import type { SupplyRequest } from '@/data/supplies';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, CardRow, Icon, type IconName, IconTile } from '@/ui';

import { dueLine, familyLine, filingLine, isOpen, statusColor, targetOf } from '../supplyRequest';

/**
 * 'staff' gets a badge once a request is acknowledged, where the other two have a button to
 * acknowledge it. 'parent' also gets the family's wording, the notes and larger buttons.
 */
export type SupplyViewer = 'direction' | 'staff' | 'parent';

type Props = {
  request: SupplyRequest;
  viewer: SupplyViewer;
  today: string;
  /**
   * Place within the list as currently filtered, so it can change for a row whose own request did
   * not.
   */
  first: boolean;
  last: boolean;
  /**
   * Left out, or for a request without a student, the details are not pressable.
   */
  onOpenChild?: (childId: string) => void;
  onSeen: (request: SupplyRequest) => void;
  onBrought: (request: SupplyRequest) => void;
};

/** On a narrower phone the round button of the board would lie over the actions at the end of a row. */
const NARROW = 400;

/** A thing to bring: for whom, by when, and what has become of it. */
export const SupplyRow = memo(function SupplyRow({
  request,
  viewer,
  today,
  first,
  last,
  onOpenChild,
  onSeen,
  onBrought,
}: Props) {
  const { t } = useTranslation();
  const { width, fontScale } = useWindowDimensions();
  // The limit grows with the user's text size. A window 430 wide keeps the actions beside the
  // details at scale 1, but stacks them at 1.2, where the limit is 480.
  const narrow = width < NARROW * fontScale;
  // Label and icon come from the request itself, so no catalogue is needed to draw a row. A
  // qty_label of 3 is written as ×3 after the label; an empty one adds nothing.
  const { item_label_snapshot, item_icon_snapshot, qty_label, notes, due_date } = request;
  const { status, student, brought } = request;
  // Closed requests lose the brought button and the count of those brought. Their urgent mark
  // disappears for parents but stays for direction and staff.
  const open = isOpen(request);
  const toParent = viewer === 'parent';
  const color = statusColor(request);
  // Without a due date there is no line at all; otherwise dueLine gives both its text and its
  // colour.
  const due = due_date ? dueLine(due_date, open, today, t) : null;

  // Built once and then placed either in a pressable or in a plain view, so the two cannot drift
  // apart.
  const content = (
    <>
      <IconTile icon={item_icon_snapshot as IconName} color={color} size={42} />
      <View style={styles.texts}>
        <View style={styles.heading}>
          <Text style={styles.label}>
            {item_label_snapshot}
            {!!qty_label && ` · ${leftToRight(`×${qty_label}`)}`}
          </Text>
          {request.is_urgent && (open || !toParent) && (
            <Text style={styles.urgent}>{t('supply.urgent')}</Text>
          )}
        </View>
        <Text numberOfLines={1} style={styles.target}>
          {targetOf(request, t)}
        </Text>
        <Text numberOfLines={2} style={styles.line}>
          {toParent ? familyLine(request, t) : filingLine(request)}
        </Text>
        {toParent && !!notes && (
          <Text numberOfLines={2} style={styles.notes}>
            {notes}
          </Text>
        )}
        {due && <Text style={[styles.due, { color: ink(due.color) }]}>{due.text}</Text>}
        {open && !toParent && brought > 0 && (
          <Text style={styles.brought}>{`${t('supply.apporte')} : ${brought}`}</Text>
        )}
      </View>
    </>
  );

  // The actions are siblings of the pressable details, not children, so pressing one does not open
  // the child as well.
  return (
    <CardRow first={first} last={last} style={[styles.row, narrow && styles.stacked]}>
      {onOpenChild && student ? (
        <AnimatedPress
          accessibilityRole="button"
          onPress={() => onOpenChild(student.id)}
          style={styles.content}
        >
          {content}
        </AnimatedPress>
      ) : (
        <View style={styles.content}>{content}</View>
      )}
      <View style={[styles.actions, narrow && styles.below]}>
        {status === 'pending' && viewer !== 'staff' && (
          <Action
            icon="eye-outline"
            label={t('supply.marquerVu')}
            color={T.blue}
            large={toParent}
            onPress={() => onSeen(request)}
          />
        )}
        {status === 'acknowledged' && viewer === 'staff' && (
          <Badge icon="eye-outline" label={t('supply.vuParParent')} color={T.blue} />
        )}
        {open && (
          <Action
            icon="checkmark"
            label={t('supply.marquerApporte')}
            color={T.green}
            large={toParent}
            onPress={() => onBrought(request)}
          />
        )}
        {status === 'resolved' && (
          <Badge icon="checkmark-done" label={t('supply.apporte')} color={T.green} />
        )}
      </View>
    </CardRow>
  );
});

type BadgeProps = { icon: IconName; label: string; color: string; style?: ViewStyle };

/**
 * Two alpha digits are added to the colour, which therefore has to be six-digit hex; 15 is 21/255,
 * about 8 %. The label goes through ink, while the icon keeps the plain colour.
 */
const Badge = ({ icon, label, color, style }: BadgeProps) => (
  <View style={[styles.badge, { backgroundColor: `${color}15` }, style]}>
    <Icon name={icon} size={16} color={color} />
    <Text style={[styles.actionLabel, { color: ink(color) }]}>{label}</Text>
  </View>
);

/**
 * Leaves out style because an action sets its own from large.
 */
type ActionProps = Omit<BadgeProps, 'style'> & { large: boolean; onPress: () => void };

/**
 * A badge made pressable. The hitSlop of 3 makes a height of 40 touchable over 46 and one of 44
 * over 50; two neighbours take 6 of the gap of 8, so their areas do not overlap.
 */
const Action = ({ large, onPress, ...badge }: ActionProps) => (
  <AnimatedPress accessibilityRole="button" hitSlop={3} scaleDown={0.94} onPress={onPress}>
    <Badge {...badge} style={large ? styles.large : styles.action} />
  </AnimatedPress>
);

/**
 * The 68 in below is the sum of the content's padding, the icon and the gap, 14 + 42 + 12, and has
 * to change with them. The row's own padding is zero so that the pressable details reach its edge.
 */
const styles = StyleSheet.create({
  row: { gap: 0, paddingHorizontal: 0, paddingVertical: 0 },
  stacked: { flexDirection: 'column', alignItems: 'stretch', paddingEnd: 14 },
  content: {
    flexGrow: 1,
    flexShrink: 1,
    flexDirection: 'row',
    gap: 12,
    paddingVertical: 14,
    paddingStart: 14,
  },
  texts: { flex: 1, gap: 2 },
  heading: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 8,
    rowGap: 2,
  },
  label: { fontSize: 16, lineHeight: 22, fontWeight: '700', color: T.label },
  urgent: {
    paddingHorizontal: 6,
    paddingVertical: 1,
    borderRadius: 5,
    fontSize: 11,
    lineHeight: 16,
    fontWeight: '700',
    textTransform: 'uppercase',
    color: T.card,
    backgroundColor: T.red,
    overflow: 'hidden',
  },
  target: { fontSize: 14, lineHeight: 20, color: T.secondary },
  line: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  notes: { fontSize: 14, lineHeight: 20, fontStyle: 'italic', color: T.secondary },
  due: { fontSize: 13, lineHeight: 20, fontWeight: '700' },
  brought: { fontSize: 13, lineHeight: 20, fontWeight: '600', color: ink(T.green) },
  actions: { maxWidth: '45%', gap: 8, padding: 12 },
  // In line with the texts.
  below: { flexDirection: 'row', maxWidth: '100%', paddingTop: 0, paddingStart: 68 },
  action: { minHeight: 40 },
  large: { minHeight: 44 },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: R.iconLg,
  },
  actionLabel: { flexShrink: 1, fontSize: 13, fontWeight: '600' },
});
