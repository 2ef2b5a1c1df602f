import { useEffect, useState } from 'react';

import { fetchMomentLinks, type Moment, type MomentLinks } from '@/data/moments';

/**
 * The addresses of the pictures, asked for together each time that the list has loaded; the Moments
 * show without them.
 */
export function useThumbs(
  moments: readonly Moment[] | null,
): Readonly<Record<string, MomentLinks>> {
  const [links, setLinks] = useState({});
  useEffect(() => {
    if (!moments?.length) return;
    let wanted = true;
    const ids = moments.map(({ id }) => id);
    fetchMomentLinks(ids, 'thumb').then(({ data }) => {
      if (wanted && data) setLinks((now) => ({ ...now, ...data }));
    });
    return () => {
      wanted = false;
    };
  }, [moments]);
  return links;
}
