/*
 * Shows a child's identity, early-years profile, family, contract, services and pickup
 * authorizations in one sheet, and opens the smaller sheets that change them. `InfosSheet` owns
 * which of these is open; `Infos` draws the content and reports taps upwards. Child and family
 * come with `child` and are shown at once, while contract, services and authorizations come
 * through `infos` with their own loading states. So there are two reloads: `infos.reload` for the
 * latter and the `reload` prop after an edit of the family.
 */
import type { Href } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ContractSection } from '@/contracts/ContractSection';
import type { Contract } from '@/data/contracts';
import type { Tables } from '@/data/database.types';
import { updateFamily } from '@/data/families';
import { isDirection, isOffice, isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  BottomSheet,
  Cell,
  ContractPopup,
  IconButton,
  type Load,
  LoadStates,
  nameOf,
  Sec,
  SkeletonSec,
  UploadSignedContractSheet,
} from '@/ui';

import { ageOf, type ChildDetail, groupOf, peProfileOf, profileColor } from '../childFacts';
import type { ChildInfos } from '../childInfos';

import { EditFamilySheet } from './EditFamilySheet';
import { Fact } from './Fact';
import { FamilyContacts } from './FamilyContacts';
import { Services } from './Services';
import { WithdrawalSheet } from './WithdrawalSheet';

type Props = {
  visible: boolean;
  onClose: () => void;
  child: ChildDetail;
  infos: Load<ChildInfos>;
  onOpen: (href: Href) => void;
  /** Of the child and its family. */
  reload: () => Promise<void>;
};

/**
 * Statuses of children for whom withdrawal is no longer offered.
 */
const LEFT = ['inactif', 'exclu'];

/** Everything about a child that is not its day: who it is, its family, contract and services. */
export function InfosSheet({ visible, onClose, child, infos, onOpen, reload }: Props) {
  const { t } = useTranslation();
  // Filled from the child by the pencil button, and set back to null to close the edit sheet.
  const [family, setFamily] = useState<Tables<'families'> | null>(null);
  const [archiving, setArchiving] = useState(false);
  // Null while neither of the two signing sheets is open.
  const [signing, setSigning] = useState<Signing | null>(null);
  // Undefined until the infos are loaded; without a contract the signing sheets are not mounted at
  // all.
  const contract = infos.data?.contract;
  // At this address the school opens the family's account: a teacher only reads it.
  const mayChangeEmail = useAuth(
    ({ profile }) =>
      profile !== null &&
      (isDirection(profile.role_name) ||
        isOffice(profile.role_name) ||
        child.families?.parent_user_id === profile.id),
  );
  // A sheet would lie over what it leads to.
  const leave = (next: () => void) => {
    // The sheet is closed before the next step runs, be it a navigation or the opening of another
    // sheet. Signing does not pass through here: its sheets open while this one stays.
    onClose();
    next();
  };
  // The edit, withdrawal and signing sheets are siblings of the main sheet, not its children, so
  // they can be open after it has closed. The email field is in the list only for those who may
  // change it. A main phone number cleared to an empty string is handed on as undefined.
  return (
    <>
      <BottomSheet
        visible={visible}
        onClose={onClose}
        title={t('profil.parametres')}
        titleRight={
          child.families && (
            <IconButton
              icon="pencil-outline"
              label={t('enfant.modifierFamille')}
              size={22}
              onPress={() => leave(() => setFamily(child.families))}
            />
          )
        }
      >
        <View style={styles.page}>
          <Infos
            child={child}
            infos={infos}
            onOpen={(href) => leave(() => onOpen(href))}
            onArchive={() => leave(() => setArchiving(true))}
            onSign={setSigning}
          />
        </View>
      </BottomSheet>
      {contract && (
        <SigningSheets
          contract={contract}
          signing={signing}
          onClose={() => setSigning(null)}
          reload={infos.reload}
        />
      )}
      <EditFamilySheet
        family={family}
        fields={[
          ['father_name', t('home.nomPere')],
          ['mother_name', t('home.nomMere')],
          ['phone_primary', t('home.telephonePrincipal')],
          ['phone_secondary', `${t('profil.telephone')} 2`],
          ...(mayChangeEmail ? [['email', t('profil.email')] as const] : []),
          ['address', t('home.adresse')],
          ['city', t('home.ville')],
          ['emergency_contact', t('enfant.contactUrgence')],
          ['emergency_phone', t('enfant.telUrgence')],
          ['emergency_relation', t('enfant.relationUrgence')],
        ]}
        onClose={() => setFamily(null)}
        // A child must stay within reach: its family keeps its number until there is another.
        save={(id, values) =>
          updateFamily(id, { ...values, phone_primary: values.phone_primary || undefined })
        }
        reload={reload}
        message={t('enfant.familleModifiee')}
      />
      <WithdrawalSheet visible={archiving} child={child} onClose={() => setArchiving(false)} />
    </>
  );
}

type InfosProps = Pick<Props, 'child' | 'infos' | 'onOpen'> & {
  onArchive: () => void;
  onSign: (signing: Signing) => void;
};

/**
 * The role decides three things here: parents get identity rows that lead nowhere, services they
 * can only read, and a single row to authorize a pickup in place of the two for scanning and
 * manual pickup.
 */
function Infos({ child, infos, onOpen, onArchive, onSign }: InfosProps) {
  const { t } = useTranslation();
  const user = useAuth(({ profile }) => profile);
  const role = user?.role_name ?? '';
  const forParents = isParent(role);
  const studentId = child.id;
  const studentName = nameOf(child);
  // Returns the handler rather than opening anything, so it can be given to `onPress` directly.
  // Both pickup screens take the same params.
  const openPickup = (pathname: '/pickup-authorize' | '/pickup-manual') => () =>
    onOpen({ pathname, params: { studentId, studentName } });
  // Only the middle part waits for `infos`; what comes from `child` and the pickup rows stay
  // usable while it loads or fails. A change to the contract is written into the loaded data
  // without fetching again. Withdrawal needs both the direction's role and a status outside
  // `LEFT`.
  return (
    <>
      <Identity child={child} onOpen={forParents ? undefined : onOpen} />
      <EarlyYears child={child} onOpen={onOpen} />
      {child.families && <FamilyContacts family={child.families} />}
      <LoadStates load={infos} skeleton={<SkeletonSec cells={4} />}>
        {({ contract, services, authorizations }) => (
          <>
            {contract && (
              <ContractSection
                contract={contract}
                onChange={(changed) => infos.update((now) => ({ ...now, contract: changed }))}
                onSign={() => onSign('popup')}
                onUploadPaper={() => onSign('upload')}
              />
            )}
            {services.length > 0 && (
              <Services services={services} readOnly={forParents} reload={infos.reload} />
            )}
            <Sec title={t('pickup.activeAuthorizations')}>
              {authorizations.map(({ id, authorized_name, authorized_relation }, index) => (
                <Fact
                  key={id}
                  icon="shield-checkmark-outline"
                  color={T.green}
                  title={authorized_name}
                  subtitle={authorized_relation}
                  last={index === authorizations.length - 1}
                />
              ))}
              {authorizations.length === 0 && (
                <Text style={styles.nobody}>{t('pickup.noActiveAuth')}</Text>
              )}
            </Sec>
          </>
        )}
      </LoadStates>
      <Sec>
        {forParents ? (
          <Fact
            icon="qr-code-outline"
            color={T.green}
            title={t('pickup.authorizePickup')}
            onPress={openPickup('/pickup-authorize')}
          />
        ) : (
          <>
            <Fact
              icon="qr-code-outline"
              color={T.green}
              title={t('pickup.scanRetrait')}
              onPress={() => onOpen('/retrait')}
              last={false}
            />
            <Fact
              icon="card-outline"
              color={T.indigo}
              title={t('pickup.manualRetrait')}
              onPress={openPickup('/pickup-manual')}
            />
          </>
        )}
      </Sec>
      {isDirection(role) && !LEFT.includes(child.status) && (
        <Sec>
          <Cell
            icon="archive-outline"
            iconColor={T.red}
            title={t('enfant.desinscrire')}
            red
            last
            onPress={onArchive}
          />
        </Sec>
      )}
    </>
  );
}

type ChildProps = Pick<Props, 'child'>;

/** For the staff, each row leads to where it is changed. */
function Identity({ child, onOpen }: ChildProps & Partial<Pick<Props, 'onOpen'>>) {
  const { t } = useTranslation();
  const { id, birth_date, gender } = child;
  const age = ageOf(birth_date, t);
  // A null text drops its row, as with a missing gender. The class falls back on an empty string
  // instead, so its row stays for a child without a group. With `2021-03-04`, an age value of 3
  // and the label `ans`, the birth row reads `2021-03-04 (3 ans)`.
  const rows = [
    ['person-outline', T.blue, 'enfant.nomComplet', nameOf(child)],
    [
      'calendar-outline',
      T.orange,
      'enfant.naissance',
      age && `${birth_date} (${age.value} ${age.label})`,
    ],
    ['school-outline', T.indigo, 'enfant.classe', groupOf(child) ?? ''],
    [
      gender === 'M' ? 'male-outline' : 'female-outline',
      gender === 'M' ? T.blue : T.pink,
      'enfant.genre',
      gender && t(gender === 'M' ? 'enfant.garcon' : 'enfant.fille'),
    ],
  ] as const;
  // Filtered before drawing, so that `last` counts the rows really shown: if one of the four is
  // dropped, the row at index 2 ends the section.
  const shown = rows.filter(([, , , text]) => text !== null);
  return (
    <Sec title={t('enfant.identite')}>
      {shown.map(([icon, color, title, text], index) => (
        <Fact
          key={title}
          icon={icon}
          color={color}
          title={t(title)}
          subtitle={text}
          last={index === shown.length - 1}
          onPress={
            onOpen &&
            (() => onOpen({ pathname: '/enfant-edit', params: { id, section: 'identite' } }))
          }
        />
      ))}
    </Sec>
  );
}

/**
 * Food, hygiene, nap and colour, shown to parents and staff alike. The food and colour rows both
 * open the same section of the edit screen.
 */
function EarlyYears({ child, onOpen }: ChildProps & Pick<Props, 'onOpen'>) {
  const { t } = useTranslation();
  // Empty food or hygiene shows a dot. The nap reads "no" only for an explicit `false`, so a
  // profile that says nothing about it reads "yes".
  const { alimentation, hygiene, sieste } = peProfileOf(child);
  const edit = () => onOpen({ pathname: '/enfant-edit', params: { id: child.id, section: 'pe' } });
  return (
    <Sec title={t('enfant.profilPE')}>
      <Fact
        color={T.orange}
        icon="nutrition-outline"
        title={t('enfant.alimentation')}
        subtitle={alimentation || '·'}
        last={false}
        onPress={edit}
      />
      <Fact
        color={T.teal}
        icon="water-outline"
        title={t('enfant.hygiene')}
        subtitle={hygiene || '·'}
        last={false}
      />
      <Fact
        color={T.indigo}
        icon="moon-outline"
        title={t('enfant.sieste')}
        subtitle={t(sieste === false ? 'common.no' : 'common.yes')}
        last={false}
      />
      <Cell
        icon="color-palette-outline"
        iconBg={profileColor(child)}
        iconColor={T.card}
        title={t('enfant.couleur')}
        subtitle={t('enfant.personnaliser')}
        last
        onPress={edit}
      />
    </Sec>
  );
}

/**
 * One value for both sheets, so they cannot be open together.
 */
type Signing = 'popup' | 'upload';
type SigningProps = {
  contract: Contract;
  signing: Signing | null;
  onClose: () => void;
  reload: () => Promise<void>;
};

/** Beside the sheet that opens them: its own content is taken down, with the pages photographed so far. */
function SigningSheets({ contract, signing, onClose, reload }: SigningProps) {
  const userId = useAuth(({ profile }) => profile?.id ?? null);
  // Closes at once and does not wait for the reload, which brings in the contract as it stands
  // after the action.
  const done = () => {
    onClose();
    reload();
  };
  // Both stay mounted as long as there is a contract, and `signing` only switches their
  // visibility. Rendering them conditionally would throw away their state at each closing.
  return (
    <>
      <ContractPopup
        visible={signing === 'popup'}
        contract={contract}
        currentUserId={userId}
        onActionDone={done}
        onClose={onClose}
      />
      <UploadSignedContractSheet
        visible={signing === 'upload'}
        contractId={contract.id}
        uploadedBy={userId}
        onSuccess={done}
        onClose={onClose}
      />
    </>
  );
}

/**
 * The negative margin lets the background reach 20 beyond the content's edge on both sides.
 */
const styles = StyleSheet.create({
  // The cards of the sections stand out on the page's colour.
  page: { marginHorizontal: -20, paddingTop: 16, backgroundColor: T.bg },
  nobody: { padding: 16, fontSize: 15, color: ink(T.placeholder) },
});
