import type { IconName } from './Icon';

/** One of the options of a choice control. */
export type Choice<Id extends string = string> = {
  id: Id;
  label: string;
  icon?: IconName;
  color?: string;
};
