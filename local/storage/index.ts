/*
 * Answers the storage requests of the official client: reading, uploading, listing, removing and
 * signing addresses. `answer` takes the path apart and picks the step, `objects` checks access and
 * keeps the files, and the function returned at the end turns results and refusals into responses.
 * Signed addresses work in two stages: the rights of the caller are checked when one is made, and
 * its use later runs as `service` on the strength of the token alone.
 */
import type { Claims, Service } from '../caller.ts';
import type { Database } from '../database.ts';
import { now, read, sign } from '../token.ts';
import { objectsIn, service, type Mode, type StoredObject } from './objects.ts';
import { noObject, Refusal, refusalOf } from './refusal.ts';
import { checkUpload, received, type Place } from './upload.ts';

/**
 * One wording for both cases, so the answer does not tell which it was.
 */
const noAccess = 'Either the object does not exist or you do not have access to it';

/**
 * The groups are the kind, the action, the bucket and the file's name, which may contain slashes.
 * `/storage/v1/object/sign/photos/a/b.png` gives `sign`, `photos` and `a/b.png`; without an
 * action, as in a plain upload, that part is empty.
 */
const routes =
  /^\/storage\/v1\/(object|render\/image)(?:\/(upload\/sign|sign|public|authenticated|info|list))?\/([^/]+)(?:\/(.+))?$/;

/** Buckets and their files, as the official client asks for them. */
export function storageService(
  db: Database,
  { key, files }: { key: string; files: string },
): Service {
  const objects = objectsIn(db, files);
  // An address made for reading must not serve for writing, nor either as a session.
  const readKey = `${key} read`;
  const writeKey = `${key} write`;

  function addressOf({ bucket, name }: Place, seconds: number, route = 'object') {
    const token = sign({ url: `${bucket}/${name}`, iat: now(), exp: now() + seconds }, readKey);
    return `/${route}/sign/${bucket}/${name}?token=${token}`;
  }

  /** What a signed address allows, when it was made for this very object. */
  function checkAddress(request: Request, place: Place, addressKey: string) {
    // A missing token is read as an empty string and fails like a forged one. Comparing `url` ties
    // the token to its object, so it cannot open another file.
    const token = read(new URL(request.url).searchParams.get('token') ?? '', addressKey);
    if (typeof token === 'string' || token.url !== `${place.bucket}/${place.name}`) {
      const message =
        token === 'expired' ? '"exp" claim timestamp check failed' : 'invalid signature';
      throw new Refusal('400', 'InvalidJWT', 'InvalidJWT', message);
    }
    return token;
  }

  async function signMany(bucket: string, request: Request, claims: Claims) {
    const { paths, expiresIn } = (await request.json()) as { paths: string[]; expiresIn: number };
    const readable = await objects.readable(bucket, paths, claims);
    // The answer keeps the order of the paths asked for, and one that cannot be read gets its own
    // error without failing the rest.
    return paths.map((path) =>
      readable.has(path)
        ? { error: null, path, signedURL: addressOf({ bucket, name: path }, expiresIn) }
        : { error: noAccess, path, signedURL: null },
    );
  }

  async function signOne(place: Place, request: Request, claims: Claims) {
    // The check belongs here, because whoever uses the address later is not asked for rights
    // again.
    if (!(await objects.find(place, claims))) throw noObject();
    const { expiresIn, transform } = (await request.json()) as {
      expiresIn: number;
      transform?: object;
    };
    return { signedURL: addressOf(place, expiresIn, transform ? 'render/image' : 'object') };
  }

  async function signUpload(place: Place, claims: Claims, mode: Mode, owner: string | null) {
    // Throws unless this caller could store the file now; the upload that follows runs as
    // `service`.
    await objects.mayStore(place, claims, mode, owner);
    const path = `${place.bucket}/${place.name}`;
    // `owner` and `mode` are sealed in the token, so the uploader cannot choose them. It holds for
    // 7200 seconds, two hours.
    const token = sign({ url: path, owner, mode, iat: now(), exp: now() + 7200 }, writeKey);
    return { url: `/object/upload/sign/${path}?token=${token}`, token };
  }

  async function upload(
    place: Place,
    request: Request,
    claims: Claims,
    mode: Mode,
    owner: string | null,
  ) {
    const file = await received(request);
    // Comes before `store`, so a refused file is not kept.
    await checkUpload(db, place, file);
    return objects.store(place, file, claims, mode, owner);
  }

  async function send(object: StoredObject | undefined, request: Request) {
    if (!object) throw noObject();
    const bytes = await objects.bytes(object);
    const headers = new Headers({
      'content-type': object.metadata?.mimetype ?? 'application/octet-stream',
      'cache-control': object.metadata?.cacheControl ?? 'no-cache',
      'last-modified': object.updated_at.toUTCString(),
      'accept-ranges': 'bytes',
    });
    const download = new URL(request.url).searchParams.get('download');
    if (download !== null) {
      // An empty `download` means the file's own name: `a/b/c.png` is saved as `c.png`.
      const name = encodeURIComponent(download || object.name.split('/').at(-1)!);
      headers.set('content-disposition', `attachment; filename*=UTF-8''${name}`);
    }
    // For a file of 1000 bytes, `bytes=0-99` gives the first 100 and `bytes=900-` gives 900 to
    // 999. Both ends are inclusive, hence the `+ 1` for `subarray`. Other forms, such as several
    // ranges, get the whole file.
    const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.get('range') ?? '');
    if (!range) return new Response(bytes, { headers });
    const start = Number(range[1]);
    const end = Math.min(range[2] ? Number(range[2]) : Infinity, bytes.length - 1);
    headers.set('content-range', `bytes ${start}-${end}/${bytes.length}`);
    return new Response(bytes.subarray(start, end + 1), { status: 206, headers });
  }

  async function answerRead(how: string, place: Place, request: Request, claims: Claims) {
    if (how === 'public') return send(await objects.findPublic(place), request);
    if (how === 'sign') {
      // Must come before the lookup, which as `service` does not ask for the caller's own rights.
      checkAddress(request, place, readKey);
      return send(await objects.find(place, service), request);
    }
    const object = await objects.find(place, claims);
    if (how !== 'info') return send(object, request);
    if (!object) throw noObject();
    // The size and type move up into the row itself, and `metadata` goes out empty.
    const { metadata, ...row } = object;
    return { ...row, size: metadata?.size, content_type: metadata?.mimetype, metadata: {} };
  }

  async function answer(request: Request, claims: Claims): Promise<unknown> {
    const { method } = request;
    const path = decodeURIComponent(new URL(request.url).pathname);
    // A resized picture is served as the original.
    const [, , how = '', bucket = '', name = ''] = routes.exec(path) ?? [];
    const place = { bucket, name };
    if (method === 'GET' || method === 'HEAD') return answerRead(how, place, request, claims);

    const owner = claims.sub ?? null;
    const mode = request.headers.get('x-upsert') === 'true' ? 'upsert' : 'insert';
    // A plain path has no action, so its key ends in a space, as in `POST `.
    switch (`${method} ${how}`) {
      case 'POST ':
        return upload(place, request, claims, mode, owner);
      case 'PUT ':
        return upload(place, request, claims, 'update', owner);
      case 'POST upload/sign':
        return signUpload(place, claims, mode, owner);
      case 'PUT upload/sign': {
        // The mode and owner come from the token; the request's own `x-upsert` and claims are not
        // used here.
        const allowed = checkAddress(request, place, writeKey) as unknown as {
          mode: Mode;
          owner: string | null;
        };
        return upload(place, request, service, allowed.mode, allowed.owner);
      }
      case 'POST sign':
        return name ? signOne(place, request, claims) : signMany(bucket, request, claims);
      case 'POST list':
        return objects.list(bucket, await request.json(), claims);
      case 'DELETE ':
        // A name in the path removes one file, otherwise the body lists them under `prefixes`.
        return objects.remove(bucket, name ? [name] : (await request.json()).prefixes, claims);
    }
    throw new Refusal('404', 'NotFound', 'Not found', `Route ${method} ${path} not found`);
  }

  return async (request, claims) => {
    try {
      const reply = await answer(request, claims);
      return reply instanceof Response ? reply : Response.json(reply);
    } catch (error) {
      // Refusals go out with HTTP status 400 and carry their real status in the body as
      // `statusCode`. Other errors are passed on to the caller of the service.
      const refusal = refusalOf(error);
      if (!refusal) throw error;
      return Response.json(
        {
          statusCode: refusal.status,
          code: refusal.code,
          error: refusal.title,
          message: refusal.message,
        },
        { status: 400 },
      );
    }
  };
}
