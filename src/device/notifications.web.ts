/*
 * Gives a browser the phone module's functions without any notifications behind them: permission
 * counts as refused and no tap is reported.
 */
import type * as phone from './notifications';

// The backend reaches phones only.
export const showWhileOpen: typeof phone.showWhileOpen = () => {};
/**
 * Still returns a function, since callers unsubscribe by calling it.
 */
export const onTap: typeof phone.onTap = () => () => {};
export const dismissAll: typeof phone.dismissAll = async () => {};
export const createChannel = async () => null;
export const isAllowed: typeof phone.isAllowed = async () => false;
export const askPermission: typeof phone.askPermission = async () => false;
export const pushToken: typeof phone.pushToken = async () => '';
