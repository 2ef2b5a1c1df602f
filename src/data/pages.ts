/** The row at which the last page ended; several can be of one moment. */
export type Last = { id: string; created_at: string };

/** What comes after it, for `or`. */
export const beyond = (order: 'lt' | 'gt', { id, created_at }: Last) =>
  `created_at.${order}."${created_at}",and(created_at.eq."${created_at}",id.${order}.${id})`;
