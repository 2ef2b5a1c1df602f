/** Of two numbers in one field, "0612345678 / 0522987610", it is the first. */
export const firstNumber = (phone: string) =>
  phone.replace(/^((?:\D*\d){9}[^/]*)\/.*/s, '$1').trim();

/** Opens the dialler on the number as it was written. */
export const callLink = (phone: string) => `tel:${firstNumber(phone)}`;
