export type QueryPart = readonly [key: string, value: string | number | boolean | null | undefined];

/** Only the characters that would end a value are encoded, so that ordinary texts stay readable in the address. */
const encode = (value: string) => value.replace(/[%&#+]/g, encodeURIComponent);

/** A query in the given order; parts without a value are left out. */
export const queryText = (parts: readonly QueryPart[]): string =>
  parts
    .filter(([, value]) => value !== undefined && value !== null && String(value).trim() !== '')
    .map(([key, value]) => `${key}=${encode(String(value))}`)
    .join('&');
