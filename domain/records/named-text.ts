/** "Table tennis" becomes "TABLE_TENNIS". */
export const textKeyOf = (name: string): string => (name.toUpperCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []).join('_');

/** A stored name in the person's language. One without a text in that group of the app's texts stays as it is. */
export function namedText(group: string, name: string, translate: (key: string) => string): string {
  const key = `${group}.${textKeyOf(name)}`;
  const text = translate(key);
  return text === key ? name : text;
}
