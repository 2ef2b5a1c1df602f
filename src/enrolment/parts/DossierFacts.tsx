/*
 * Lists what a dossier contains in up to three blocks: facts about the child, a link for each
 * paper, and the parents' wishes. The last two blocks appear just when they have something to
 * show. Facts drops rows without a value, so the tables here are written out in full and absent
 * answers are passed on as they are. A paper's address is obtained when its link is pressed, not
 * when the list is drawn.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { FeeType } from '@/data/fees';
import { signGalleryUrl } from '@/data/gallery';
import { signedAfresh } from '@/data/signedFiles';
import { openExternalUrl } from '@/device/links';
import { F, ink, R, S, T } from '@/theme/tokens';
import { Icon, showToast } from '@/ui';

import { type Dossier, type Paper, papersOf } from '../dossier';
import { type Duration, DURATIONS } from '../firstInvoice';

import { Facts } from './Facts';

type Props = { dossier: Dossier; feeTypes: readonly FeeType[] };

/** What the parents have written, sent in and wished for. */
export function DossierFacts({ dossier, feeTypes }: Props) {
  const { t } = useTranslation();
  const comma = t('journal.listSeparator');
  const papers = papersOf(dossier);
  const {
    preferred_group_note: level,
    preferred_services: services,
    preferred_duration: duration,
  } = dossier;
  // An id that feeTypes doesn't hold stands for itself, so the wish still shows. An absent list
  // gives undefined and an empty one an empty string; both count as no wish, and if all three are
  // like that the whole block is left out.
  const wishes = [
    [t('inscription.parentChooseLevel'), level],
    [
      t('inscription.parentChooseServices'),
      services?.map((id) => feeTypes.find((fee) => fee.id === id)?.name ?? id).join(comma),
    ],
    [t('inscription.parentChooseDuration'), duration && t(DURATIONS[duration as Duration])],
  ] as const;
  // The row of papers stays even at zero, because its text still holds the number and is never
  // empty; the birth date stays because of its dash.
  return (
    <>
      <Facts
        rows={[
          [t('home.dateNaissance'), dossier.child_birth_date ?? '—'],
          [t('enfant.genre'), t(dossier.child_gender === 'M' ? 'home.garcon' : 'home.fille')],
          [t('enfant.alimentation'), dossier.pe_alimentation],
          [t('enfant.allergies'), dossier.health_allergies?.join(comma)],
          [t('enfant.medecin'), dossier.health_doctor_name],
          [t('inscription.stepDocuments'), `${papers.length} ${t('common.ok')}`],
        ]}
      />
      {papers.length > 0 && (
        <View style={styles.papers}>
          {papers.map((paper, index) => (
            <PaperLink key={index} paper={paper} first={index === 0} />
          ))}
        </View>
      )}
      {wishes.some(([, wish]) => wish) && (
        <View style={styles.wishes}>
          <View style={styles.heading}>
            <Icon name="person" size={14} color={T.teal} />
            <Text style={[F.sectionTitle, styles.title]}>{t('inscription.parentChoices')}</Text>
          </View>
          <Facts rows={wishes} />
        </View>
      )}
    </>
  );
}

/**
 * A paper with place 2 reads as its label and "#2"; without a place the label stands alone. The
 * separator belongs to the lower of two papers, which is why the first one has to be known.
 */
function PaperLink({ paper: { label, place, stored }, first }: { paper: Paper; first: boolean }) {
  const { t } = useTranslation();
  // The label also picks the signer, so the photo's key must stay the same here and where the
  // papers are built, or its path would go to signedAfresh.
  async function open() {
    // The photo is kept as a path, the scans as addresses that stop working after a year.
    const address =
      label === 'inscription.photoEnfant'
        ? await signGalleryUrl(stored)
        : await signedAfresh(stored);
    // An empty or missing address is taken as a failure, and the toast is what tells the user that
    // the press was noticed.
    if (address) openExternalUrl(address);
    else showToast(t('common.error'), 'error');
  }
  return (
    <Pressable
      accessibilityRole="link"
      onPress={open}
      style={({ pressed }) => [styles.paper, !first && styles.parted, pressed && styles.pressed]}
    >
      <Icon name="document-text-outline" size={20} color={T.blue} />
      <Text style={styles.link}>{place ? `${t(label)} #${place}` : t(label)}</Text>
      <Icon name="open-outline" size={18} color={T.blue} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  papers: { marginTop: 14, borderRadius: R.cell, backgroundColor: T.bg },
  paper: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.g4 },
  pressed: { opacity: 0.6 },
  link: { flex: 1, fontSize: 15, color: ink(T.blue) },
  wishes: { marginTop: 14, padding: 14, borderRadius: R.cell, backgroundColor: `${T.teal}15` },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { paddingHorizontal: 0, paddingTop: 0, paddingBottom: 0, color: ink(T.teal) },
});
