/*
 * Joins photos and PDF files into one PDF, in the order given, and answers what writeBase64
 * returns for it. A PDF has its pages copied at their own size, a picture is compressed, checked
 * by its first bytes and centred on an A4 sheet.
 */
import { bytesOf } from '@/data/files';
import { readBase64, writeBase64 } from '@/device/fileTransfer';
import { loadPdf } from '@/device/pdf';
import { compressImage } from '@/device/photos';
import { t } from '@/i18n';

export type PaperPage = { uri: string; kind: 'image' | 'pdf' };

/** A4 in points. */
const SHEET = { width: 595.28, height: 841.89 };
const MARGIN = 24;

const startsWith = (bytes: Uint8Array, ...signature: number[]) =>
  signature.every((byte, index) => bytes[index] === byte);

/**
 * One PDF of all pages, each picture on a sheet of its own. Pictures are made smaller first, which
 * also turns them upright: a PDF ignores how the phone was held.
 */
export async function buildPdf(pages: readonly PaperPage[]): Promise<string> {
  const PDFDocument = await loadPdf();
  const pdf = await PDFDocument.create();
  for (const { uri, kind } of pages) {
    if (kind === 'pdf') {
      const source = await PDFDocument.load(bytesOf(await readBase64(uri)));
      const copies = await pdf.copyPages(source, source.getPageIndices());
      for (const page of copies) pdf.addPage(page);
      continue;
    }
    const { base64 } = await compressImage(uri, null, { quality: 0.85 });
    // Falls back to the file itself when compression yields no base64.
    const bytes = bytesOf(base64 || (await readBase64(uri)));
    // The format is read from the content, as the library embeds PNG and JPEG by separate calls.
    const isPng = startsWith(bytes, 0x89, 0x50, 0x4e, 0x47);
    if (!isPng && !startsWith(bytes, 0xff, 0xd8, 0xff))
      throw new Error(t('contract.imageFormatError'));
    const picture = await (isPng ? pdf.embedPng(bytes) : pdf.embedJpg(bytes));
    // A picture of 1000 × 500 is scaled to 547.28 × 273.64, filling the width between the margins,
    // and so lands at x 24.
    const { width, height } = picture.scaleToFit(
      SHEET.width - 2 * MARGIN,
      SHEET.height - 2 * MARGIN,
    );
    pdf.addPage([SHEET.width, SHEET.height]).drawImage(picture, {
      x: (SHEET.width - width) / 2,
      y: (SHEET.height - height) / 2,
      width,
      height,
    });
  }
  return writeBase64(await pdf.saveAsBase64(), `contrat_signe_papier_${Date.now()}.pdf`);
}
