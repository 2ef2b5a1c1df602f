import { getDocumentAsync } from 'expo-document-picker';

/** The size in bytes where the phone tells it. */
type PickedDocument = { uri: string; name: string; size?: number };

/** Files of any kind, copied into the app's cache; none when the person changed their mind. */
export const chooseDocuments = async (): Promise<PickedDocument[]> =>
  (await getDocumentAsync({ multiple: true, base64: false })).assets ?? [];

export const choosePdf = async (): Promise<PickedDocument | undefined> =>
  (await getDocumentAsync({ type: 'application/pdf', base64: false })).assets?.[0];
