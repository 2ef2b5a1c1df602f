/*
 * Keeps popups from piling up: while the announcement host reports itself active, neither the
 * contract nor the invoices are due. The contract's state is handed in by the caller, the
 * invoices' comes from the reminder hook, and ByItself turns each due flag into the visible flag
 * that its popup gets.
 */
import { useState } from 'react';

import { useAuth } from '@/session/useAuth';
import { AnnouncementPopupHost, ByItself, ContractPopup, ReminderPopup, useOpen } from '@/ui';

import type { ParentDay } from './parentDay';
import { invoicePage } from './parentToDo';
import type { useContractPopup } from './useContractPopup';
import { useReminderPopup } from './useReminderPopup';

type Props = {
  day: ParentDay | undefined;
  contract: ReturnType<typeof useContractPopup>;
  reload: () => void;
};

/** What comes up by itself, one after the other: announcements, a contract to sign, invoices. */
export function ParentPopups({ day, contract, reload }: Props) {
  const openScreen = useOpen();
  const userId = useAuth(({ profile }) => profile?.id ?? null);
  // Starts as true, so that nothing else is due before the announcement host has reported false.
  const [busy, setBusy] = useState(true);
  const { due, invoices, hide, snooze } = useReminderPopup(day);
  return (
    <>
      <AnnouncementPopupHost onActiveChange={setBusy} onSeen={reload} />
      <ByItself layer="contract" due={contract.visible && !busy}>
        {(visible) => (
          <ContractPopup
            visible={visible}
            contract={contract.shown}
            currentUserId={userId}
            onClose={contract.hide}
            onActionDone={() => {
              contract.hide();
              reload();
            }}
          />
        )}
      </ByItself>
      <ByItself layer="invoices" due={due && !busy}>
        {(visible) => (
          <ReminderPopup
            visible={visible}
            invoices={invoices}
            onClose={snooze}
            onPayInvoice={(invoiceId) => {
              // Paying calls hide, while closing without paying calls snooze. Either way of paying
              // puts the popup away before the new screen opens.
              hide();
              openScreen(invoicePage(invoiceId));
            }}
            onPayAll={() => {
              hide();
              openScreen('/parent-factures');
            }}
          />
        )}
      </ByItself>
    </>
  );
}
