export interface AnimalPrediction {
  readonly className: string;
  /** From 0 to 1. */
  readonly probability: number;
}

/** A comparator by one key; texts are compared without regard to case. */
export const compareValues =
  <T extends object>(key: keyof T, order: 'asc' | 'desc' = 'asc') =>
  (a: T, b: T): number => {
    if (!(key in a) || !(key in b)) return 0;
    const [first, second] = [a[key], b[key]].map((value) => (typeof value === 'string' ? value.toUpperCase() : value));
    const result = first! > second! ? 1 : first! < second! ? -1 : 0;
    return order === 'desc' ? 0 - result : result;
  };
