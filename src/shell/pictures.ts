import { removePicked, removeWatched } from '@/device/mediaCache';
import { waitingClips } from '@/moments/waitingClips';
import { onSignOut } from '@/session/useAuth';

/** Never rejects: what stays is removed at the next start. */
export const removeLeftPictures = () =>
  waitingClips()
    .then(removePicked)
    .catch(() => {});

onSignOut(() => {
  void removeLeftPictures();
  void removeWatched().catch(() => {});
});
