/** As phones keep a night: one entry for all of it with its stages, or one for each stage. */
export interface SleepEntry {
  /** In minutes. */
  readonly value: number;
  readonly sleepState?: string;
  readonly stages?: readonly { readonly stage: string; readonly durationMinutes: number }[];
}

/** All in minutes. */
export interface SleepSummary {
  readonly inBed: number;
  readonly deep: number;
  readonly light: number;
  readonly awake: number;
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

export function sleepIn(entries: readonly SleepEntry[]): SleepSummary | undefined {
  const stages = entries.flatMap((one) => one.stages ?? []).filter(({ stage }) => stage !== 'inBed');
  const of = (...names: string[]) =>
    sum(stages.filter(({ stage }) => names.includes(stage)).map((one) => one.durationMinutes));
  const nights = entries.filter(({ sleepState = 'inBed' }) => sleepState === 'inBed');
  const inBed = sum(nights.map(({ value }) => value)) || sum(stages.map((one) => one.durationMinutes));
  return inBed ? { inBed, deep: of('deep'), light: of('light'), awake: of('awake') } : undefined;
}

/** "7:05" hours and minutes. */
export const durationText = (minutes: number): string =>
  `${Math.floor(minutes / 60)}:${String(Math.round(minutes) % 60).padStart(2, '0')}`;
