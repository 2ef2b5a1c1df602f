type Dictionary = { readonly [key: string]: string | Dictionary };

/** Every text by its dotted key, in the dictionary's order. */
export const flatten = (dictionary: Dictionary, path = ''): Record<string, string> =>
  Object.assign(
    {},
    ...Object.entries(dictionary).map(([key, value]) =>
      typeof value === 'string' ? { [path + key]: value } : flatten(value, `${path}${key}.`),
    ),
  );
