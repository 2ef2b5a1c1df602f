/** The id that the seed gives a row, see the table at the head of `seed.sql`. */
export const id = (kind: number, number: number) =>
  `${kind}0000000-0000-4000-8000-${String(number).padStart(12, '0')}`;

export const school = id(1, 1);
export const user = (number: number) => id(4, number);
export const child = (number: number) => id(7, number);

/** The code that a refusal begins with, else undefined. */
export const refusal = ({ error }: { error: { message: string } | null }) =>
  error?.message.split(':')[0];
