import type { QueryResult } from '../query/report-query.ts';

export interface Place {
  readonly label: string;
  readonly position: [latitude: number, longitude: number];
}

/** The first column names a place. Latitude and longitude follow, in one column or in two; rows without are left out. */
export const placesOf = ([name = '', ...others]: readonly string[], rows: QueryResult['rows']): Place[] =>
  rows.flatMap((row): Place[] => {
    const numbers = others.flatMap((column) => String(row[column]).split(',')).map(parseFloat);
    const [latitude = NaN, longitude = NaN] = numbers;
    const isOnEarth = Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180;
    return isOnEarth ? [{ label: String(row[name] ?? ''), position: [latitude, longitude] }] : [];
  });
