/** Any other date is a slip of the pen, and a walk over the days up to it would keep the server busy. */
export const FIRST_DATE = '1900-01-01T00:00:00.000Z';
export const LAST_DATE = '2200-12-31T23:59:59.999Z';

/** Years beyond four digits begin with a sign, which sorts before all others. */
export const isInRange = (date: string): boolean => date >= FIRST_DATE && date <= LAST_DATE;
