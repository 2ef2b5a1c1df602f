/** Lower case without accents, for comparing what people write: "Secrétaire" → "secretaire", "Œuf" → "oeuf". */
export const fold = (text: string | null | undefined) =>
  (text ?? '')
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/œ/g, 'oe');

/** Whether one of the texts holds what a person looks for. */
export const finds = (query: string, ...texts: (string | null | undefined)[]) =>
  texts.some((text) => fold(text).includes(fold(query.trim())));
