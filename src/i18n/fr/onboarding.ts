/**
 * French texts for a three-slide introduction, each slide with a title and a subtitle, and the
 * buttons to move on, start or skip.
 */
export const onboarding = {
  slide1Title: 'Suivez chaque moment',
  slide1Sub: 'Journal PE, siestes, repas, humeur — tout en un tap',
  slide2Title: 'Connectez parents & éducateurs',
  slide2Sub: 'Annonces, photos, messages — restez en contact',
  slide3Title: 'Simple comme bonjour',
  slide3Sub: 'Conçu pour les crèches marocaines, en français et en arabe',
  next: 'Suivant',
  start: 'Commencer',
  skip: 'Passer',
} as const;
