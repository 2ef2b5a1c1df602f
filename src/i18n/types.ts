type Form = 'zero' | 'one' | 'two' | 'few' | 'many' | 'other';

type PluralStem<French> = {
  [Key in keyof French]: Key extends `${infer Stem}_one`
    ? `${Stem}_other` extends keyof French
      ? Stem
      : never
    : never;
}[keyof French];

type PlainKey<French> = Exclude<keyof French, `${PluralStem<French>}_${'one' | 'other'}`>;

// French leaves "3 jour(s)" alone, and the "mois" behind a number, where Arabic agrees with the number.
type CountedKey<French> = {
  [Key in PlainKey<French>]: French[Key] extends
    `${string}{{count}}${string}` | Uncapitalize<French[Key] & string>
    ? Key
    : never;
}[PlainKey<French>];

/**
 * The Arabic twin of a French dictionary: the same keys, all six forms of every plural,
 * and forms for other texts that go with a number where Arabic wants them.
 */
export type Arabic<French> = {
  [Key in PlainKey<French>]: French[Key] extends string ? string : Arabic<French[Key]>;
} & Record<`${PluralStem<French>}_${Form}`, string> &
  Partial<Record<`${CountedKey<French> & string}_${Form}`, string>>;
