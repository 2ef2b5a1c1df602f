/*
 * Collects the papers of an enrolment: four named ones, each in a form field of its own, and a
 * free list of others. A press starts a picker from the uploads, which calls back with the address
 * of the stored file, and that address is what the form keeps. A field that is null means the
 * paper is not there. One uploading flag covers the whole step, so while it is set no other upload
 * can be started from here.
 */
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, S, T } from '@/theme/tokens';
import { Button, Icon, IconButton, IconTile } from '@/ui';

import type { Change, StepProps } from '../enrolmentForm';
import type { Uploads } from '../useUploads';

import { Section } from './Section';

/**
 * Each entry ties a form field to its label and icon, in the order shown. The constant assertion
 * keeps the field names as literals, which lets them index the form and gives the rows their type.
 * Being required adds a star to the label and blocks nothing here.
 */
const DOCUMENTS = [
  {
    field: 'doc_carnet_sante',
    label: 'inscription.carnetSante',
    icon: 'medkit-outline',
    required: true,
  },
  {
    field: 'doc_carte_identite',
    label: 'inscription.carteIdentite',
    icon: 'card-outline',
    required: true,
  },
  {
    field: 'doc_certificat_naissance',
    label: 'inscription.certificatNaissance',
    icon: 'document-text-outline',
    required: true,
  },
  {
    field: 'doc_photo_enfant',
    label: 'inscription.photoEnfant',
    icon: 'camera-outline',
    required: false,
  },
] as const;

type Props = StepProps & {
  /**
   * Shared by both sections, so the flag of one upload disables the buttons of the other section
   * too.
   */
  uploads: Uploads;
  /** Behind the papers that are there when the upload has come to its end. */
  addOther: (stored: string) => void;
};

/**
 * The named papers can go straight through change, since each replaces its own field whatever the
 * form holds by then. The others share one array, and one built at the press could lose an entry
 * changed during the upload, so addOther is used. Other papers are numbered by position: when the
 * first is deleted, the second becomes number 1.
 */
export function DocumentsStep({ form, change, uploads, addOther }: Props) {
  const { t } = useTranslation();
  // The child's photo has a picker of its own, and the remaining papers, the free ones included,
  // share the other.
  const { uploading, pickDocImage, pickStudentPhoto } = uploads;
  return (
    <>
      <Section title={t('inscription.stepDocuments')}>
        {uploading && <ActivityIndicator color={T.purple} />}
        <View style={styles.card}>
          {DOCUMENTS.map((document, index) => (
            <DocumentRow
              key={document.field}
              {...document}
              first={index === 0}
              stored={form[document.field] !== null}
              uploading={uploading}
              pick={document.field === 'doc_photo_enfant' ? pickStudentPhoto : pickDocImage}
              change={change}
            />
          ))}
        </View>
      </Section>
      <Section title={t('inscription.autresDocuments')}>
        {form.doc_autres.length > 0 && (
          <View style={styles.card}>
            {form.doc_autres.map((stored, index) => (
              <View key={stored} style={[styles.row, index > 0 && styles.parted]}>
                <Icon name="document-outline" size={20} color={T.purple} />
                <Text style={styles.label}>
                  {t('common.ok')} #{index + 1}
                </Text>
                <IconButton
                  icon="close-circle"
                  label={`${t('common.delete')} ${index + 1}`}
                  size={22}
                  color={T.red}
                  onPress={() =>
                    change({ doc_autres: form.doc_autres.filter((other) => other !== stored) })
                  }
                />
              </View>
            ))}
          </View>
        )}
        <Button
          icon="add"
          label={t('inscription.ajouterDocument')}
          color={`${T.purple}15`}
          textColor={T.purple}
          disabled={uploading}
          onPress={() => pickDocImage(addOther)}
        />
      </Section>
    </>
  );
}

/**
 * Indexing by number gives the union of the entries, so a new entry in the list needs no change
 * here.
 */
type RowProps = (typeof DOCUMENTS)[number] & {
  /**
   * The first row has no line above it.
   */
  first: boolean;
  /**
   * Whether there is a file, not its address: the row never needs to show or open it.
   */
  stored: boolean;
  uploading: boolean;
  /**
   * Both pickers are passed under this type, so the row need not know which it got.
   */
  pick: Uploads['pickDocImage'];
  change: Change;
};

/**
 * The upload button stays once a paper is there, and a further upload overwrites the address.
 * Deleting sets the field to null, which turns the tick back into the icon and takes the delete
 * link away. Neither action here removes the file itself; they change the form.
 */
function DocumentRow({
  field,
  label,
  icon,
  required,
  first,
  stored,
  uploading,
  pick,
  change,
}: RowProps) {
  const { t } = useTranslation();
  // Green goes with the tick for a paper that is there, purple with the icon of one that is not.
  const color = stored ? T.green : T.purple;
  return (
    <View style={[styles.row, !first && styles.parted]}>
      <IconTile icon={stored ? 'checkmark' : icon} color={color} />
      <View style={styles.texts}>
        <Text style={styles.label}>
          {t(label)}
          {required && <Text style={styles.red}> *</Text>}
        </Text>
        {stored && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t('common.delete')} ${t(label)}`}
            hitSlop={10}
            onPress={() => change({ [field]: null })}
          >
            <Text style={[styles.delete, styles.red]}>{t('common.delete')}</Text>
          </Pressable>
        )}
      </View>
      <IconButton
        icon="cloud-upload-outline"
        label={`${t('common.add')} ${t(label)}`}
        color={T.purple}
        disabled={uploading}
        onPress={() => pick((address) => change({ [field]: address }))}
        style={styles.upload}
      />
    </View>
  );
}

/**
 * Rows of both sections share these styles. The upload button is a circle, its radius of 24 being
 * half its side of 48, and the two digits after the purple give it a faint tint of that colour.
 */
const styles = StyleSheet.create({
  card: { borderRadius: R.cell, backgroundColor: T.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  texts: { flex: 1, gap: 4 },
  label: { flex: 1, fontSize: 16, color: T.label },
  red: { color: ink(T.red) },
  delete: { fontSize: 14 },
  upload: {
    width: 48,
    height: 48,
    borderRadius: 24,
    backgroundColor: `${T.purple}12`,
  },
});
