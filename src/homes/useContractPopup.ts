import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { type ContractOfChild, isOpen, markContractPopupShown } from '@/data/contracts';

const DAY_MS = 86_400_000;

/** The first contract to sign that has not come up by itself for a day. */
const contractToOffer = (contracts: readonly ContractOfChild[], now: number) =>
  contracts.find(
    (contract) =>
      isOpen(contract) && !(now - Date.parse(contract.last_popup_shown_at ?? '') < DAY_MS),
  );

/**
 * The contract that a parent reads. One to sign comes up by itself, once each time the app is opened, and
 * the one that a notification names at each tap.
 */
export function useContractPopup(contracts: readonly ContractOfChild[] | undefined) {
  const { setParams } = useRouter();
  const { contractId } = useLocalSearchParams<{ contractId?: string }>();
  const [shown, setShown] = useState<ContractOfChild | null>(null);
  const [visible, setVisible] = useState(false);
  const offered = useRef(false);
  useEffect(() => {
    const woken = AppState.addEventListener('change', (state) => {
      if (state === 'active') offered.current = false;
    });
    return () => woken.remove();
  }, []);

  const show = (contract: ContractOfChild) => {
    setShown(contract);
    setVisible(true);
  };
  const offer = useEffectEvent(() => {
    const named = contracts?.find(({ id }) => id === contractId);
    const due =
      named ?? (!visible && !offered.current && contractToOffer(contracts ?? [], Date.now()));
    if (!due) return;
    offered.current = true;
    show(due);
    // So that the next tap names it anew.
    if (named) setParams({ contractId: undefined });
    markContractPopupShown(due.id).catch(() => {});
  });
  useEffect(() => offer(), [contracts, contractId]);

  return { shown, visible, show, hide: () => setVisible(false) };
}
