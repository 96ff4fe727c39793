type Members<T extends readonly string[]> = { readonly [K in T[number]]: K };
type LowerMembers<T extends readonly string[]> = { readonly [K in T[number]]: Lowercase<K> };

/** An enumeration whose texts equal its member names. */
export function names<const T extends readonly string[]>(...members: T): Members<T> {
  return Object.freeze(Object.fromEntries(members.map((name) => [name, name]))) as Members<T>;
}

/** An enumeration whose texts are its member names in lower case. */
export function lowerNames<const T extends readonly string[]>(...members: T): LowerMembers<T> {
  return Object.freeze(Object.fromEntries(members.map((name) => [name, name.toLowerCase()]))) as LowerMembers<T>;
}

type Numbered<T extends Record<string, number>> = Readonly<T> & { readonly [value: number]: string };

/** An enumeration of numbers that also leads from a number back to its member name (the last one that holds it). */
export function numbers<const T extends Record<string, number>>(members: T): Numbered<T> {
  const back = Object.fromEntries(Object.entries(members).map(([name, value]) => [value, name]));
  return Object.freeze({ ...back, ...members }) as Numbered<T>;
}
