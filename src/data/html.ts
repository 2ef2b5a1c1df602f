const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

const escHtml = (value: unknown) =>
  String(value ?? '').replace(/[&<>"']/g, (sign) => ENTITIES[sign]!);

/** Escapes every value; what is already markup comes as a list. */
export const html = (
  parts: TemplateStringsArray,
  ...values: (string | null | undefined | string[])[]
) =>
  parts.reduce((page, part, index) => {
    const value = values[index - 1];
    return page + (Array.isArray(value) ? value.join('') : escHtml(value)) + part;
  });
