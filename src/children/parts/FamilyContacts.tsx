/*
 * Lists the father, the mother and the emergency contact of a family, and opens a sheet with the
 * ways to reach the one pressed. The list builds a complete Contact for each row, so the card in
 * the sheet needs only that and the family's id. Staff can also send a password reset from there;
 * it looks up the account first and goes to its address where that can be read.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Tables } from '@/data/database.types';
import { fetchFamilyAccount, phoneOf } from '@/data/families';
import { failed } from '@/data/result';
import { resetPassword } from '@/data/users';
import { openExternalUrl } from '@/device/links';
import { callLink } from '@/device/phoneNumber';
import { t } from '@/i18n';
import { beginning, leftToRight } from '@/i18n/leftToRight';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { Avatar, BottomSheet, Problem, Sec, useOneAction } from '@/ui';

import { Fact } from './Fact';

/**
 * A null phone or email drops its row in the card. The emergency contact has no email, so it
 * offers no password reset either.
 */
type Contact = { name: string; relation: string; phone: string | null; email: string | null };

/** Whom to call about a child; a press shows the ways to reach them. */
export function FamilyContacts({ family }: { family: Tables<'families'> }) {
  const { t } = useTranslation();
  const [shown, setShown] = useState<Contact | null>(null);
  const { father_name, mother_name, emergency_contact, emergency_relation, email } = family;
  // A missing name leaves a falsy entry, which the filter at the end removes before the last row
  // is worked out. The mother's phone is the secondary one, with the primary as fallback; || is
  // used so that an empty text falls back as well as null. Both parents carry the same email, that
  // of the family.
  const contacts = [
    father_name && {
      color: T.blue,
      title: t('enfant.papa'),
      subtitle: father_name,
      contact: {
        name: father_name,
        relation: t('enfant.papa'),
        phone: phoneOf(family),
        email,
      },
    },
    mother_name && {
      color: T.pink,
      title: t('enfant.maman'),
      subtitle: mother_name,
      contact: {
        name: mother_name,
        relation: t('enfant.maman'),
        phone: family.phone_secondary || family.phone_primary,
        email,
      },
    },
    emergency_contact && {
      color: T.red,
      title: t('enfant.urgence'),
      subtitle: beginning(emergency_contact, ` (${emergency_relation ?? ''})`),
      contact: {
        name: emergency_contact,
        relation: emergency_relation ?? t('enfant.urgence'),
        phone: family.emergency_phone,
        email: null,
      },
    },
  ].filter((row) => !!row);
  // The titles are distinct and so can serve as keys. Red marks the emergency contact, which is
  // how its row gets the phone icon.
  return (
    <Sec title={t('enfant.famille')}>
      {contacts.map(({ color, title, subtitle, contact }, index) => (
        <Fact
          key={title}
          icon={color === T.red ? 'call-outline' : 'person-outline'}
          color={color}
          title={title}
          subtitle={subtitle}
          last={index === contacts.length - 1}
          onPress={() => setShown(contact)}
        />
      ))}
      <BottomSheet visible={shown !== null} onClose={() => setShown(null)} title={shown?.relation}>
        {shown && <ContactCard {...shown} familyId={family.id} onClose={() => setShown(null)} />}
      </BottomSheet>
    </Sec>
  );
}

/** Parents sign in with the account's address, which not everybody here may read. */
async function resetAccount(familyId: string, email: string) {
  // A failed read and a missing account are told apart: the first passes its error on, while the
  // second arrives as null without an error.
  const { data: account, error } = await fetchFamilyAccount(familyId);
  if (error !== null) return failed(error);
  // The contact address is used only when an account exists but its email came back null. Outside
  // a component there is no hook to call, so t is the one imported from the i18n module.
  return account ? resetPassword(account.email ?? email) : failed(t('parents.noAccount'));
}

type CardProps = Contact & { familyId: string; onClose: () => void };

/**
 * The rows depend on one another for last: the phone closes the list when there is no email, the
 * mail when a parent is looking, and otherwise the reset does.
 */
function ContactCard({ name, phone, email, familyId, onClose }: CardProps) {
  const { t } = useTranslation();
  // The reset row is kept from parents, who see the same card without it.
  const forParents = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const [problem, setProblem] = useState<string | null>(null);
  const { run } = useOneAction({ tell: setProblem });
  // Spreading a word splits it by code points, so a first character made of two code units stays
  // whole. 'Ana Bo' gives 'AB'; a double space makes an empty word, which adds nothing.
  const initials = name.split(' ').map((word) => [...word][0] ?? '');
  return (
    <>
      <View style={styles.person}>
        <Avatar initials={initials.join('')} size={48} color={T.blue} />
        <Text style={styles.name}>{name}</Text>
      </View>
      {!!phone && (
        <Fact
          icon="call-outline"
          color={T.green}
          title={leftToRight(phone)}
          last={!email}
          onPress={() => openExternalUrl(callLink(phone))}
        />
      )}
      {!!email && (
        <Fact
          icon="mail-outline"
          color={T.blue}
          title={email}
          last={forParents}
          onPress={() => openExternalUrl(`mailto:${email}`)}
        />
      )}
      {!!email && !forParents && (
        <Fact
          icon="lock-closed-outline"
          color={T.orange}
          title={t('profil.reinitialiserMdp')}
          onPress={() =>
            run('reset', () => resetAccount(familyId, email), {
              success: t('profil.emailEnvoye'),
              done: onClose,
            })
          }
        />
      )}
      <Problem text={problem} />
    </>
  );
}

/**
 * name takes the width beside the avatar, so a long one wraps there.
 */
const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 10 },
  name: { flex: 1, fontSize: 18, fontWeight: '600', color: T.label },
});
