/*
 * Shows photos full screen in a horizontal pager, with a counter, an optional delete button, and
 * buttons that save or share the photo in sight. The outer component handles opening and closing
 * and chooses the root view; the inner one holds one state that ties the current index to the list
 * it was counted in. Swiping updates that index through the list's viewability callback, and a new
 * list corrects it while drawing. The counter, deleting, saving and sharing all read the same
 * index, so they agree on which photo is meant.
 */
import { Image } from 'expo-image';
import { StatusBar } from 'expo-status-bar';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  ActivityIndicator,
  FlatList,
  type FlatListProps,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

import { galleryPicture, renewGalleryUrl } from '@/data/gallery';
import { PagesDirection } from '@/device/direction';
import { shareAddress } from '@/device/share';
import { useAndroidBottomInset, useSideInset } from '@/theme/insets';
import { ink, T } from '@/theme/tokens';

import { Icon, type IconName } from '../Icon';
import { IconButton } from '../IconButton';
import { Layer } from '../Layer';
import { LayerNotice, useNotice } from '../LayerNotice';
import { useOpened } from '../layers';
import { saveToGallery } from './saveToGallery';
import { ZoomableImage } from './ZoomableImage';

/**
 * `photos` is compared by identity, so a new array with the same addresses counts as a new list
 * and has the index looked up again.
 */
type Props = {
  visible: boolean;
  /** Addresses, in the order in which they are leafed through. */
  photos: readonly string[];
  /** How many there are, where not all of them are loaded yet. */
  total?: number;
  /**
   * Read when the pages are first mounted; a later change does not move them.
   */
  initialIndex?: number;
  onClose: () => void;
  zoomable?: boolean;
  /** Asks for the next photos of a long list. */
  onEndReached?: () => void;
  /** For whoever may take the photo in sight away. */
  onRemove?: (index: number) => void;
};

/**
 * Two neighbouring pages cannot both be 51% visible, so at most one counts as seen. That is why
 * `onSeen` may take the first viewable item as the current one.
 */
const IN_SIGHT = { itemVisiblePercentThreshold: 51 };

/** Photos over the whole screen, one a page. */
export default function PhotoViewer({ visible, onClose, zoomable = false, ...pages }: Props) {
  const { t } = useTranslation();
  const shown = useOpened(visible);
  // The gestures of `ZoomableImage` work only below a gesture root; plain images do with a simple
  // view.
  const Root = zoomable ? GestureHandlerRootView : View;
  return (
    <Layer
      transparent
      animationType="fade"
      aria-label={t('home.photos')}
      visible={shown}
      onRequestClose={onClose}
    >
      <StatusBar style="light" />
      <Root style={styles.screen}>
        <Pages {...pages} onClose={onClose} zoomable={zoomable} />
      </Root>
    </Layer>
  );
}

function Pages({
  photos,
  total = 0,
  initialIndex = 0,
  onClose,
  zoomable,
  onEndReached,
  onRemove,
}: Omit<Props, 'visible'>) {
  const { t } = useTranslation();
  const window = useWindowDimensions();
  const bottom = useAndroidBottomInset();
  const side = useSideInset();
  // `photos` is the list in which `index` was counted, and the two must change together. `moves`
  // counts the times the index was corrected, and is part of the list's key.
  const [place, setPlace] = useState({ index: initialIndex, photos, moves: 0 });
  const { index } = place;
  // Loaded anew, the list may have changed before the photo in sight, which stays there.
  if (place.photos !== photos) {
    // Looked up in the former list, since the same index may hold another photo in the new one.
    const seen = place.photos[index];
    // The same position is tried first, so that a list holding one address twice does not jump to
    // its first occurrence.
    const now = photos[index] === seen ? index : photos.indexOf(seen ?? '');
    // With index 1 on 'slide', losing the photo before it gives now = 0, which is a move. A photo
    // that is gone gives -1, and the index is kept.
    const moved = now >= 0 && now !== index;
    // Setting state while drawing makes React draw again before anything is shown. It does not
    // loop, because the new list is stored with the index. Photos appended at the end leave
    // `moves` alone, so the pager is not mounted anew while someone is leafing through it.
    setPlace({ photos, index: moved ? now : index, moves: place.moves + Number(moved) });
  }
  const [saving, setSaving] = useState(false);
  const [sharing, setSharing] = useState(false);
  const { notice, tell } = useNotice();

  // Undefined when the list is empty or the index lies outside it; saving and sharing then do
  // nothing.
  const photo = photos[index];
  // `saveToGallery` answers failures with a result instead of rejecting, so the busy state is
  // cleared after a refusal or an error too.
  async function save() {
    if (!photo || saving) return;
    setSaving(true);
    const result = await saveToGallery(photo);
    setSaving(false);
    if (result === 'ok') tell(t('viewer.enregistree'), true);
    else tell(t(result === 'denied' ? 'viewer.permission' : 'viewer.erreur'), false);
  }

  async function share() {
    if (!photo) return;
    setSharing(true);
    // The address is renewed before it is handed on; the button's busy state covers that wait and
    // not the sharing itself.
    shareAddress(await renewGalleryUrl(photo));
    setSharing(false);
  }

  // The list takes the first function only.
  const [onSeen] = useState((): FlatListProps<string>['onViewableItemsChanged'] => {
    return ({ viewableItems: [seen] }) => {
      // Built once, this function must not read `place` from the outside, where it would see the
      // first value for good; the updater form gets the current one. Between two pages nothing may
      // count as seen, and the index then stays.
      if (seen) setPlace((now) => ({ ...now, index: seen.index ?? 0 }));
    };
  });
  // Leaves 200 points and the bottom inset to the bars above and below. In a window 800 high
  // without an inset, a page is 600 high and its picture box 510.
  const height = window.height - 200 - bottom;
  const box = { width: window.width - 20, height: height * 0.85 };

  // The list reads `initialScrollIndex` when it mounts, so a new width or a corrected index has to
  // change its key to take effect. `getItemLayout` lets it start at a far page without measuring
  // those before. Keys are positions, since an address may occur twice. The counter takes the
  // larger of `total` and the loaded number: 30 loaded out of 80 reads "1 / 80".
  return (
    <>
      <View style={[styles.top, { marginHorizontal: side }]}>
        <IconButton
          icon="close"
          label={t('common.close')}
          size={28}
          color={T.card}
          onPress={onClose}
        />
        <Text style={styles.counter}>{`${index + 1} / ${Math.max(total, photos.length)}`}</Text>
        {onRemove ? (
          <IconButton
            icon="trash-outline"
            label={t('common.delete')}
            size={26}
            color={T.card}
            onPress={() => onRemove(index)}
          />
        ) : (
          <View style={styles.balance} />
        )}
      </View>
      <LayerNotice notice={notice} top={100} />
      <PagesDirection>
        <FlatList
          // A turned phone lays the pages out anew, from the photo that was on the screen.
          key={`${window.width} ${place.moves}`}
          horizontal
          pagingEnabled
          showsHorizontalScrollIndicator={false}
          data={photos}
          keyExtractor={(_, position) => String(position)}
          initialScrollIndex={index}
          getItemLayout={(_, position) => ({
            length: window.width,
            offset: window.width * position,
            index: position,
          })}
          viewabilityConfig={IN_SIGHT}
          onViewableItemsChanged={onSeen}
          onEndReachedThreshold={3}
          onEndReached={onEndReached}
          style={styles.pages}
          renderItem={({ item }) => (
            <View style={[styles.page, { width: window.width, height }]}>
              {zoomable ? (
                <ZoomableImage uri={item} {...box} />
              ) : (
                <Image
                  accessibilityLabel=""
                  source={galleryPicture(item)}
                  contentFit="contain"
                  style={box}
                />
              )}
            </View>
          )}
        />
      </PagesDirection>
      <View style={[styles.bottom, { marginHorizontal: side, paddingBottom: bottom + 16 }]}>
        <Action
          icon="download-outline"
          label={t('viewer.enregistrer')}
          onPress={save}
          busy={saving}
          light
        />
        <Action icon="share-outline" label={t('viewer.partager')} onPress={share} busy={sharing} />
      </View>
    </>
  );
}

type ActionProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  busy?: boolean;
  light?: boolean;
};

/**
 * While busy, the button is disabled and a spinner replaces its icon and text, so a second press
 * cannot start the same work; the accessibility label still names it.
 */
function Action({ icon, label, onPress, busy = false, light = false }: ActionProps) {
  const color = light ? T.label : T.card;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ busy }}
      disabled={busy}
      onPress={onPress}
      style={({ pressed }) => [styles.action, light && styles.light, pressed && styles.pressed]}
    >
      {busy ? (
        <ActivityIndicator color={color} />
      ) : (
        <>
          <Icon name={icon} size={20} color={color} />
          <Text style={[styles.actionLabel, { color: ink(color) }]}>{label}</Text>
        </>
      )}
    </Pressable>
  );
}

/**
 * `balance` is as wide as the close icon, which keeps the counter in the middle when there is no
 * delete button. `pages` does not grow, so the list keeps the height of its pages and the buttons
 * stay right below.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'rgba(0,0,0,0.95)' },
  top: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 50,
    paddingHorizontal: 16,
  },
  counter: { fontSize: 16, fontWeight: '600', fontVariant: ['tabular-nums'], color: T.card },
  balance: { width: 28 },
  pages: { flexGrow: 0 },
  page: { alignItems: 'center', justifyContent: 'center' },
  bottom: { flexDirection: 'row', gap: 12, marginTop: 12, paddingHorizontal: 16 },
  action: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 50,
    borderRadius: 14,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  light: { backgroundColor: T.card },
  pressed: { opacity: 0.7 },
  actionLabel: { fontSize: 16, fontWeight: '600' },
});
