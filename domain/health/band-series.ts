/** What a wristband sends when it syncs. */
export interface BandSyncReading {
  type: string;
  name: string;
  id: string;
  /** Milliseconds since 1970. */
  time?: number;
  hr?: number;
  bp?: string;
  steps?: number;
  calories?: number;
  distance?: number;
}

export interface HealthSeriesEntry {
  devicetype: string;
  devicename: string;
  deviceaddress: string;
  time: number;
  value: number | string;
}

const FIELDS = { HR: 'hr', BP: 'bp', STEPS: 'steps', CALORIES: 'calories', DISTANCE: 'distance' } as const;
type Series = keyof typeof FIELDS;
const SERIES = Object.keys(FIELDS) as Series[];

/** Newest first, and always of the same length. */
export type HealthTimeSeries = Readonly<Record<Series, readonly HealthSeriesEntry[]>>;

export const MAXTIMESERIESDATA = 30;

/** Stands where there is no reading yet. */
export const healthDataTemplate: HealthSeriesEntry = {
  devicetype: '',
  devicename: '',
  deviceaddress: '',
  time: 0,
  value: '',
};

const each = (entries: (series: Series) => readonly HealthSeriesEntry[]) =>
  Object.fromEntries(SERIES.map((series) => [series, entries(series)])) as unknown as HealthTimeSeries;

export const emptySeries = (): HealthTimeSeries => each(() => Array(MAXTIMESERIESDATA).fill(healthDataTemplate));

export const isSeries = (stored: Partial<HealthTimeSeries> | undefined): stored is HealthTimeSeries =>
  SERIES.every((series) => stored?.[series]?.length === MAXTIMESERIESDATA);

/** A reading that isn't newer than the newest of its kind has been merged before. */
export function withReadings(all: HealthTimeSeries, reading: BandSyncReading, now: number): HealthTimeSeries {
  const time = reading.time || now;
  const device = { devicetype: reading.type, devicename: reading.name, deviceaddress: reading.id };
  return each((series) => {
    const value = reading[FIELDS[series]];
    const entries = all[series];
    return value && time > entries[0]!.time ? [{ ...device, time, value }, ...entries.slice(0, -1)] : entries;
  });
}
