/*
 * Shows the hero card of a child's profile and answers the taps that start from it: writing to a
 * teacher, paying, allowing a pickup. The teachers of the child's class are loaded here and serve
 * twice, for the subtitle and for the message button. Every destination goes out through `onOpen`.
 * The only state kept is the list of teachers waiting for a choice, which opens `TeacherChooser`
 * beside the card.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { type ClassTeacher, fetchTeachersOfClass } from '@/data/classes';
import { fetchUnpaidInvoices } from '@/data/invoices';
import { ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';
import { useLoad, nameOf } from '@/ui';

import { ageOf, type ChildDetail, parentSubtitle, profileColor } from '../childFacts';
import { ChildAvatar } from './ChildAvatar';
import { ChildMedicalAlerts } from './ChildMedicalAlerts';
import { ChildProfileHeroPastel } from './ChildProfileHeroPastel';
import type { HeaderProps } from './header';
import { PaymentBadge } from './PaymentBadge';
import { TeacherChooser } from './TeacherChooser';

/**
 * The invoices come for the whole family, so those of brothers and sisters are passed over. The
 * caller must have checked `family_id`; a rejected fetch is left to it too.
 */
async function unpaidInvoiceOf({ id, family_id }: ChildDetail) {
  const { data } = await fetchUnpaidInvoices(family_id!);
  return data?.invoices.find(({ student_id }) => student_id === id);
}

type Props = HeaderProps & {
  onInfos: () => void;
  /** None until they are loaded. */
  photoCount: number | undefined;
  /**
   * Not enough by itself: the payment badge also needs the child's status to be `paiement_requis`.
   */
  billingVisible: boolean;
};

/** The card at the top of the profile and what parents do from it. */
export function FamilyHeader({
  child,
  health,
  status,
  offset,
  moments,
  photoCount,
  billingVisible,
  onOpen,
  onHealth,
  onInfos,
  onChanged,
}: Props) {
  const { t } = useTranslation();
  const mayWrite = useAuth(({ msgConfig }) => msgConfig.parentToTeacher);
  const [choice, setChoice] = useState<ClassTeacher[] | null>(null);
  const { class_id, birth_date } = child;
  // A child without a class gets an empty list and no request is made. The load is keyed to the
  // class, so a change of class brings other teachers.
  const teachers = useLoad(
    async () => (class_id ? fetchTeachersOfClass(class_id) : ok([])),
    [class_id],
  );
  const fullName = nameOf(child);

  // The chooser is closed first, so that it is not still open over the card on the way back from
  // the chat.
  const write = (teacher: ClassTeacher) => {
    setChoice(null);
    onOpen({
      pathname: '/messagerie-chat',
      params: {
        recipientId: teacher.id,
        recipientName: nameOf(teacher),
        recipientAvatar: teacher.avatar_url ?? '',
        recipientRole: 'teacher',
        contextLabel: child.first_name && `${t('messagerie.aProposDe')} ${child.first_name}`,
      },
    });
  };

  // Teachers not loaded by the time of the tap are fetched again here; a loaded but empty list is
  // taken as it is. No teacher leads to the message list, one straight to the chat, two or more to
  // the chooser.
  async function openTeacherChat() {
    const known = teachers.data ?? (class_id && (await fetchTeachersOfClass(class_id)).data);
    const [first, ...others] = known || [];
    if (!first) onOpen('/(screens)/messagerie');
    else if (others.length === 0) write(first);
    else setChoice([first, ...others]);
  }

  // A failed lookup counts as no invoice found: the tap then still leads somewhere, to the child's
  // list of invoices.
  async function pay() {
    const invoice = child.family_id ? await unpaidInvoiceOf(child).catch(() => null) : null;
    onOpen(
      invoice
        ? { pathname: '/facturation-detail', params: { invoiceId: invoice.id } }
        : { pathname: '/parent-factures', params: { studentId: child.id } },
    );
  }

  const age = ageOf(birth_date, t);
  // Undefined until the teachers are there, so the subtitle is first built without a name.
  const mainTeacher = teachers.data?.[0];
  return (
    <>
      <ChildProfileHeroPastel
        color={profileColor(child)}
        avatar={
          <ChildAvatar
            viewable
            child={child}
            moments={moments}
            offset={offset}
            onChanged={onChanged}
          />
        }
        fullName={fullName}
        nameBadge={
          child.status === 'paiement_requis' &&
          billingVisible && <PaymentBadge chevron label={t('reminders.payer')} onPress={pay} />
        }
        subtitle={parentSubtitle(child, mainTeacher?.first_name, t)}
        stats={[
          { value: photoCount ?? '…', label: t('enfant.photos') },
          ...(moments.enabled ? [{ value: moments.total, label: t('moments.title') }] : []),
          ...(age ? [age] : []),
        ]}
        status={status}
        medical={<ChildMedicalAlerts compact health={health} onPress={onHealth} />}
        onMessage={mayWrite ? openTeacherChat : undefined}
        onPickup={() =>
          onOpen({
            pathname: '/pickup-authorize',
            params: { studentId: child.id, studentName: fullName },
          })
        }
        onInfos={onInfos}
      />
      <TeacherChooser teachers={choice} onPick={write} onClose={() => setChoice(null)} />
    </>
  );
}
