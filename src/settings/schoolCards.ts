/*
 * Turns the held settings into the titled groups of cards that the hub lists, each badge summing
 * up what is set. Only the `form` of each group is read, so badges show initial values before a
 * first read and follow unsaved typing after it. Nothing is fetched or kept here, so the cards
 * have to be built again when a form or the language changes.
 */
import type { Href } from 'expo-router';
import type { TFunction } from 'i18next';

import { mad } from '@/billing/amounts';
import { inLine } from '@/i18n/leftToRight';
import type { IconName } from '@/ui';

import { numberOr } from './schoolSettings';
import type { SchoolSettings } from './useSchoolSettings';

type Card = {
  id: string;
  icon: IconName;
  label: string;
  about: string;
  /** What is set now. */
  badge?: string;
  /** The screen behind it; a card without one opens the sheet of its name. */
  href?: Href;
};

/**
 * Fields that a group's `initial` leaves out are undefined despite their type, and the filter
 * drops them too: three switches on and two undefined give 3.
 */
const countOn = (...switches: boolean[]) => switches.filter(Boolean).length;

export function cardsOf(
  settings: SchoolSettings,
  t: TFunction,
): { title: string; cards: Card[] }[] {
  // Forms hold text and switches, not column values. A missing account number arrives as '', which
  // is falsy and gives the badge for a bank account still to be set up.
  const { form: bank } = settings.bank;
  // `auto_invoice_day` has no initial value. The badge reads it only when the switch is on, and
  // that starts as false, so no "Jundefined" appears before the first read.
  const { form: invoicing } = settings.autoInvoices;
  const { form: reminders } = settings.reminders;
  // The price is text and goes through `numberOr`: '45' gives 45, while '' or '0' gives 30, the
  // same as the initial price. With '48h' as deadline the badge reads '45 MAD · 48h'.
  const { form: canteen } = settings.canteen;
  // `radius_m` is likewise missing until a read, and is shown only when `enabled` is true.
  const { form: position } = settings.position;
  const { form: messaging } = settings.messaging;
  // The list is empty until it is read and may hold no active year; the badge is then a dash, as
  // it is for a year without a name. Should several be active, the first one counts.
  const year = settings.years.form.find(({ status }) => status === 'active');
  // Slots and reductions that are switched off stay in the held lists and must not be counted. Fee
  // types are counted without such a filter.
  const slots = settings.slots.form.filter(({ is_active }) => is_active);
  const reductions = settings.reductions.form.filter(({ is_active }) => is_active);
  // Each of the five switches stands for one reminder, so the badge runs from 0 to 5 and starts at
  // 3 before the first read.
  const reminding = countOn(
    reminders.reminder_j_minus_3_enabled,
    reminders.reminder_j_plus_1_enabled,
    reminders.reminder_j_plus_7_enabled,
    reminders.reminder_j_plus_15_enabled,
    reminders.reminder_j_plus_30_enabled,
  );
  // Unlike the reminders, a count of 0 shows the text for disabled instead of a number.
  const channels = countOn(messaging.parentToDirector, messaging.parentToTeacher);

  return [
    {
      title: t('parametres.groupeEtablissement'),
      cards: [
        {
          id: 'infos',
          icon: 'business-outline',
          label: t('profil.infosStructure'),
          about: t('parametres.descInfos'),
        },
        {
          id: 'anneeScolaire',
          icon: 'calendar-outline',
          label: t('anneeScolaire.title'),
          about: t('parametres.descAnnee'),
          badge: year?.name || '—',
          href: '/parametres-annee-scolaire',
        },
        {
          id: 'contrat',
          icon: 'document-text-outline',
          label: t('contract.title'),
          about: t('parametres.descContrat'),
          badge: `v${settings.contract.form.contract_content_version}`,
        },
        {
          id: 'rib',
          icon: 'card-outline',
          label: t('contract.rib'),
          about: t('parametres.descRib'),
          badge: t(bank.bank_rib ? 'parametres.configure' : 'parametres.aConfigurer'),
        },
      ],
    },
    {
      title: t('parametres.groupeFacturation'),
      cards: [
        {
          id: 'configFrais',
          icon: 'cash-outline',
          label: t('home.configFrais'),
          about: t('parametres.descFrais'),
          badge: `${settings.feeTypes.form.length} ${t('home.typesFrais', { count: settings.feeTypes.form.length })}`,
          href: '/facturation-config',
        },
        {
          id: 'reductions',
          icon: 'pricetag-outline',
          label: t('reductions.title'),
          about: t('parametres.descReductions'),
          badge: `${reductions.length} ${t('reductions.actives')}`,
          href: '/parametres-reductions',
        },
        {
          id: 'facturationAuto',
          icon: 'repeat-outline',
          label: t('autoInvoice.configTitle'),
          about: t('parametres.descAuto'),
          badge: invoicing.auto_invoice_enabled
            ? inLine(t('autoInvoice.activer'), `J${invoicing.auto_invoice_day}`)
            : t('common.disabled'),
        },
        {
          id: 'relances',
          icon: 'notifications-outline',
          label: t('relances.configTitle'),
          about: t('parametres.descRelances'),
          badge: `${reminding} ${t('relances.actives')}`,
        },
      ],
    },
    {
      title: t('parametres.groupeServices'),
      cards: [
        {
          id: 'cantine',
          icon: 'restaurant-outline',
          label: t('cantine.configTitle'),
          about: t('parametres.descCantine'),
          badge: inLine(
            mad(numberOr(canteen.cantine_occasionnel_prix, 30)),
            canteen.cantine_reservation_deadline,
          ),
        },
        {
          id: 'garde',
          icon: 'time-outline',
          label: t('garde.configTitle'),
          about: t('parametres.descGarde'),
          badge: t('garde.nCreneaux', { count: slots.length }),
          href: '/parametres-garde',
        },
        {
          id: 'aApporter',
          icon: 'cube-outline',
          label: t('supply.title'),
          about: t('parametres.descApporter'),
          href: '/parametres-a-apporter',
        },
      ],
    },
    {
      title: t('parametres.groupePresence'),
      cards: [
        {
          id: 'geoPointage',
          icon: 'location-outline',
          label: t('geoPointage.title'),
          about: t('geoPointage.desc'),
          badge: position.enabled
            ? inLine(t('geoPointage.activer'), `${position.radius_m} m`)
            : t('common.disabled'),
        },
      ],
    },
    {
      title: t('parametres.groupeCommunication'),
      cards: [
        {
          id: 'messagerie',
          icon: 'chatbubbles-outline',
          label: t('messagerie.configTitle'),
          about: t('parametres.descMessagerie'),
          badge:
            channels === 0
              ? t('common.disabled')
              : `${channels} ${t('messagerie.canauxActifs', { count: channels })}`,
        },
      ],
    },
  ];
}
