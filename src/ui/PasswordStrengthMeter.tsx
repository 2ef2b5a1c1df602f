/*
 * Judges a password while it is typed: a bar of three segments with a word for its strength, and
 * below it the rules, ticked off as they are met. Both judgements come from `passwordRules`; here
 * they are only turned into colours, icons and texts, anew on each render.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';

import { Icon } from './Icon';
import { passwordRules, passwordStrength } from './passwordRules';

/**
 * The keys are the values of `passwordStrength`; a further level would need an entry here and a
 * segment in the bar.
 */
const LEVELS = {
  1: { color: T.red, label: 'profil.mdpWeak' },
  2: { color: T.orange, label: 'profil.mdpMedium' },
  3: { color: T.green, label: 'profil.mdpStrong' },
} as const;

const RULE_TEXTS = {
  len: 'profil.mdpRule8',
  upper: 'profil.mdpRuleUpper',
  lower: 'profil.mdpRuleLower',
  digit: 'profil.mdpRuleDigit',
} as const;

/**
 * Sets the order on the screen. Each name must be a key of `RULE_TEXTS` and of the result of
 * `passwordRules`.
 */
const RULE_NAMES = ['len', 'upper', 'lower', 'digit'] as const;

/** How strong a new password is, and which rules it still misses. */
export function PasswordStrengthMeter({ password }: { password: string }) {
  const { t } = useTranslation();
  // An empty field is not called weak. The hook stands above this, since hooks must run in each
  // render.
  if (password === '') return null;
  const strength = passwordStrength(password);
  const { color, label } = LEVELS[strength];
  const rules = passwordRules(password);
  // Segments up to the strength take its colour: at 2 the first two are orange and the third stays
  // in the separator's colour.
  return (
    <View style={styles.meter}>
      <View style={styles.line}>
        {[1, 2, 3].map((segment) => (
          <View
            key={segment}
            style={[styles.segment, { backgroundColor: segment <= strength ? color : T.separator }]}
          />
        ))}
        <View style={styles.level}>
          <Text style={[styles.levelText, { color: ink(color) }]}>{t(label)}</Text>
        </View>
      </View>
      {RULE_NAMES.map((rule) => (
        <View key={rule} style={styles.rule}>
          <Icon
            name={rules[rule] ? 'checkmark-circle' : 'ellipse-outline'}
            size={16}
            color={rules[rule] ? T.green : T.placeholder}
          />
          <Text style={[styles.ruleText, rules[rule] && styles.kept]}>{t(RULE_TEXTS[rule])}</Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  meter: { gap: 7 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: 3 },
  segment: { flex: 1, height: 5, borderRadius: 3 },
  level: { minWidth: 48, alignItems: 'flex-end' },
  levelText: { fontSize: 12, fontWeight: '700' },
  rule: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  ruleText: { flexShrink: 1, fontSize: 13, color: ink(T.placeholder) },
  kept: { color: ink(T.green) },
});
