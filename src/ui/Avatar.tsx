/*
 * Draws a person's picture, or the initials as long as there is no address to draw from. Both
 * shapes get their address from one hook: it takes what is known while drawing, then asks for a
 * signed address and keeps the answer if the same picture is still wanted. A picture that fails to
 * load clears the address, which brings the initials back.
 */
import { Image } from 'expo-image';
import { useEffect, useId, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Stop } from 'react-native-svg';

import { cachedGalleryUrl, galleryPicture, signGalleryUrl } from '@/data/gallery';
import { ink, T } from '@/theme/tokens';

/** The address of a stored picture, and what to call when it does not load. */
function usePicture(uri: string | null | undefined) {
  // The address is kept together with the uri it belongs to. Comparing the two tells at the next
  // drawing, or when an answer arrives, whether the address still fits.
  const [picture, setPicture] = useState(() => ({ uri, address: cachedGalleryUrl(uri) }));
  // While drawing, so that an earlier person's face never stands beside the new name.
  if (picture.uri !== uri) setPicture({ uri, address: cachedGalleryUrl(uri) });

  // The answer is taken when the uri is still the same, no address is there yet and the new one is
  // not empty. Otherwise the same state object is returned, and React keeps what is drawn.
  useEffect(() => {
    if (!uri) return;
    // Also when the address is known by now: it may have become so since the picture was drawn without it.
    signGalleryUrl(uri).then((address) =>
      setPicture((now) => (now.uri === uri && !now.address && address ? { uri, address } : now)),
    );
  }, [uri]);

  // The uri stays, so the effect does not run again and the failed picture is not asked for in a
  // loop. Another uri starts afresh.
  return [picture.address, () => setPicture({ uri, address: null })] as const;
}

type AvatarProps = {
  /** A storage path or an address. */
  uri?: string | null;
  initials: string;
  size?: number;
  color?: string;
  /**
   * Follows the size when not given: a side of 40 gets a radius of 12.
   */
  borderRadius?: number;
  fit?: 'cover' | 'contain';
};

/** A square picture with rounded corners, or initials. */
export function Avatar({
  uri,
  initials,
  size = 40,
  color = T.blue,
  borderRadius = Math.round(size * 0.3),
  fit = 'cover',
}: AvatarProps) {
  const [address, giveUp] = usePicture(uri);
  const square = { width: size, height: size, borderRadius };
  // The address is also the key, so another address mounts a new image instead of changing the
  // source of the old one.
  if (address) {
    return (
      <Image
        key={address}
        source={galleryPicture(address)}
        // The name stands beside it.
        accessibilityLabel=""
        contentFit={fit}
        onError={giveUp}
        style={[square, { backgroundColor: fit === 'contain' ? T.card : `${color}12` }]}
      />
    );
  }
  return <Initials text={initials} shape={square} scale={0.35} color={color} alpha="12" />;
}

type ProfileAvatarProps = {
  uri?: string | null;
  initials: string;
  size?: number;
  ringColors?: readonly [string, string];
  ringWidth?: number;
  ringGap?: number;
  fallbackColor?: string;
};

/** A round picture in a ring of two colours. */
export function ProfileAvatar({
  uri,
  initials,
  size = 80,
  ringColors = [T.orange, T.pink],
  ringWidth = 3,
  ringGap = 3,
  fallbackColor = T.blue,
}: ProfileAvatarProps) {
  const [address, giveUp] = usePicture(uri);
  // Each ring needs an id of its own for its gradient. Characters other than letters and digits
  // are taken out of React's id, because it is used inside "url(#...)".
  const gradient = `pr${useId().replace(/[^a-zA-Z0-9]/g, '')}`;
  // Ring and gap take their room on both sides: 80 less twice 3 + 3 leaves 68 for the picture. The
  // ring's radius is 40 - 1.5 = 38.5, as a stroke lies half on each side of its line, and so its
  // outer edge just touches the square of 80.
  const diameter = size - 2 * (ringWidth + ringGap);
  const circle = { width: diameter, height: diameter, borderRadius: diameter / 2 };
  return (
    <View style={[styles.centred, { width: size, height: size }]}>
      {ringWidth > 0 && (
        <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
          <Defs>
            <LinearGradient id={gradient} x1="0" y1="0" x2="1" y2="1">
              <Stop offset="0" stopColor={ringColors[0]} />
              <Stop offset="1" stopColor={ringColors[1]} />
            </LinearGradient>
          </Defs>
          <Circle
            cx={size / 2}
            cy={size / 2}
            r={size / 2 - ringWidth / 2}
            fill="none"
            stroke={`url(#${gradient})`}
            strokeWidth={ringWidth}
          />
        </Svg>
      )}
      {address ? (
        <Image
          key={address}
          source={galleryPicture(address)}
          accessibilityLabel=""
          contentFit="cover"
          onError={giveUp}
          style={circle}
        />
      ) : (
        <Initials text={initials} shape={circle} scale={0.36} color={fallbackColor} alpha="15" />
      )}
    </View>
  );
}

type InitialsProps = {
  text: string;
  shape: { width: number; height: number; borderRadius: number };
  scale: number;
  /**
   * Must be a hex colour of six digits, because the two digits of alpha are put behind it.
   */
  color: string;
  alpha: string;
};

/**
 * Letters grow with the shape and not with the phone's font setting, which could push them out of
 * it: a width of 40 at a scale of 0.35 gives a size of 14.
 */
const Initials = ({ text, shape, scale, color, alpha }: InitialsProps) => (
  <View aria-hidden style={[styles.centred, shape, { backgroundColor: color + alpha }]}>
    <Text
      allowFontScaling={false}
      style={{ fontSize: Math.round(shape.width * scale), fontWeight: '700', color: ink(color) }}
    >
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({ centred: { alignItems: 'center', justifyContent: 'center' } });
