/*
 * Checks buildPdf by loading what it returns with the real PDF library and comparing page sizes,
 * while reading, writing and compressing files are mocked.
 */
import { PDFDocument } from '@cantoo/pdf-lib';

import { readBase64, writeBase64 } from '@/device/fileTransfer';
import { compressImage } from '@/device/photos';
import { i18n } from '@/i18n';

import { buildPdf, type PaperPage } from './paperPdf';

jest.mock('@/device/fileTransfer');
jest.mock('@/device/photos');
jest.mock('@/device/pdf', () => ({
  loadPdf: async () => jest.requireActual('@cantoo/pdf-lib').PDFDocument,
}));

// One pixel.
const PNG =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
const image: PaperPage = { uri: 'file:///photo', kind: 'image' };
const pdf: PaperPage = { uri: 'file:///scan.pdf', kind: 'pdf' };

/**
 * Sets what compressImage yields for the pictures that follow.
 */
const photo = (base64: string) =>
  jest.mocked(compressImage).mockResolvedValue({ uri: '', base64, width: 0, height: 0 });

test('pictures stand on sheets of their own, pages of a PDF keep their order and size', async () => {
  const scan = await PDFDocument.create();
  scan.addPage([300, 400]);
  scan.addPage([400, 300]);
  const scanned = await scan.saveAsBase64();
  jest.mocked(readBase64).mockResolvedValue(scanned);
  // Hands the content back in place of a file path, so that the result of buildPdf can be loaded
  // directly.
  jest.mocked(writeBase64).mockImplementation(async (base64) => base64);
  photo(PNG);

  const built = await PDFDocument.load(await buildPdf([image, pdf, image]));
  // Two A4 sheets enclose the scan's pages, which proves order and size in one comparison.
  expect(built.getPages().map((page) => Object.values(page.getSize()))).toEqual([
    [595.28, 841.89],
    [300, 400],
    [400, 300],
    [595.28, 841.89],
  ]);
});

test('a picture that a PDF cannot hold is refused', async () => {
  // These bytes begin with "RIFF", which matches neither the PNG nor the JPEG signature.
  photo(btoa('RIFF....WEBP'));
  await expect(buildPdf([image])).rejects.toThrow(i18n.t('contract.imageFormatError'));
});
