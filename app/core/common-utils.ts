/** Tests for values that callers count as missing. */
export const CommonUtils = {
  isEmpty: (value: unknown): boolean =>
    value === undefined || value === null || value === '' || (typeof value === 'number' && Number.isNaN(value)),
  checkArrayExists: (value: { length: number } | undefined | null): boolean => !!value && value.length !== 0,
};
