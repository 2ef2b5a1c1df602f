import { removeCantineMenuFile, uploadCantineMenuImage, upsertMenuImage } from '@/data/canteen';
import { ok, type Result } from '@/data/result';
import { getSchoolId, useAuth } from '@/session/useAuth';

/** Puts a photo in place of the week's menu and answers where it is stored. */
export async function storeMenuPhoto(
  base64: string,
  monday: string,
  previous: string | null,
): Promise<Result<string>> {
  const school = getSchoolId();
  const file = await uploadCantineMenuImage(school, base64, monday);
  if (file.error !== null) return file;
  const row = await upsertMenuImage({
    school_id: school,
    week_start: monday,
    image_url: file.data,
    uploaded_by: useAuth.getState().profile?.id ?? null,
  });
  // Without an answer the week may show the new file all the same. One that stays is no harm.
  if (row.error !== null) return row;
  void removeCantineMenuFile(previous).catch(() => {});
  return ok(file.data);
}
