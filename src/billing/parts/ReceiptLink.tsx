/*
 * Shows a stored receipt as a small picture, or as a document icon, and opens it on a press. Both
 * ways ask for a newly signed address first: the preview when the component mounts or its receipt
 * changes, the opening at the moment of the press.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { signedAfresh } from '@/data/signedFiles';
import { openExternalUrl } from '@/device/links';
import { t } from '@/i18n';
import { ink, R, T } from '@/theme/tokens';
import { Icon, showToast } from '@/ui';

/** Signed anew: a stored address opens nothing. */
export async function openReceipt(stored: string) {
  const address = await signedAfresh(stored);
  // Getting the stored address back unchanged counts as failure, so a message is shown and nothing
  // is opened.
  if (address === stored) showToast(t('common.error'), 'error');
  else await openExternalUrl(address);
}

/** The receipt that a parent has sent, in small; a press opens it. */
export function ReceiptLink({ stored }: { stored: string }) {
  // Hides the imported t within the component, so that its texts follow a change of language.
  // openReceipt is no component and cannot call a hook, which is why it uses the import.
  const { t } = useTranslation();
  const [picture, setPicture] = useState<string | null>(null);
  useEffect(() => {
    // Matches .pdf at the end or right before a query, in either case: "scan.PDF" and
    // "scan.pdf?x=1" count as PDF, "scan.pdf.jpg" does not. A PDF keeps the icon, as no picture is
    // requested for it.
    const isPdf = /\.pdf(\?|$)/i.test(stored);
    if (!isPdf) signedAfresh(stored).then(setPicture);
  }, [stored]);
  // The icon stands in until an address has arrived, and onError brings it back when the picture
  // cannot be loaded.
  return (
    <Pressable
      accessibilityRole="link"
      onPress={() => openReceipt(stored)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {picture ? (
        <Image
          accessibilityLabel=""
          source={picture}
          contentFit="cover"
          onError={() => setPicture(null)}
          style={styles.picture}
        />
      ) : (
        <View style={[styles.picture, styles.document]}>
          <Icon name="document-text-outline" size={22} color={T.blue} />
        </View>
      )}
      <View style={styles.texts}>
        <Text style={styles.title}>{t('facturation.justificatif')}</Text>
        <Text style={styles.link}>{t('facturation.voirJustificatif')}</Text>
      </View>
      <Icon name="open-outline" size={18} color={T.blue} />
    </Pressable>
  );
}

/**
 * Picture and icon share one box of 44 by 44, so the row does not shift when one replaces the
 * other.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 10,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  pressed: { opacity: 0.6 },
  picture: { width: 44, height: 44, borderRadius: 8 },
  document: { alignItems: 'center', justifyContent: 'center', backgroundColor: `${T.blue}10` },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 14, fontWeight: '600', color: T.label },
  link: { fontSize: 13, color: ink(T.blue) },
});
