import type { ComponentRef, ReactNode, Ref } from 'react';
import { useTranslation } from 'react-i18next';
import {
  FlatList,
  type FlatListProps,
  RefreshControl,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  View,
} from 'react-native';

import { isMissing, isOffline, loadErrorText } from '@/data/errors';
import { T } from '@/theme/tokens';

import { AboveKeyboard, DISMISS } from './AboveKeyboard';
import { EmptyState } from './EmptyState';
import { ErrorRetry } from './ErrorRetry';
import { Skeleton } from './Skeleton';
import type { Load } from './useLoad';

/** Several loads that are drawn as one need no common `update`. */
type Shown<T> = Omit<Load<T>, 'update'>;

type States<T> = {
  load: Shown<T>;
  /** Blocks in the shape of the final layout. */
  skeleton: ReactNode;
  /** Shown when the answer was empty, or there is no such record. */
  empty?: ReactNode;
  /** By default no record, or a list without one. */
  isEmpty?: (data: T) => boolean;
  children: (data: T) => ReactNode;
};

const holdsNothing = (data: unknown) => data === null || (Array.isArray(data) && data.length === 0);

/** Draws the four states of a load: loading, error with its retry, empty, data. */
export function LoadStates<T>({
  load: { data, error, reload },
  skeleton,
  empty,
  isEmpty = holdsNothing,
  children,
}: States<T>) {
  const { t } = useTranslation();
  if (data !== undefined) return empty && isEmpty(data) ? empty : children(data);
  if (error !== null) {
    // To try again would not help.
    if (isMissing(error)) {
      return empty || <EmptyState icon="file-tray-outline" title={t('common.noData')} />;
    }
    return (
      <ErrorRetry onRetry={reload} message={isOffline(error) ? loadErrorText(error) : undefined} />
    );
  }
  return (
    <View accessible accessibilityRole="progressbar" accessibilityLabel={t('common.loading')}>
      <Skeleton>{skeleton}</Skeleton>
    </View>
  );
}

const pull = ({ refreshing, refresh }: Shown<unknown>) => (
  <RefreshControl
    refreshing={refreshing}
    onRefresh={refresh}
    colors={[T.blue]}
    tintColor={T.blue}
  />
);

/** The same in a scroll view with pull-to-refresh. */
export const LoadScroll = <T,>({
  load,
  skeleton,
  empty,
  isEmpty,
  children,
  contentContainerStyle,
  ...scroll
}: States<T> &
  Omit<ScrollViewProps, 'children'> & { ref?: Ref<ComponentRef<typeof ScrollView>> }) => (
  <ScrollView
    keyboardShouldPersistTaps="handled"
    {...scroll}
    contentContainerStyle={[styles.content, contentContainerStyle]}
    refreshControl={pull(load)}
  >
    <LoadStates {...{ load, skeleton, empty, isEmpty, children }} />
  </ScrollView>
);

type ListProps<Item> = Omit<FlatListProps<Item>, 'data' | 'refreshControl' | 'ListEmptyComponent'> &
  Pick<States<unknown>, 'skeleton' | 'empty'> & {
    ref?: Ref<FlatList<Item>>;
    load: Shown<unknown>;
    /** The rows to show: the loaded ones, or those that a search or a filter leaves. */
    data: readonly Item[] | undefined;
  };

/** The same as a list that draws only the rows in sight. */
export const LoadList = <Item,>({
  load,
  skeleton,
  empty,
  contentContainerStyle,
  ...list
}: ListProps<Item>) => (
  <AboveKeyboard>
    <FlatList
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={DISMISS}
      {...list}
      contentContainerStyle={[styles.content, contentContainerStyle]}
      refreshControl={pull(load)}
      ListEmptyComponent={
        <LoadStates load={load} skeleton={skeleton} empty={empty}>
          {() => empty}
        </LoadStates>
      }
    />
  </AboveKeyboard>
);

const styles = StyleSheet.create({ content: { flexGrow: 1, paddingVertical: 16 } });
