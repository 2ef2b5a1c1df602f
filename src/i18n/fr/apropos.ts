/**
 * French description of the app, kept as one single text.
 */
export const apropos = {
  description:
    'Application de gestion de crèche et petite enfance. Suivi quotidien, communication parents-éducateurs, gestion des présences et bien plus.',
} as const;
