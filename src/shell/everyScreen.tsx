import { act, configure, fireEvent, waitFor } from '@testing-library/react-native';
import { type Href, router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';

import { supabase } from '@/data/client';
import { storage } from '@/device/storage';
import { signIn, signOut, useAuth } from '@/session/useAuth';

import { mayOpen } from './access';
import { SCREENS } from './screens';

jest.mock('@/device/notifications', () => jest.requireActual('@/device/notifications.web'));
configure({ asyncUtilTimeout: 30_000 });
jest.setTimeout(300_000);

const TABS = ['pointage', 'journal', 'annonces', 'messagerie', 'profil', 'enfants'];

/** Screens that show what their link names. */
const SHOW_ONE = [
  'album',
  'album-timeline',
  'annonce-detail',
  'enfant',
  'enfant-edit',
  'facturation-detail',
  'journal-detail',
  'messagerie-chat',
  'messagerie-info',
  'moments',
  'parent-galerie',
  'parent-garde',
  'parent-sante',
  'pickup-authorize',
];

/** A failed load, what no text stands for, and texts that lack their value. */
const WRONG = /^(Réessayer|Aucune donnée)$|^[a-z]\w*(\.\w+)+$|undefined|null|NaN|Invalid/;

const unanswered = new Set<object>();
const network = global.fetch;
global.fetch = (...request) => {
  unanswered.add(request);
  return network(...request).finally(() => unanswered.delete(request));
};

/** Until the app asks for nothing any more and nothing turns. */
const settled = () =>
  waitFor(() => {
    const signs = screen.container.queryAll(
      ({ type, props }) =>
        type === 'ActivityIndicator' || props.accessibilityLabel === 'Chargement...',
    );
    if (unanswered.size + signs.length > 0) throw new Error('It goes on loading');
  });

let place = '';
let complaints: string[] = [];
const complain = (...words: unknown[]) => complaints.push(`${place}: ${words.join(' ')}`);

async function open(name: string, params: object) {
  place = name;
  // The home below would load again each time that it comes back.
  const go = router.canDismiss() ? router.replace : router.push;
  await act(async () => go({ pathname: `/(screens)/${name}`, params } as Href));
  await settled().catch(complain);
  expect(screen).toHavePathname(`/${name}`);
}

const first = async (table: string) => {
  const rows = supabase.from(table as 'students').select('id');
  return (await rows.limit(1).throwOnError()).data[0]?.id;
};

/** Starts the app for this person, and answers the first rows that they may read. */
async function start(who: string) {
  await storage.setItem('onboarding_done', 'true');
  await signIn(`${who}@ecole.test`, 'Ecole2027');
  const [child, album, announcement, entry, invoice] = await Promise.all(
    ['students', 'albums', 'announcements', 'pe_daily_records', 'invoices'].map(first),
  );
  await renderRouter('./src/routes');
  // The router's test kit stops the clock.
  jest.useRealTimers();
  await settled();
  return { child, album, announcement, entry, invoice };
}

beforeEach(() => {
  complaints = [];
  jest.spyOn(console, 'error').mockImplementation(complain);
});

afterEach(async () => {
  await signOut();
  await supabase.realtime.disconnect();
});

/** Opens all that this person may open; `empty` is the one place that shows nothing. */
export async function openEveryScreen(who: string, empty: string) {
  const { child, album, announcement, entry, invoice } = await start(who);
  const { id: me, role_name } = useAuth.getState().profile!;
  const given: Record<string, object> = {
    album: { id: album },
    'annonce-detail': { id: announcement },
    'directeur-messagerie-chat': { parentId: me },
    enfant: { id: child },
    'enfant-edit': { id: child },
    'facturation-detail': { invoiceId: invoice },
    'facturation-paiement': { invoiceId: invoice },
    'journal-detail': { id: entry },
    'messagerie-chat': { recipientId: me },
    'personnel-modifier': { staffId: me },
    'profil-edit': { field: 'phone' },
  };
  const look = () => screen.queryAllByText(WRONG).forEach(({ props }) => complain(props.children));

  for (const name of Object.keys(SCREENS).filter((screen) => mayOpen(role_name, screen))) {
    await open(name, given[name] ?? { studentId: child, userId: me });
    look();
  }
  await act(async () => router.dismissTo('/(tabs)'));
  for (place of TABS) {
    await act(async () => router.navigate(`/(tabs)/${place}` as Href));
    await settled().catch(complain);
    look();
  }
  expect(complaints).toEqual([`${empty}: Aucune donnée`]);
}

/** Opens what a link names, where it names nothing or another school's. */
export async function followLinksToNothing(who: string) {
  await start(who);
  const ofOtherSchool = '70000000-0000-4000-8000-000000000201';
  for (const id of [undefined, ofOtherSchool]) {
    const params = id ? { id, studentId: id, userId: id, recipientId: id, invoiceId: id } : {};
    for (const name of SHOW_ONE) {
      await open(name, params);
      if (screen.queryByText('Réessayer')) complain(id);
      await fireEvent.press(screen.getByLabelText('Retour'));
      expect(screen).toHavePathname('/');
    }
  }
  expect(complaints).toEqual([]);
}
