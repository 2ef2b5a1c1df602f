/*
 * Starts a hand-over by one of three routes and lists the school's active pick-up authorizations
 * below them. The entries to the routes and the heading are the header of that list, so everything
 * scrolls as one. They do not depend on the load: a hand-over can be begun while the
 * authorizations are still being read.
 */
import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { getActiveAuthorizationsForSchool } from '@/data/pickups';
import { caught } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { F, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  EmptyState,
  Icon,
  IconTile,
  LoadList,
  RowTexts,
  ScreenHeader,
  SkeletonCell,
  useLoad,
  useOpen,
} from '@/ui';

import { AuthorizationRow } from './parts/AuthorizationRow';

/**
 * `satisfies` checks each `href` against the known routes, while `as const` keeps the literal
 * types that the icon names and translation keys need. The order here is the order on screen, and
 * each `href` must be unique because it serves as the key.
 */
const ROADS = [
  {
    href: '/pickup-scan',
    icon: 'qr-code',
    color: T.indigo,
    title: 'pickup.scanQR',
    text: 'pickup.scanQRDesc',
  },
  {
    href: '/pickup-manual',
    icon: 'hand-left',
    color: T.orange,
    title: 'pickup.manualRetrait',
    text: 'pickup.manualRetraitDesc',
  },
  {
    href: '/pickup-history',
    icon: 'time',
    color: T.green,
    title: 'pickup.pickupHistory',
    text: 'pickup.historyDesc',
  },
] as const satisfies { href: Href; [look: string]: unknown }[];

/** Where a hand-over begins, and who is expected to collect a child. */
export function RetraitHubScreen() {
  const { t } = useTranslation();
  // `getActiveAuthorizationsForSchool` gives a bare list and reports failure by rejecting;
  // `caught` turns both into the `Result` that the load works with. The empty dependency list
  // means that no value on this screen triggers another read.
  const load = useLoad(async () => caught(getActiveAuthorizationsForSchool(getSchoolId())), []);
  const { data } = load;
  // The heading gets its count once there is data: an empty list reads "(0)", whereas before the
  // first answer there is no number that could be mistaken for one.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('pickup.retraitTitle')} />
      <LoadList
        load={load}
        data={data}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => (
          <AuthorizationRow
            withChild
            authorization={item}
            first={index === 0}
            last={index === data!.length - 1}
          />
        )}
        skeleton={[0, 1, 2].map((index) => (
          <SkeletonCell key={index} last={index === 2} />
        ))}
        empty={<EmptyState icon="shield-checkmark-outline" title={t('pickup.noActiveAuth')} />}
        ListHeaderComponent={
          <>
            <Roads />
            <Text accessibilityRole="header" style={styles.title}>
              {t('pickup.activeAuthorizations') + (data ? ` (${data.length})` : '')}
            </Text>
          </>
        }
        contentContainerStyle={styles.list}
      />
    </View>
  );
}

/**
 * Returns a bare array without a wrapper, so the entries become direct children of the list header
 * and are spaced by their own bottom margin.
 */
function Roads() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  return ROADS.map(({ href, icon, color, title, text }) => (
    <AnimatedPress
      key={href}
      accessibilityRole="button"
      onPress={() => openScreen(href)}
      style={styles.road}
    >
      <IconTile icon={icon} color={color} size={48} />
      <RowTexts title={t(title)} detail={t(text)} size={17} />
      <Icon name="chevron-forward" size={18} color={T.g3} />
    </AnimatedPress>
  ));
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  list: { paddingHorizontal: 16 },
  title: { ...F.sectionTitle, paddingHorizontal: 0, paddingTop: 14 },
  road: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 76,
    marginBottom: 10,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
});
