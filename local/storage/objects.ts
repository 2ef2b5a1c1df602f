/*
 * Keeps each stored file as two things that have to agree: a row in `storage.objects` and bytes on
 * disk, found through the row's `version`. Lookups and writes pass the caller's claims to
 * `asCaller`, while `service` stands in where the answer must not depend on who asks. An upload
 * writes the new bytes first, then the row, and drops the old bytes last; a removal deletes the
 * rows first and then their files. In both orders a row that has been written points at bytes that
 * exist.
 */
import { createHash, randomUUID } from 'node:crypto';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

import { asCaller, type Claims } from '../caller.ts';
import { config } from '../config.ts';
import type { Database } from '../database.ts';
import { noBucket, noObject, Refusal } from './refusal.ts';
import type { Place, Upload } from './upload.ts';

export type StoredObject = {
  id: string;
  bucket_id: string;
  name: string;
  version: string;
  metadata: { size: number; mimetype: string; cacheControl: string; eTag?: string } | null;
  created_at: Date;
  updated_at: Date;
};

/** Whether a file may, must or must not be there already. */
export type Mode = 'insert' | 'upsert' | 'update';

type Listing = {
  prefix: string;
  limit: number;
  offset: number;
  search?: string;
  sortBy: { column: string; order: string };
};

/**
 * Used by `findPublic` and `store` for lookups that have to work even if the caller could not read
 * the row.
 */
export const service: Claims = { role: 'service_role' };

/** Rows under the caller's policies, bytes in the folder `files`, one file for each version. */
export function objectsIn(db: Database, files: string) {
  // A version of 'seed' is no file name: such an object is read under its own name from the folder
  // that the configuration gives its bucket, so that bucket must be listed there.
  const fileOf = ({ version, bucket_id: bucket, name }: StoredObject) =>
    version === 'seed'
      ? join(config.bucketFiles.find((entry) => entry.bucket === bucket)!.folder, name)
      : join(files, version);

  // Seed files stay, because they belong to the configured folder. `store` passes undefined when
  // nothing was there before, and `force` makes a file that is already gone no error.
  const forget = async (object: StoredObject | undefined) => {
    if (object && object.version !== 'seed') await rm(fileOf(object), { force: true });
  };

  // Gives undefined both when there is no such row and when the caller's policies hide it.
  async function find({ bucket, name }: Place, claims: Claims) {
    const found = await asCaller(db, claims, (tx) =>
      tx.query<StoredObject>('select * from storage.objects where bucket_id = $1 and name = $2', [
        bucket,
        name,
      ]),
    );
    return found.rows[0];
  }

  // A private bucket gets the same refusal as a missing one. Once the bucket is known to be
  // public, the object is looked up without regard to the caller.
  async function findPublic(place: Place) {
    const bucket = await db.query('select id from storage.buckets where id = $1 and public', [
      place.bucket,
    ]);
    if (bucket.rows.length === 0) throw noBucket();
    return find(place, service);
  }

  /** Those of the names that the caller may read. */
  async function readable(bucket: string, names: string[], claims: Claims) {
    const found = await asCaller(db, claims, (tx) =>
      tx.query<{ name: string }>(
        'select name from storage.objects where bucket_id = $1 and name = any ($2)',
        [bucket, names],
      ),
    );
    return new Set(found.rows.map(({ name }) => name));
  }

  /** Writes the row with the caller's rights; without a file it only tries them. */
  async function writeRow(
    { bucket, name }: Place,
    claims: Claims,
    mode: Mode,
    owner: string | null,
    file?: { version: string; metadata: object; userMetadata: unknown },
  ) {
    // The owner fills a uuid column and a second one from the same parameter, so `$3` is typed as
    // text first and cast from there.
    const insert = `insert into storage.objects
      (bucket_id, name, owner, owner_id, version, metadata, user_metadata)
      values ($1, $2, $3::text::uuid, $3, $4, $5, $6)`;
    const change = `set owner = $3::text::uuid, owner_id = $3, version = $4, metadata = $5,
      user_metadata = $6, updated_at = now()`;
    // All three statements number their parameters alike, so one array serves them. A plain insert
    // fails on a name that is taken, an upsert overwrites that row and keeps its id, and an update
    // may match nothing.
    const statements = {
      insert,
      upsert: `${insert} on conflict (bucket_id, name) do update ${change}`,
      update: `update storage.objects ${change} where bucket_id = $1 and name = $2`,
    };
    await asCaller(db, claims, async (tx) => {
      const result = await tx.query(statements[mode], [
        bucket,
        name,
        owner,
        file?.version,
        file?.metadata,
        file?.userMetadata,
      ]);
      // An update that matches no row raises no database error, so the count has to be checked.
      if (result.affectedRows === 0) throw noObject();
      // By now the statement has passed the policies and constraints; the rollback keeps the trial
      // from leaving a row.
      if (!file) await tx.rollback();
    });
  }

  async function store(
    place: Place,
    upload: Upload,
    claims: Claims,
    mode: Mode,
    owner: string | null,
  ) {
    // Has to be read before the write, which replaces the version that names the old bytes.
    const before = await find(place, service);
    const version = randomUUID();
    // A fresh name leaves the old bytes untouched until the new row is in place.
    await writeFile(join(files, version), upload.bytes);
    const metadata = {
      eTag: `"${createHash('md5').update(upload.bytes).digest('hex')}"`,
      size: upload.bytes.length,
      mimetype: upload.type,
      cacheControl: upload.cacheControl,
      lastModified: new Date().toISOString(),
      contentLength: upload.bytes.length,
      httpStatusCode: 200,
    };
    try {
      const file = { version, metadata, userMetadata: upload.metadata };
      await writeRow(place, claims, mode, owner, file);
    } catch (error) {
      // Only the new bytes go when the row is refused; the earlier object stays whole.
      await rm(join(files, version), { force: true });
      throw error;
    }
    await forget(before);
    const stored = await find(place, service);
    return { Id: stored?.id, Key: `${place.bucket}/${place.name}` };
  }

  /** The files and folders right below a folder. */
  async function list(
    bucket: string,
    { prefix, limit, offset, search = '', sortBy }: Listing,
    claims: Claims,
  ) {
    const columns = ['name', 'created_at', 'updated_at', 'last_accessed_at'];
    // The column becomes a key in the sort below, so a name outside the list is refused instead of
    // sorting by nothing.
    if (!columns.includes(sortBy.column) || !['asc', 'desc'].includes(sortBy.order)) {
      throw new Refusal('400', 'InvalidRequest', 'Invalid request', 'Unknown order');
    }
    // The slash keeps neighbours out: 'a/photos' becomes 'a/photos/', which 'a/photos2/x.jpg' does
    // not start with. An empty prefix stays empty and lists the top.
    const folder = prefix && !prefix.endsWith('/') ? `${prefix}/` : prefix;
    // With the folder 'a/', the name 'a/b/c.jpg' leaves 'b/c.jpg', which still has a slash, so it
    // becomes the entry 'b' with null details; 'a/d.jpg' becomes 'd.jpg' with its own. `distinct
    // on` folds the many files of one subfolder into a single entry. The search matches the start
    // of an entry's name, whatever its case.
    const found = await asCaller(db, claims, (tx) =>
      tx.query(
        `select distinct on (name) * from (
           select split_part(substr(name, length($2) + 1), '/', 1) as name,
             case when is_file then id end as id,
             case when is_file then created_at end as created_at,
             case when is_file then updated_at end as updated_at,
             case when is_file then last_accessed_at end as last_accessed_at,
             case when is_file then metadata end as metadata
           from (select *, strpos(substr(name, length($2) + 1), '/') = 0 as is_file
                 from storage.objects where bucket_id = $1 and starts_with(name, $2)) below
         ) entries where starts_with(lower(name), lower($3))`,
        [bucket, folder, search],
      ),
    );
    const sign = sortBy.order === 'asc' ? 1 : -1;
    // Folders have null dates. As '' they count as 0 against a date, so in ascending order they
    // come before files of the present day.
    const value = (row: unknown) =>
      (row as Record<string, string | Date | null>)[sortBy.column] ?? '';
    const sorted = found.rows.sort((a, b) =>
      value(a) === value(b) ? 0 : value(a) < value(b) ? -sign : sign,
    );
    // Pages are cut after sorting, as the order is only known here: offset 10 and limit 5 give
    // entries 10 to 14, counted from 0.
    return sorted.slice(offset, offset + limit);
  }

  async function remove(bucket: string, names: string[], claims: Claims) {
    const removed = await asCaller(db, claims, async (tx) => {
      // `set local` ends with the transaction, so it has to share one with the delete and come
      // before it.
      await tx.exec(`set local storage.allow_delete_query = 'true'`);
      return tx.query<StoredObject>(
        'delete from storage.objects where bucket_id = $1 and name = any ($2) returning *',
        [bucket, names],
      );
    });
    // The deleted rows carry the versions that lead to their files. Names that were missing or not
    // permitted are simply absent from the result.
    await Promise.all(removed.rows.map(forget));
    return removed.rows;
  }

  return {
    find,
    findPublic,
    readable,
    store,
    // Leaves out the file, so `writeRow` throws what a real write would and then rolls back.
    mayStore: (place: Place, claims: Claims, mode: Mode, owner: string | null) =>
      writeRow(place, claims, mode, owner),
    list,
    remove,
    // Checks no rights itself: the object should come from a lookup that did.
    bytes: (object: StoredObject) => readFile(fileOf(object)),
  };
}
