import { useEffect, useState } from 'react';

import { fetchMomentLinks, type Moment, type MomentLinks } from '@/data/moments';

/** The addresses of the pictures, asked for together; the Moments show without them. */
export function useThumbs(moments: readonly Moment[]): Readonly<Record<string, MomentLinks>> {
  const [links, setLinks] = useState({});
  const ids = moments.map(({ id }) => id).join();
  useEffect(() => {
    if (!ids) return;
    let wanted = true;
    fetchMomentLinks(ids.split(','), 'thumb').then(({ data }) => {
      if (wanted && data) setLinks((now) => ({ ...now, ...data }));
    });
    return () => {
      wanted = false;
    };
  }, [ids]);
  return links;
}
