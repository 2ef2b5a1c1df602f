import type * as phone from './uploadNotice';

// A page works on while it is open, and no longer.
export const startUploadNotice: typeof phone.startUploadNotice = async () => {};
export const updateUploadNotice: typeof phone.updateUploadNotice = async () => {};
export const endUploadNotice: typeof phone.endUploadNotice = async () => {};
