/*
 * Gathers the Arabic texts, split by subject into one module each, into a single object. Each
 * module is typed against its French counterpart, so a text is changed in its own module and this
 * one only joins them. Nothing is computed here, and the order of the imports and entries has no
 * effect on lookups.
 */
import { album } from './album.ts';
import { anneeScolaire } from './anneeScolaire.ts';
import { annonces } from './annonces.ts';
import { apiError } from './apiError.ts';
import { appUpdate } from './appUpdate.ts';
import { apropos } from './apropos.ts';
import { auth } from './auth.ts';
import { autoInvoice } from './autoInvoice.ts';
import { cantine } from './cantine.ts';
import { common } from './common.ts';
import { confidentialite } from './confidentialite.ts';
import { contract } from './contract.ts';
import { enfant } from './enfant.ts';
import { facturation } from './facturation.ts';
import { facture } from './facture.ts';
import { garde } from './garde.ts';
import { geoPointage } from './geoPointage.ts';
import { home } from './home.ts';
import { inscription } from './inscription.ts';
import { journal } from './journal.ts';
import { messagerie } from './messagerie.ts';
import { moments } from './moments.ts';
import { notif } from './notif.ts';
import { onboarding } from './onboarding.ts';
import { parametres } from './parametres.ts';
import { parentMenu } from './parentMenu.ts';
import { parents } from './parents.ts';
import { pdf } from './pdf.ts';
import { personnel } from './personnel.ts';
import { pickup } from './pickup.ts';
import { placeholder } from './placeholder.ts';
import { pointage } from './pointage.ts';
import { pointageStaff } from './pointageStaff.ts';
import { presence } from './presence.ts';
import { profil } from './profil.ts';
import { reductions } from './reductions.ts';
import { relances } from './relances.ts';
import { reminders } from './reminders.ts';
import { resetPw } from './resetPw.ts';
import { search } from './search.ts';
import { supply } from './supply.ts';
import { tabs } from './tabs.ts';
import { viewer } from './viewer.ts';

/**
 * The shorthand entries make each import's name the first part of a translation key:
 * 'home.paiement' is looked up as paiement inside home. Renaming an import here therefore changes
 * the keys that callers must use. A new subject needs both its import and its entry, because an
 * import alone leaves its texts out of this object.
 */
export const ar = {
  viewer,
  appUpdate,
  common,
  placeholder,
  apiError,
  auth,
  resetPw,
  tabs,
  home,
  geoPointage,
  supply,
  pointageStaff,
  messagerie,
  personnel,
  pointage,
  journal,
  annonces,
  profil,
  enfant,
  album,
  apropos,
  confidentialite,
  onboarding,
  reductions,
  parametres,
  anneeScolaire,
  facture,
  inscription,
  parents,
  pdf,
  pickup,
  cantine,
  garde,
  autoInvoice,
  notif,
  reminders,
  relances,
  facturation,
  contract,
  search,
  presence,
  moments,
  parentMenu,
};
