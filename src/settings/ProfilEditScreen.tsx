/*
 * Edits the phone number in a single field and saves it through updateOwnProfile. The starting
 * text comes from the route's parameters, not from the auth store, so the caller has to pass the
 * current number. The state from useSave governs the header's button, and its problem text appears
 * under the input.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { F, ink, T } from '@/theme/tokens';
import { Input, ScreenHeader, useGoBack, useSave } from '@/ui';

import { updateOwnProfile } from './ownProfile';

/** Changes the signed-in person's phone number; whatever else is theirs, the settings change. */
export function ProfilEditScreen() {
  const { t } = useTranslation();
  const { field, value = '' } = useLocalSearchParams<{ field?: string; value?: string }>();
  // The parameter only seeds the state; a later change of it does not overwrite what was typed.
  const [phone, setPhone] = useState(value);
  const { state, problem, save } = useSave({
    title: t('profil.telephone'),
    leaveAfter: 1000,
  });
  const goBack = useGoBack();
  // Blanks alone are trimmed to nothing and sent as null, which empties the number. The comparison
  // uses the untrimmed text: '06 ' against '06' counts as a change and is sent as '06'. When
  // nothing differs, `unchanged` carries goBack, otherwise false.
  const handleSave = () =>
    save(() => updateOwnProfile('phone', phone.trim() || null), {
      unchanged: phone === value && goBack,
    });

  // Stands after the hooks because React needs the same hooks in the same order on every render.
  if (field !== 'phone') return <Redirect href="/parametres" />;
  return (
    <View>
      <ScreenHeader
        title={t('profil.telephone')}
        right={
          <Pressable
            accessibilityRole="button"
            disabled={state !== 'ready'}
            hitSlop={12}
            onPress={handleSave}
            style={({ pressed }) => (pressed || state !== 'ready') && styles.dimmed}
          >
            <Text style={styles.save}>{state === 'saving' ? '...' : t('common.ok')}</Text>
          </Pressable>
        }
      />
      <Text style={F.fieldLabel}>{t('profil.telephone')}</Text>
      <Input
        autoFocus
        accessibilityLabel={t('profil.telephone')}
        keyboardType="phone-pad"
        placeholder="06..."
        placeholderTextColor={T.placeholder}
        style={F.textInput}
        value={phone}
        onChangeText={setPhone}
      />
      {problem && (
        <Text accessibilityLiveRegion="polite" style={F.errorHint}>
          {problem}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  save: { fontSize: 17, fontWeight: '600', color: ink(T.blue) },
  dimmed: { opacity: 0.5 },
});
