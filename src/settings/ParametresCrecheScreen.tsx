/*
 * Lists the school's settings as cards in sections and opens the editor of the card pressed,
 * either a sheet over the list or a screen of its own. useSchoolSettings supplies both the load
 * state and the held values, and cardsOf turns them into sections, which is why the render
 * function takes no argument. A card with an href goes to that route; without one, its id is
 * stored and the sheet of the same id becomes visible.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Cell, LoadScroll, ScreenHeader, Sec, SkeletonSec, useOpen } from '@/ui';

import { AutoInvoiceSheet } from './parts/AutoInvoiceSheet';
import { BankSheet } from './parts/BankSheet';
import { CanteenSheet } from './parts/CanteenSheet';
import { ContractSheet } from './parts/ContractSheet';
import { MessagingSheet } from './parts/MessagingSheet';
import { PositionSheet } from './parts/PositionSheet';
import { RemindersSheet } from './parts/RemindersSheet';
import { SchoolSheet } from './parts/SchoolSheet';
import { cardsOf } from './schoolCards';
import { useSchoolSettings } from './useSchoolSettings';

/** Everything that makes the app this school's own. */
export function ParametresCrecheScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const settings = useSchoolSettings();
  // One id serves all the sheets, so no two are visible together; null means that none is.
  const [open, setOpen] = useState<string | null>(null);
  // Makes the props the sheets share. Pressing the card 'rib' stores that id, so sheet('rib') is
  // visible and the other seven are not. The names passed below must equal the ids from cardsOf:
  // both are plain strings, so a misspelt one compiles but its sheet stays shut.
  const sheet = (card: string) => ({ visible: open === card, onClose: () => setOpen(null) });

  // The sheets stand outside LoadScroll and are therefore mounted before the settings have loaded.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.parametresCreche')} />
      <LoadScroll
        load={settings.load}
        skeleton={
          <>
            <SkeletonSec cells={4} />
            <SkeletonSec cells={3} />
          </>
        }
      >
        {() =>
          cardsOf(settings, t).map(({ title, cards }) => (
            <Sec key={title} title={title}>
              {cards.map(({ id, icon, label, about, badge, href }, index) => (
                <Cell
                  key={id}
                  icon={icon}
                  iconColor={T.blue}
                  title={label}
                  subtitle={about}
                  badge={badge}
                  badgeColor={T.secondary}
                  last={index === cards.length - 1}
                  onPress={() => (href ? openScreen(href) : setOpen(id))}
                />
              ))}
            </Sec>
          ))
        }
      </LoadScroll>
      <SchoolSheet {...sheet('infos')} held={settings.school} />
      <ContractSheet {...sheet('contrat')} held={settings.contract} />
      <BankSheet {...sheet('rib')} held={settings.bank} />
      <AutoInvoiceSheet {...sheet('facturationAuto')} held={settings.autoInvoices} />
      <RemindersSheet {...sheet('relances')} held={settings.reminders} />
      <CanteenSheet {...sheet('cantine')} held={settings.canteen} />
      <PositionSheet {...sheet('geoPointage')} held={settings.position} />
      <MessagingSheet {...sheet('messagerie')} held={settings.messaging} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: T.bg } });
