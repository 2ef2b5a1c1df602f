/**
 * French privacy policy as pairs of a heading and a body, after an introduction that needs
 * `{{schoolName}}`. The `\n` inside `donnees` separate its four bullets, so the whole list is one
 * text and not four keys. The bodies make statements about hosting, access and sharing, which have
 * to be reworded when those practices change.
 */
export const confidentialite = {
  title: 'Politique de confidentialité',
  intro:
    "{{schoolName}} respecte la vie privée de ses utilisateurs. Les données collectées sont strictement nécessaires au fonctionnement de l'application et ne sont partagées avec aucun tiers.",
  donneesTitle: 'Données collectées',
  donnees:
    "• Identification : nom, prénom, email\n• Données des enfants : nom, date de naissance, classe, informations de santé\n• Photos et documents partagés dans l'application\n• Journaux d'activités du jour : repas, siestes, changes, etc.",
  stockageTitle: 'Stockage et sécurité',
  stockage:
    "Les données sont hébergées sur les serveurs sécurisés de Supabase. L'accès demande une authentification, et des règles de sécurité appliquées à chaque ligne de la base ne laissent chaque utilisateur atteindre que ses propres données.",
  droitsTitle: 'Droits des utilisateurs',
  droits:
    "Vous pouvez à tout moment demander à la direction de l'école l'accès à vos données personnelles, leur correction ou leur suppression.",
} as const;
