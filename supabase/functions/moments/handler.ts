import { callerClient, serviceClient } from '../_shared/caller.ts';
import { endpoint, Refusal } from '../_shared/endpoint.ts';

type Answer = PromiseLike<{
  data: unknown;
  error: { message: string } | null;
  status: number;
}>;

/** The phone reads the code that a refusal begins with; only a person without a session gets 401. */
async function asked<T>(request: Answer): Promise<T> {
  const { data, error, status } = await request;
  if (!error) return data as T;
  if (status === 401) throw new Refusal('UNAUTHENTICATED: Session expirée, reconnectez-vous', 401);
  if (/^[A-Z_]+: /.test(error.message)) throw new Refusal(error.message, status);
  throw error;
}

const READABLE_SECONDS = 7200;

/** Hands out addresses for the two files of a Moment; the procedures behind it decide who may do what. */
export const handler = endpoint(async (body, request, env) => {
  const caller = callerClient(request, env);
  const files = serviceClient(env).storage.from('moments');

  switch (body.action) {
    case 'create': {
      const moment = await asked<{ id: string; video: string; thumb: string }>(
        caller.rpc('rpc_moment_reserve', {
          p_student_ids: body.studentIds,
          p_caption: body.caption,
          p_duration_ms: body.durationMs,
          p_width: body.width,
          p_height: body.height,
          p_video_bytes: body.videoBytes,
          p_thumb_bytes: body.thumbBytes,
        }),
      );
      // A dropped connection makes the phone send the same file again.
      const address = async (path: string) => {
        const { data, error } = await files.createSignedUploadUrl(path, { upsert: true });
        if (error) throw error;
        return { url: data.signedUrl };
      };
      const [video, thumb] = await Promise.all([address(moment.video), address(moment.thumb)]);
      return { id: moment.id, video, thumb };
    }

    case 'finalize':
      await asked(caller.rpc('rpc_moment_publish', { p_id: body.id }));
      return {};

    case 'delete': {
      const { paths } = await asked<{ paths: string[] }>(
        caller.rpc('rpc_moment_delete', { p_id: body.id }),
      );
      // The Moment is gone whatever comes of its files: the daily job takes those left behind.
      const { error } = await files.remove(paths);
      if (error) console.error(error.message);
      return {};
    }

    case 'urls': {
      const moments = await asked<{ id: string; video: string; thumb: string }[]>(
        caller.rpc('rpc_moment_paths', { p_ids: body.ids }),
      );
      const paths = moments.flatMap(({ video, thumb }) => [
        ...(body.kind === 'thumb' ? [] : [video]),
        ...(body.kind === 'video' ? [] : [thumb]),
      ]);
      if (paths.length === 0) return { items: [] };
      const { data, error } = await files.createSignedUrls(paths, READABLE_SECONDS);
      if (error) throw error;
      const addresses = new Map(data.map(({ path, signedUrl }) => [path, signedUrl || null]));
      return {
        items: moments.map(({ id, video, thumb }) => ({
          id,
          videoUrl: addresses.get(video) ?? null,
          thumbUrl: addresses.get(thumb) ?? null,
        })),
      };
    }
  }
  throw new Refusal('BAD_ACTION: Action inconnue');
});
