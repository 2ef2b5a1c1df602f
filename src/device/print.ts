import { File, Paths } from 'expo-file-system';
import { printToFileAsync } from 'expo-print';
import { shareAsync } from 'expo-sharing';

/** Makes a PDF of a page and answers its local address. */
export const printToPdf = async (html: string): Promise<string> =>
  // A4 at 72 points an inch; otherwise it prints on American letter paper. The phone's own size of type would give a
  // contract other pages than the school's copy has.
  (await printToFileAsync({ html, width: 595, height: 842, textZoom: 100 })).uri;

/** Hands a PDF to the system's share sheet, to read, keep, print or send it. */
export const sharePdfFile = (uri: string, title?: string): Promise<void> =>
  shareAsync(uri, { mimeType: 'application/pdf', UTI: 'com.adobe.pdf', dialogTitle: title });

/** Makes a PDF of a page and shares it under the name that others will read. */
export async function sharePdf(html: string, name: string): Promise<void> {
  const named = new File(Paths.cache, `${name.replace(/[^\w-]/g, '_')}.pdf`);
  await new File(await printToPdf(html)).move(named, { overwrite: true });
  await sharePdfFile(named.uri);
}
