/** Checks for null, undefined and empty values. */
export const CommonUtils = {
  isEmpty: (value: unknown): boolean =>
    value === undefined || value === null || value === '' || (typeof value === 'number' && Number.isNaN(value)),
  checkArrayExists: (value: { length: number } | undefined | null): boolean => !!value && value.length !== 0,
};
