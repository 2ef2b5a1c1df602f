/*
 * Shows the child with its state, medical alerts and, when payment is due, a badge, and below that
 * the buttons to write about it. StaffHeader passes its data down and keeps no state; Actions
 * holds the unfolded grid and knows the user's classes. Journal entries, naps and Moments go
 * through one gate there, which either opens the screen or refuses with a toast. The badge does
 * not pass that gate, as it depends on the role and not on the class.
 */
import type { Href } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ENTRY_TYPES, type EntryType, JOURNAL_TYPES } from '@/journal/vocabulary';
import { isDirection } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, type IconName, nameOf, showToast, useMyClasses } from '@/ui';

import { type ChildDetail, profileColor, staffSubtitle } from '../childFacts';

import { ChildAvatar } from './ChildAvatar';
import { ChildMedicalAlerts } from './ChildMedicalAlerts';
import type { HeaderProps } from './header';
import { PaymentBadge } from './PaymentBadge';

/** Incidents have a button of their own. */
const QUICK_JOURNAL_TYPES = ENTRY_TYPES.filter((type) => type !== 'incident');

/** The child at the top of its profile, as the staff see it, with what they write most. */
export function StaffHeader({
  child,
  health,
  status,
  offset,
  moments,
  onOpen,
  onHealth,
  onChanged,
}: HeaderProps) {
  const { t } = useTranslation();
  // May be empty. The !! before its use turns an empty text into false, because React Native wants
  // strings inside a Text.
  const subtitle = staffSubtitle(child, t);
  return (
    <View style={[styles.head, { backgroundColor: `${profileColor(child)}0D` }]}>
      <View style={styles.child}>
        <ChildAvatar
          child={child}
          moments={moments}
          offset={offset}
          viewable={false}
          onChanged={onChanged}
        />
        <View style={styles.texts}>
          <View style={styles.names}>
            <Text accessibilityRole="header" numberOfLines={2} style={styles.name}>
              {nameOf(child)}
            </Text>
            {child.status === 'paiement_requis' && <Awaited child={child} onOpen={onOpen} />}
          </View>
          {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
          {status && (
            <View style={styles.status}>
              <View style={[styles.dot, { backgroundColor: status.color }]} />
              <Text numberOfLines={1} style={[styles.statusText, { color: ink(status.color) }]}>
                {status.text}
              </Text>
            </View>
          )}
          <ChildMedicalAlerts compact health={health} onPress={onHealth} />
        </View>
      </View>
      <Actions child={child} withMoments={moments.enabled} onOpen={onOpen} />
    </View>
  );
}

/** Billing is the direction's: to the others the badge only tells. */
function Awaited({ child, onOpen }: { child: ChildDetail; onOpen: (href: Href) => void }) {
  const { t } = useTranslation();
  // Read from the session through a selector, so the badge follows a change of profile.
  const mayBill = useAuth(({ profile }) => isDirection(profile?.role_name ?? ''));
  const open = () => onOpen({ pathname: '/facturation', params: { studentId: child.id } });
  // Without a handler PaymentBadge disables itself and drops its button role, so the others see
  // the same label but cannot press it.
  return <PaymentBadge label={t('home.enAttente')} onPress={mayBill ? open : undefined} />;
}

type ActionsProps = {
  child: ChildDetail;
  /**
   * Decides whether the row has four buttons or three.
   */
  withMoments: boolean;
  onOpen: (href: Href) => void;
};

/**
 * The round buttons and the grid of further entry types. Entry buttons and tiles call write, which
 * picks the screen and hands it to open; the Moment button calls open itself.
 */
function Actions({ child, withMoments, onOpen }: ActionsProps) {
  const { t } = useTranslation();
  // Lives here and not in StaffHeader, so unfolding the grid does not render the avatar and the
  // alerts again.
  const [gridOpen, setGridOpen] = useState(false);
  const studentId = child.id;
  // As long as there is no list, still loading or failed, isOthers is falsy and nothing is
  // refused; the same holds for a child without a class. For a child of bees, the list ants and
  // bees lets it pass, while ants alone refuses it. An empty list is still a list, so it refuses
  // every child that has a class.
  const classes = useMyClasses().data;
  /** Forms and films are for the children of one's own groups. */
  const isOthers = child.class_id && classes && !classes.some(({ id }) => id === child.class_id);
  // The check comes at the press and the buttons stay enabled, so the user is told the reason
  // instead of meeting a dead button. Any new button that starts something for the child should
  // call this and not onOpen.
  const open = (href: Href) =>
    isOthers ? showToast(t('moments.err.BAD_STUDENTS'), 'error') : onOpen(href);
  // Folds the grid first, also when the entry is then refused. A nap has a screen of its own and
  // needs just the child; the other types share the journal form and tell it which one they are.
  const write = (type: EntryType) => {
    setGridOpen(false);
    open(
      type === 'nap'
        ? { pathname: '/sieste', params: { studentId } }
        : { pathname: '/(screens)/journal-form', params: { type, studentId } },
    );
  };
  return (
    <>
      <View style={styles.actions}>
        <Action
          icon={gridOpen ? 'close-circle-outline' : 'add-circle-outline'}
          label={t('enfant.ajouterActivite')}
          color={T.blue}
          expanded={gridOpen}
          onPress={() => setGridOpen(!gridOpen)}
        />
        <Entry type="photo" onWrite={write} />
        {withMoments && (
          <Action
            icon="videocam-outline"
            label={t('moments.short')}
            color={T.pink}
            onPress={() => open({ pathname: '/moment-new', params: { studentId } })}
          />
        )}
        <Entry type="incident" onWrite={write} />
      </View>
      {gridOpen && (
        <View style={styles.grid}>
          {QUICK_JOURNAL_TYPES.map((type) => {
            // Taken from the same table as the round Entry buttons, so a type looks alike in both
            // places.
            const { icon, title, color } = JOURNAL_TYPES[type];
            return (
              <AnimatedPress
                key={type}
                accessibilityRole="button"
                scaleDown={0.92}
                onPress={() => write(type)}
                style={styles.tile}
              >
                <View style={[styles.tileIcon, { backgroundColor: `${color}24` }]}>
                  <Icon name={icon} size={22} color={color} />
                </View>
                <Text numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.actionLabel}>
                  {t(title)}
                </Text>
              </AnimatedPress>
            );
          })}
        </View>
      )}
    </>
  );
}

type EntryProps = { type: EntryType; onWrite: (type: EntryType) => void };

/**
 * Draws a journal type as a round button and hands that type back on a press, so photo and
 * incident can share one write function without closures of their own.
 */
function Entry({ type, onWrite }: EntryProps) {
  const { t } = useTranslation();
  const { icon, title, color } = JOURNAL_TYPES[type];
  return <Action icon={icon} label={t(title)} color={color} onPress={() => onWrite(type)} />;
}

type ActionProps = {
  icon: IconName;
  label: string;
  color: string;
  /**
   * Given by the button that unfolds the grid. The others leave it undefined, and so claim no
   * folded or unfolded state to screen readers.
   */
  expanded?: boolean;
  onPress: () => void;
};

/**
 * Has flex 1 in its style, so the buttons share the row evenly whether there are three or four.
 * The label may take two lines and grows with the system font up to 1.2 times, which keeps narrow
 * columns readable.
 */
const Action = ({ icon, label, color, expanded, onPress }: ActionProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityState={{ expanded }}
    scaleDown={0.92}
    onPress={onPress}
    style={styles.action}
  >
    <View style={[styles.round, { backgroundColor: `${color}18` }]}>
      <Icon name={icon} size={24} color={color} />
    </View>
    <Text numberOfLines={2} maxFontSizeMultiplier={1.2} style={styles.actionLabel}>
      {label}
    </Text>
  </AnimatedPress>
);

/**
 * Tiles of 25% make four to a row, and further ones wrap below with a rowGap of 14. The radius of
 * 26 is half of 52, which makes the round buttons circles. The digits put after colours above are
 * hex alphas: 0D is 13 of 255, about 5 percent, and 24 is 36 of 255, about 14 percent.
 */
const styles = StyleSheet.create({
  head: { gap: 14, paddingTop: 14, paddingBottom: 14 },
  child: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  texts: { flex: 1, gap: 3 },
  names: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 4 },
  name: { flexShrink: 1, fontSize: 20, fontWeight: '700', color: T.label },
  subtitle: { fontSize: 14, color: T.secondary },
  status: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  statusText: { flexShrink: 1, fontSize: 14, fontWeight: '600' },
  actions: { flexDirection: 'row', paddingHorizontal: 8 },
  action: { flex: 1, alignItems: 'center', gap: 6, paddingHorizontal: 2 },
  round: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
  },
  actionLabel: { fontSize: 12, fontWeight: '600', textAlign: 'center', color: T.secondary },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: 14,
    marginHorizontal: 16,
    paddingVertical: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  tile: { width: '25%', alignItems: 'center', gap: 6, paddingHorizontal: 2 },
  tileIcon: {
    width: 48,
    height: 48,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
