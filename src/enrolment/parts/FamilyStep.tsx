/*
 * Asks for the child's family: either one already known is picked from a list, or a new one's
 * details are typed in. The switch between the two appears just when there are families to pick
 * from, and form.useExistingFamily decides which half is drawn. The components hold no state of
 * their own; even the search text and the wish to see more rows go to the form through change.
 * Switching and picking pass through withFamily, while the plain fields call change directly.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { fetchFamiliesSimple } from '@/data/families';
import type { Answered } from '@/data/result';
import { fold } from '@/i18n/fold';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import { AutocompleteField, Icon, InputField, Pills, SearchField } from '@/ui';

import { lastNameOf, type StepProps, withFamily } from '../enrolmentForm';
import { MOROCCAN_CITIES } from '../suggestions';
import type { EmailCheck } from '../useEmailCheck';

import { Section } from './Section';

/**
 * One element of the list that fetchFamiliesSimple answers with; taken from the function's type,
 * it follows changes to that query.
 */
export type KnownFamily = Answered<typeof fetchFamiliesSimple>[number];

type Props = StepProps & {
  /** Among which a staff member may pick the child's. */
  families: readonly KnownFamily[];
  /**
   * Needed for a new family alone; FamilyChoice doesn't take it.
   */
  emailCheck: EmailCheck;
};

/**
 * Switching in either direction hands on a null selectedFamilyId, so a family picked earlier isn't
 * carried into the other mode. With no families the pills are absent, and the form stays in the
 * mode that it holds.
 */
export function FamilyStep({ form, change, families, emailCheck }: Props) {
  const { t } = useTranslation();
  return (
    <Section title={t('home.infosFamille')}>
      {families.length > 0 && (
        <Pills
          items={[
            { id: 'new', label: t('home.nouvelleFamille'), icon: 'add-circle', color: T.orange },
            { id: 'existing', label: t('enfant.famille'), icon: 'people', color: T.orange },
          ]}
          selected={form.useExistingFamily ? 'existing' : 'new'}
          onChange={(id) =>
            change(
              withFamily(form, { useExistingFamily: id === 'existing', selectedFamilyId: null }),
            )
          }
        />
      )}
      {form.useExistingFamily ? (
        <FamilyChoice form={form} change={change} families={families} />
      ) : (
        <FamilyFields form={form} change={change} emailCheck={emailCheck} />
      )}
    </Section>
  );
}

/**
 * The father's name comes first, then the mother's, then a dash, which also gives the tile its
 * character when neither name is known.
 */
const parentOf = ({ father_name, mother_name }: KnownFamily) => father_name ?? mother_name ?? '—';

/**
 * Rows drawn until the user asks for more.
 */
const FEW = 8;
/**
 * The limit after asking for more. Of 120 matches 8 are drawn at first and then 50; the other 70
 * are reached by narrowing the search.
 */
const MANY = 50;

/**
 * The search goes over the whole list and the cut comes afterwards, so a family beyond the drawn
 * rows is still found by typing. The link for more appears from the ninth match on: with exactly 8
 * there is nothing left to show.
 */
function FamilyChoice({ form, change, families }: Omit<Props, 'emailCheck'>) {
  const { t } = useTranslation();
  const { familySearch, showAllFamilies } = form;
  // Folded like the names below, so that both sides are compared in the same form. An empty
  // search, or one of spaces alone, gives an empty string, which every name includes, so all
  // families are found.
  const wanted = fold(familySearch).trim();
  // Both names form one text with a space between them, so a search may run from the end of the
  // father's name into the mother's. A missing name counts as empty, which keeps the word "null"
  // from being searched.
  const found = families.filter(({ father_name, mother_name }) =>
    fold(`${father_name ?? ''} ${mother_name ?? ''}`).includes(wanted),
  );
  return (
    <>
      <SearchField
        placeholder={t('common.search')}
        value={familySearch}
        onChangeText={(text) => change({ familySearch: text })}
      />
      <View style={styles.list}>
        {found.slice(0, showAllFamilies ? MANY : FEW).map((family, index) => {
          // The search doesn't touch the choice: when the chosen family is filtered out no row is
          // marked, yet the form still holds its id.
          const selected = family.id === form.selectedFamilyId;
          return (
            <Pressable
              key={family.id}
              accessibilityRole="button"
              accessibilityState={{ selected }}
              onPress={() => {
                // A name that was corrected since stays.
                if (selected) return;
                // The last name stands after the spread so that it wins over one that withFamily's
                // result might carry. Family and name go out in a single change, so the form isn't
                // left with one family's id and another's name.
                change({
                  ...withFamily(form, { useExistingFamily: true, selectedFamilyId: family.id }),
                  child_last_name: lastNameOf(family),
                });
              }}
              style={({ pressed }) => [
                styles.family,
                index > 0 && styles.parted,
                selected && styles.selected,
                pressed && styles.pressed,
              ]}
            >
              <View style={styles.tile}>
                <Text style={styles.initial}>{parentOf(family)[0]}</Text>
              </View>
              <View style={styles.texts}>
                <Text style={styles.name}>{parentOf(family)}</Text>
                {!!family.phone_primary && (
                  <Text style={styles.phone}>{leftToRight(family.phone_primary)}</Text>
                )}
              </View>
              {selected && <Icon name="checkmark-circle" size={22} color={T.orange} />}
            </Pressable>
          );
        })}
        {found.length === 0 && <Text style={styles.nobody}>{t('common.empty')}</Text>}
      </View>
      {!showAllFamilies && found.length > FEW && (
        <Pressable
          accessibilityRole="button"
          hitSlop={12}
          onPress={() => change({ showAllFamilies: true })}
        >
          <Text style={styles.more}>{t('common.voirPlus')}</Text>
        </Pressable>
      )}
    </>
  );
}

/**
 * Each field hands over an object with its own key alone, so change has to merge it into the form,
 * not replace the form with it. Nothing is checked here: the hint below the phone numbers and the
 * status below the email address inform the user but stop nothing.
 */
function FamilyFields({ form, change, emailCheck }: Omit<Props, 'families'>) {
  const { t } = useTranslation();
  return (
    <>
      <InputField
        label={t('home.nomPere')}
        placeholder={t('placeholder.nomPere')}
        autoCapitalize="words"
        icon="person"
        value={form.father_name}
        onChange={(father_name) => change({ father_name })}
      />
      <InputField
        label={t('home.nomMere')}
        placeholder={t('placeholder.nomMere')}
        autoCapitalize="words"
        icon="person"
        iconColor={T.pink}
        value={form.mother_name}
        onChange={(mother_name) => change({ mother_name })}
      />
      <InputField
        label={t('home.telephonePere')}
        placeholder={t('placeholder.telephone')}
        keyboardType="phone-pad"
        icon="call"
        iconColor={T.green}
        value={form.phone_primary}
        onChange={(phone_primary) => change({ phone_primary })}
      />
      <InputField
        label={t('home.telephoneMere')}
        placeholder={t('placeholder.telephone')}
        keyboardType="phone-pad"
        icon="call"
        iconColor={T.green}
        value={form.phone_secondary}
        onChange={(phone_secondary) => change({ phone_secondary })}
      />
      <Text style={styles.hint}>{t('home.telephoneAuMoinsUn')}</Text>
      <InputField
        label={t('profil.email')}
        placeholder={t('placeholder.email')}
        keyboardType="email-address"
        autoCapitalize="none"
        icon="mail"
        value={form.email}
        onChange={(email) => change({ email })}
      />
      <EmailStatus {...emailCheck} />
      <InputField
        label={t('home.adresse')}
        placeholder={t('placeholder.adresse')}
        icon="location"
        iconColor={T.red}
        value={form.address}
        onChange={(address) => change({ address })}
      />
      <AutocompleteField
        label={t('home.ville')}
        placeholder={t('placeholder.ville')}
        options={MOROCCAN_CITIES}
        icon="globe"
        iconColor={T.teal}
        value={form.city}
        onChange={(city) => change({ city })}
      />
    </>
  );
}

/**
 * A check under way goes before an earlier answer, so a result for the previous address isn't
 * shown while the next one is awaited.
 */
function EmailStatus({ checking, taken }: EmailCheck) {
  const { t } = useTranslation();
  // Null means that there is no answer yet and must be told apart from false, which would announce
  // the address as free.
  if (!checking && taken === null) return null;
  // The const assertions keep each pair a tuple, so that text and color are both known to be there
  // when it is taken apart.
  const [text, color] = checking
    ? ([t('inscription.emailVerification'), T.placeholder] as const)
    : taken
      ? ([t('home.emailDejaUtilise'), T.red] as const)
      : ([t('inscription.emailDisponible'), T.green] as const);
  // Being polite, the live region lets Android's screen reader finish what it is saying before it
  // reads out a new status.
  return (
    <Text accessibilityLiveRegion="polite" style={[styles.hint, { color: ink(color) }]}>
      {text}
    </Text>
  );
}

/**
 * The list hides its overflow so that the tint of a selected first or last row follows the rounded
 * corners. The hint's negative margin draws it closer to the field that it explains.
 */
const styles = StyleSheet.create({
  list: { borderRadius: R.cell, overflow: 'hidden', backgroundColor: T.card },
  family: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  selected: { backgroundColor: `${T.orange}15` },
  pressed: { opacity: 0.6 },
  tile: {
    width: 36,
    height: 36,
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${T.orange}18`,
  },
  initial: { fontSize: 16, fontWeight: '700', color: ink(T.orange) },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, color: T.label },
  phone: { fontSize: 13, color: ink(T.placeholder) },
  nobody: { padding: 20, fontSize: 15, textAlign: 'center', color: ink(T.placeholder) },
  more: { paddingVertical: 4, fontSize: 15, textAlign: 'center', color: ink(T.blue) },
  hint: { marginTop: -8, fontSize: 13, color: ink(T.placeholder) },
});
