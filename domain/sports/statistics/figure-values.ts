/** A figure stays as it was typed: nothing is computed or rounded. */
export type Figure = string | number;
export type Figures = Partial<Record<string, Figure>>;

export const isFigure = (value: unknown, maxLength: number): value is Figure =>
  (typeof value === 'string' || Number.isFinite(value)) && String(value).length <= maxLength;

/** The named fields that have a value, in their order. */
export const figuresIn = (values: object, fields: readonly string[]): Figures =>
  Object.fromEntries(fields.map((field) => [field, (values as Figures)[field]]).filter(([, value]) => value != null));
