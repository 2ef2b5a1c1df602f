/*
 * Draws one active pickup authorisation as a row of a list: a photo or method icon, the person, an
 * optional line with relation and child, and the time it was created. The method settles the icon,
 * its colour and whether a card number is shown.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { ActiveAuthorization } from '@/data/pickups';
import { inLine } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';
import { CardRow, Icon, IconTile, nameOf } from '@/ui';

import { PersonPicture } from './PersonPicture';
import { timeAndDay } from './timeAndDay';

type Props = {
  authorization: ActiveAuthorization;
  /** Whose authorisation it is, where several children's stand together. */
  withChild?: boolean;
  first: boolean;
  last: boolean;
  /**
   * Without it the row has no press handler and no chevron. Pass a stable function: a new one on
   * each render defeats the memo around the row.
   */
  onOpen?: (authorization: ActiveAuthorization) => void;
};

export const AuthorizationRow = memo(function AuthorizationRow({
  authorization,
  withChild = false,
  first,
  last,
  onOpen,
}: Props) {
  const { t } = useTranslation();
  const { authorized_name, authorized_relation, method, cin, photo_url, student } = authorization;
  // A card row always shows the number line, with a dash when the number is null or empty.
  const byCard = method === 'cin';
  const color = byCard ? T.orange : T.indigo;
  // Is false when the child is not wanted, so only the relation is left for the line.
  const child = withChild && nameOf(student);
  // An empty result leaves the Text out altogether, which also avoids the gap it would take up.
  const line = inLine(authorized_relation, child);
  return (
    <CardRow
      first={first}
      last={last}
      onPress={onOpen && (() => onOpen(authorization))}
      style={styles.row}
    >
      {photo_url ? (
        <PersonPicture person={authorization} size={44} />
      ) : (
        <IconTile icon={byCard ? 'card-outline' : 'qr-code-outline'} color={color} size={44} />
      )}
      <View style={styles.texts}>
        <Text style={styles.name}>{authorized_name}</Text>
        {line !== '' && <Text style={styles.line}>{line}</Text>}
        {byCard && <Text style={styles.card}>{`${t('pickup.cinLabel')}: ${cin || '—'}`}</Text>}
      </View>
      <Text style={styles.time}>{timeAndDay(authorization.created_at)}</Text>
      {onOpen && <Icon name="chevron-forward" size={16} color={T.g3} />}
    </CardRow>
  );
});

/**
 * Tabular digits have equal widths, so the times line up from row to row.
 */
const styles = StyleSheet.create({
  row: { marginHorizontal: 0 },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  line: { fontSize: 14, color: T.secondary },
  card: { fontSize: 13, fontWeight: '600', color: ink(T.orange) },
  time: { fontSize: 13, fontVariant: ['tabular-nums'], color: ink(T.placeholder) },
});
