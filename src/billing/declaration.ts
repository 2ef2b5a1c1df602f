/*
 * Lets a parent attach a receipt and declare a payment on an invoice. A receipt is picked as a PDF
 * or a photo, checked for size, and later uploaded before the declaration that carries its
 * address; a failed result is handed back at the step where it happens.
 */
import { declarePayment, type PaymentMethod, uploadPaymentReceipt } from '@/data/payments';
import { failed, ok, type Result } from '@/data/result';
import { choosePdf } from '@/device/documents';
import { compressImage } from '@/device/photos';
import { t } from '@/i18n';
import { withSystemUi } from '@/session/appLock';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { openPhotos, type PhotoSource } from '@/ui';

const RECEIPT_MAX_BYTES = 10 * 1024 * 1024;

export type Receipt = {
  uri: string;
  type: string;
  name: string;
  /** Its address once it is uploaded: a second try sends no second copy. */
  stored?: string;
};

export type Declaration = {
  amount: string;
  method: Exclude<PaymentMethod, 'versement'>;
  reference: string;
  notes: string;
  receipt: Receipt | null;
};

export type ReceiptSource = PhotoSource | 'pdf';

/** Null when the person changed their mind. */
export async function pickReceipt(source: ReceiptSource): Promise<Result<Receipt | null>> {
  // A size the picker does not tell counts as 0 and passes; exactly 10 MiB, 10485760 bytes, passes
  // too.
  const tooBig = (bytes = 0) => bytes > RECEIPT_MAX_BYTES;
  if (source === 'pdf') {
    const file = await withSystemUi(choosePdf);
    if (!file) return ok(null);
    if (tooBig(file.size)) return failed(t('home.fichierTropGros'));
    return ok({ uri: file.uri, type: 'application/pdf', name: file.name || 'receipt.pdf' });
  }
  const photos = await openPhotos(source);
  if (photos.error !== null) return photos;
  const [photo] = photos.data;
  if (!photo) return ok(null);
  // Measured on the photo as chosen, before it is compressed.
  if (tooBig(photo.fileSize)) return failed(t('home.fichierTropGros'));
  const { uri } = await compressImage(photo.uri);
  return ok({ uri, type: 'image/jpeg', name: photo.fileName || 'receipt.jpg' });
}

/** Sends the receipt first, then what was paid. */
export async function sendDeclaration(
  invoice: { id: string; family_id: string },
  amount: number,
  { method, reference, notes, receipt }: Declaration,
  id: string,
  onStored: (address: string) => void,
): Promise<Result<unknown>> {
  const school = getSchoolId();
  let address = ok(receipt?.stored ?? null) as Result<string | null>;
  if (receipt && !receipt.stored) {
    // The time keeps two uploads for one invoice apart.
    const key = `${invoice.id}_${Date.now()}`;
    address = await uploadPaymentReceipt(school, key, receipt.uri, receipt.type);
    if (address.error !== null) return address;
    // Told before the declaration goes out: should that fail, the caller can keep the address as
    // stored and the next try skips the upload.
    onStored(address.data!);
  }
  // Blank reference and notes become null, not empty text.
  return declarePayment({
    id,
    invoice_id: invoice.id,
    family_id: invoice.family_id,
    school_id: school,
    amount_mad: amount,
    method,
    reference: reference.trim() || null,
    notes: notes.trim() || null,
    declared_by: getUserId(),
    receipt_url: address.data,
  });
}
