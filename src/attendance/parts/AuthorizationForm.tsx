/*
 * Draws the fields for a new pickup authorisation and reports each edit upwards, keeping no state
 * of its own. The draft and the photos belong to the caller; every input sends just the field it
 * changed, and the new value appears once the caller passes the merged draft back. The chosen
 * method decides the accent colour and whether the card number and photo are asked for.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';

import { F, ink, R, T } from '@/theme/tokens';
import { Button, Field, Icon, type Photos, Pills, TextField } from '@/ui';

import { type AuthorizationDraft, relationChoices } from '../authorizationDraft';

import { PhotoBox } from './PhotoBox';

/**
 * Keyed by the draft's method, so METHODS[draft.method] finds the look of the current choice. The
 * constant assertion keeps icon names and translation keys as literal types; a plain object would
 * widen them to string. A further method needs an entry here and a place in the list of buttons
 * below.
 */
export const METHODS = {
  qr: {
    color: T.indigo,
    icon: 'qr-code-outline',
    title: 'pickup.methodeQR',
    text: 'pickup.methodeQRDesc',
  },
  cin: {
    color: T.orange,
    icon: 'card-outline',
    title: 'pickup.methodeCIN',
    text: 'pickup.methodeCINDesc',
  },
} as const;

type Props = {
  /**
   * Values to show. The form reads the relation 'autre' as the sign to open a free text field,
   * whose text is kept apart in otherRelation.
   */
  draft: AuthorizationDraft;
  /**
   * Used only with the 'cin' method. The remove button takes out index 0 and is shown only while
   * the list has a picture.
   */
  photos: Photos;
  /**
   * Receives a partial draft such as { name } or { cin }, which the caller has to merge; replacing
   * the draft with it would lose the other fields.
   */
  onChange: (values: Partial<AuthorizationDraft>) => void;
};

/** Whom the parent names, and how that person is recognised at the door. */
export function AuthorizationForm({ draft, photos, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <Field title={t('pickup.chooseMethod')}>
        <View style={styles.methods}>
          {(['qr', 'cin'] as const).map((method) => {
            // Pressing a method sends { method } alone. A card number or photo entered before is
            // not cleared here, even though its fields disappear when 'qr' is chosen.
            const { color, icon, title, text } = METHODS[method];
            const selected = method === draft.method;
            return (
              <Pressable
                key={method}
                accessibilityRole="button"
                accessibilityState={{ selected }}
                onPress={() => onChange({ method })}
                style={({ pressed }) => [
                  styles.method,
                  selected && { borderColor: color },
                  pressed && styles.pressed,
                ]}
              >
                <Icon name={icon} size={28} color={color} />
                <Text style={styles.title}>{t(title)}</Text>
                <Text style={styles.text}>{t(text)}</Text>
              </Pressable>
            );
          })}
        </View>
      </Field>
      <Text
        accessibilityRole="header"
        style={[styles.heading, { color: ink(METHODS[draft.method].color) }]}
      >
        {t('pickup.newAuth')}
      </Text>
      <TextField
        title={t('pickup.personName')}
        placeholder={t('pickup.personNamePlaceholder')}
        autoCapitalize="words"
        value={draft.name}
        onChangeText={(name) => onChange({ name })}
      />
      <Field title={t('pickup.relation')}>
        <Pills
          filled
          items={relationChoices(t).map((choice) => ({
            ...choice,
            color: METHODS[draft.method].color,
          }))}
          selected={draft.relation}
          onChange={(relation) => onChange({ relation })}
        />
        {draft.relation === 'autre' && (
          <TextInput
            accessibilityLabel={t('pickup.specifyRelation')}
            placeholder={t('pickup.specifyRelationPlaceholder')}
            placeholderTextColor={T.placeholder}
            value={draft.otherRelation}
            onChangeText={(otherRelation) => onChange({ otherRelation })}
            style={[F.textInput, styles.input]}
          />
        )}
      </Field>
      {draft.method === 'cin' && (
        <>
          <TextField
            title={t('pickup.cinNumber')}
            placeholder={t('pickup.cinPlaceholder')}
            autoCapitalize="characters"
            value={draft.cin}
            onChangeText={(cin) => onChange({ cin })}
          />
          <Field title={t('pickup.personPhoto')}>
            <PhotoBox square photos={photos} source="library" label={t('pickup.addPhoto')} />
            {photos.list.length > 0 && (
              <Button
                label={t('journal.retirerPhoto')}
                color="transparent"
                textColor={T.red}
                onPress={() => photos.remove(0)}
              />
            )}
          </Field>
        </>
      )}
    </>
  );
}

/**
 * A method tile always has a border 2 wide in the card's own colour. Selecting it changes only the
 * colour, so the tile does not grow and push its neighbour.
 */
const styles = StyleSheet.create({
  methods: { flexDirection: 'row', gap: 12 },
  method: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    padding: 14,
    borderWidth: 2,
    borderColor: T.card,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  title: { fontSize: 16, fontWeight: '700', textAlign: 'center', color: T.label },
  text: { fontSize: 13, lineHeight: 18, textAlign: 'center', color: ink(T.placeholder) },
  heading: { marginTop: 24, fontSize: 18, fontWeight: '700' },
  input: { minHeight: 50, marginTop: 12, marginHorizontal: 0 },
});
