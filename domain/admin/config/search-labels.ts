const SHORT_FORMS: Readonly<Record<string, string>> = { createdAt: 'created on', num: 'number', datetime: 'date' };

/**
 * The label that a page's first search field is stored with: "start_datetime" reads "Start date". While nobody has
 * changed it, the app shows the list's own, translated name of that field.
 */
export function firstLabelOf(field: string): string {
  const words = field
    .split(/[._]/)
    .filter((word) => word !== 'id' && word !== 'is')
    .map((word) => SHORT_FORMS[word] ?? word.replace(/(?<=[a-z])[A-Z]/g, (capital) => ` ${capital.toLowerCase()}`));
  const text = [...new Set(words)].join(' ');
  return text.charAt(0).toUpperCase() + text.slice(1);
}
