import { useEffect, useState } from 'react';

import { signedAfresh } from '@/data/signedFiles';
import { R, T } from '@/theme/tokens';
import { Avatar } from '@/ui';

type Props = {
  person: { authorized_name: string; photo_url: string | null };
  size: number;
  /** The whole picture, for comparing it with the person. */
  whole?: boolean;
};

const initials = (name: string) =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => [...word][0])
    .join('');

/** Who may collect a child: the picture that the parent added, or initials. */
export const PersonPicture = (props: Props) => (
  // Never an earlier person's face beside the new name.
  <Picture key={props.person.photo_url} {...props} />
);

function Picture({ person: { authorized_name, photo_url }, size, whole }: Props) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    if (photo_url) signedAfresh(photo_url).then(setAddress);
  }, [photo_url]);
  return (
    <Avatar
      uri={address}
      initials={initials(authorized_name)}
      size={size}
      color={T.indigo}
      borderRadius={R.cell}
      fit={whole ? 'contain' : 'cover'}
    />
  );
}
