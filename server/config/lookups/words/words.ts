/** Words of the first codes in the app's other languages, by their English text. */
export type Words = Readonly<Record<string, readonly [hindi: string, spanish: string]>>;
