import type { ReactNode } from 'react';
import { StyleSheet, Text, type TextProps, View } from 'react-native';

import { isRTL, LINE_END } from '@/device/direction';
import { openExternalUrl } from '@/device/links';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';

import { linksIn, readsFromRight } from '../writtenText';

type Props = Omit<TextProps, 'children'> & {
  children: string;
  /** Goes on in the same line. */
  end?: ReactNode;
};

const sideOf = (text: string) =>
  readsFromRight(text, isRTL) !== isRTL && { textAlign: LINE_END as 'left' | 'right' };

/** What a person wrote, on the side of its own script whatever the app's language. */
export const WrittenText = ({ children, end, style, ...text }: Props) => (
  <Text {...text} style={[style, sideOf(children)]}>
    {children}
    {end}
  </Text>
);

/** The same at full length: each line on its own side, with links that open. */
export const WrittenPage = ({ children, ...line }: Omit<Props, 'end'>) => (
  <View>
    {children.split('\n').map((text, index) =>
      text.trim() === '' ? (
        <View key={index} style={styles.gap} />
      ) : (
        <Text key={index} {...line} style={[line.style, sideOf(text)]}>
          {linksIn(text).map(({ text: piece, link }, place) =>
            link ? (
              <Text
                key={place}
                accessibilityRole="link"
                onPress={() => openExternalUrl(link)}
                style={styles.link}
              >
                {leftToRight(piece)}
              </Text>
            ) : (
              piece
            ),
          )}
        </Text>
      ),
    )}
  </View>
);

const styles = StyleSheet.create({
  gap: { height: 12 },
  link: { color: ink(T.blue), textDecorationLine: 'underline' },
});
