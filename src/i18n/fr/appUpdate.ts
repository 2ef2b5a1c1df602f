/**
 * French texts for an advised and a required app update. Both messages take the new version as
 * `{{version}}`, whereas `yourVersion` compares `{{current}}` with `{{latest}}`; `noLink` tells
 * people where to update by themselves.
 */
export const appUpdate = {
  advisedTitle: 'Nouvelle version disponible',
  advisedText: 'Norvela {{version}} est disponible, avec des améliorations et des corrections.',
  requiredTitle: 'Mise à jour nécessaire',
  requiredText:
    "Cette version de Norvela n'est plus prise en charge. Installez la version {{version}} pour continuer.",
  update: 'Mettre à jour',
  later: 'Plus tard',
  yourVersion: 'Votre version : {{current}} · Nouvelle version : {{latest}}',
  noLink:
    "Mettez l'application à jour depuis la boutique de votre téléphone ou, sur Android, depuis la page de téléchargement de Norvela.",
} as const;
