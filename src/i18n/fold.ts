/** Lower case without accents, for comparing what people write: "Secrétaire" → "secretaire". */
export const fold = (text: string | null | undefined) =>
  (text ?? '')
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '');
