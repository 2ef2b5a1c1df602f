import { Cell, type IconName } from '@/ui';

type Props = {
  icon: IconName;
  color: string;
  title: string;
  subtitle?: string | null;
  last?: boolean;
  onPress?: () => void;
};

/** One thing that is known of a child, or a way that leads on from it. */
export const Fact = ({ color, onPress, last = true, ...cell }: Props) => (
  <Cell {...cell} iconColor={color} last={last} chevron={!!onPress} onPress={onPress} />
);
