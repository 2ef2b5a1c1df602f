/**
 * Two plain lists of French labels, common allergens and Moroccan towns. They carry no codes or
 * translation keys: the text itself is the value, so changing an accent or a slash gives a
 * different value to whatever has kept or compares the old one.
 */
export const COMMON_ALLERGIES = [
  'Cacahuète',
  'Fruits à coque',
  'Lait / Lactose',
  'Œuf',
  'Gluten',
  'Soja',
  'Poisson',
  'Crustacés / Fruits de mer',
  'Sésame',
  'Moutarde',
  'Céleri',
  'Fraise',
  'Kiwi',
  'Tomate',
  'Chocolat',
  'Miel',
  'Pollen',
  'Acariens',
  "Poils d'animaux",
  'Latex',
  'Pénicilline',
];

// prettier-ignore
export const MOROCCAN_CITIES = [
  'Casablanca', 'Rabat', 'Marrakech', 'Fès', 'Tanger', 'Agadir', 'Meknès', 'Oujda', 'Kénitra',
  'Tétouan', 'Salé', 'Témara', 'Mohammedia', 'Safi', 'El Jadida', 'Nador', 'Béni Mellal',
  'Khouribga', 'Settat', 'Berrechid', 'Khémisset', 'Larache', 'Khénifra', 'Taza', 'Essaouira',
  'Ouarzazate', 'Dakhla', 'Laâyoune', 'Berkane', 'Taourirt', 'Guelmim', 'Errachidia', 'Al Hoceïma',
  'Ifrane', 'Tiznit', 'Sidi Slimane', 'Sidi Kacem', 'Tan-Tan', 'Fquih Ben Salah', 'Youssoufia',
  'Martil', 'Ksar El Kébir', 'Skhirat', 'Azrou',
];
