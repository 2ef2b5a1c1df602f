/**
 * French texts for a teacher's access to all classes or just the assigned ones. `roleInchange`
 * reports a partial success: the role stayed, the rest was saved.
 */
export const personnel = {
  accesClasses: 'Accès aux classes',
  toutesClasses: 'Accès à toutes les classes',
  toutesClassesHint:
    "Si activé, ce professeur voit toutes les classes de l'école (présences, journal, photos, profils enfants).",
  scopeAssignedHint:
    'Restreint aux classes assignées dans "Affectations". Le professeur ne pourra pas voir les autres élèves.',
  roleInchange: "Le rôle n'a pas pu être changé. Le reste est enregistré.",
} as const;
