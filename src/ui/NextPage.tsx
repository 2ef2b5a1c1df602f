/*
 * Draws the foot of a list by the state of its next page: nothing for `ready`, a spinner for
 * `loading`, and otherwise a button that asks again through `loadMore`.
 */
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';

import { Button } from './Button';
import type { Pages } from './usePages';

/** The end of a list that is still being read: `ListFooterComponent`. */
export function NextPage({ next, loadMore }: Pick<Pages<never>, 'next' | 'loadMore'>) {
  const { t } = useTranslation();
  // Before the box is drawn, whose minimum height would leave a gap under the rows.
  if (next === 'ready') return null;
  return (
    <View style={styles.end}>
      {next === 'loading' ? (
        <ActivityIndicator color={T.blue} />
      ) : (
        <Button
          icon="refresh-outline"
          label={t('common.retry')}
          color={`${T.blue}12`}
          textColor={T.blue}
          onPress={loadMore}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  end: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
});
