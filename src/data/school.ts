/*
 * Reads and changes a school's own record, its logo and its contract texts. The name and logo for
 * headers are kept in memory by school, and every change that goes through `updateSchoolInfo`, a
 * logo put up or removed included, drops that entry so that the next header reads anew.
 */
import { supabase } from './client';
import type { TablesUpdate } from './database.types';
import { store } from './files';
import { changed, failed, mapped, ok, type Result, wrap } from './result';

export type SchoolBrand = { name: string; logo_url: string | null };

async function readBrand(schoolId: string): Promise<SchoolBrand | null> {
  // The error is not looked at: a failed read and a school that is not found both leave `data`
  // null. An empty name counts as no brand too.
  const { data } = await wrap(
    supabase.from('schools').select('name, logo_url').eq('id', schoolId).maybeSingle(),
  );
  return data?.name ? { name: data.name, logo_url: data.logo_url || null } : null;
}

/**
 * Holds the promises, not the brands, so headers that ask at the same time share one request.
 */
const brands = new Map<string, Promise<SchoolBrand | null>>();

/** The school as headers show it, read once a run; null while it cannot be read. */
export async function fetchSchoolBrand(schoolId: string): Promise<SchoolBrand | null> {
  const asked = brands.get(schoolId) ?? readBrand(schoolId);
  brands.set(schoolId, asked);
  const brand = await asked;
  // A null is not kept, so the next call tries again. The comparison spares a newer promise, set
  // while this one was under way after an update had dropped it.
  if (!brand && brands.get(schoolId) === asked) brands.delete(schoolId);
  return brand;
}

/**
 * `single` makes a missing school an error, where `readBrand` takes it for null.
 */
export const fetchSchoolInfo = (schoolId: string) =>
  wrap(
    supabase
      .from('schools')
      .select('id, name, address, city, phone, email, logo_url, ice, if_fiscal, patente, rc, cnss')
      .eq('id', schoolId)
      .single(),
  );

export async function updateSchoolInfo(schoolId: string, values: TablesUpdate<'schools'>) {
  const answer = await changed(
    supabase.from('schools').update(values).eq('id', schoolId).select('id'),
  );
  // Done whatever the answer says, since a write that reports an error may still have been stored.
  // Without it headers would show the old name or logo until the next run.
  brands.delete(schoolId);
  return answer;
}

const LOGOS = 'school-logos';

export async function uploadSchoolLogo(
  schoolId: string,
  base64: string,
  extension = 'jpg',
): Promise<Result<string>> {
  // The time in the name gives a new logo a new address, so a picture cached under the old one is
  // not shown for it.
  const path = `${schoolId}/logo_${Date.now()}.${extension}`;
  const type = extension === 'png' ? 'image/png' : 'image/jpeg';
  const upload = await store(LOGOS, path, base64, { type });
  if (upload.error !== null) return failed(`[storage] ${upload.error}`);
  const address = supabase.storage.from(LOGOS).getPublicUrl(path).data.publicUrl;
  if (!address) return failed("Impossible d'obtenir l'URL publique du logo");
  // The row is changed last, once the file is there to be shown. The prefix of an error tells
  // which of the two steps failed.
  const { error } = await updateSchoolInfo(schoolId, { logo_url: address });
  return error === null ? ok(address) : failed(`[schools] ${error}`);
}

export const removeSchoolLogo = (schoolId: string) =>
  mapped(updateSchoolInfo(schoolId, { logo_url: null }), () => null);

export const fetchContractTexts = (schoolId: string) =>
  wrap(
    supabase
      .from('school_config')
      .select(
        `contract_paiement_text, contract_image_text, contract_parents_text,
         reglement_interieur_text, contract_content_version`,
      )
      .eq('school_id', schoolId)
      .single(),
  );

/** Answers the new version of the texts. */
export const updateContractTexts = (
  schoolId: string,
  texts: Partial<
    Record<
      | 'contract_paiement_text'
      | 'contract_image_text'
      | 'contract_parents_text'
      | 'reglement_interieur_text',
      string | null
    >
  >,
) =>
  wrap(
    supabase.rpc('rpc_update_contract_texts', {
      p_school_id: schoolId,
      p_paiement: texts.contract_paiement_text ?? '',
      p_image: texts.contract_image_text ?? '',
      p_parents: texts.contract_parents_text ?? '',
      p_reglement: texts.reglement_interieur_text ?? '',
    }),
  );
