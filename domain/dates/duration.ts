/** A length of time as it is picked; forms hold the numbers as texts. */
export interface Duration {
  readonly days?: number | string;
  readonly hours?: number | string;
  readonly minutes?: number | string;
}

const count = (value: number | string | undefined) => Number(value) || 0;
const words = (value: number | string | undefined, unit: string) =>
  `${count(value)} ${unit}${count(value) === 1 ? '' : 's'}`;

export const durationMinutes = ({ days, hours, minutes }: Duration): number =>
  (count(days) * 24 + count(hours)) * 60 + count(minutes);

/** Such as "1 day 2 hours 30 minutes": readers take the first, third and fifth word. */
export const durationText = ({ days, hours, minutes }: Duration): string =>
  [words(days, 'day'), words(hours, 'hour'), words(minutes, 'minute')].join(' ');

export const durationParts = (minutes: number): { days: number; hours: number; minutes: number } => ({
  days: Math.floor(minutes / 1440),
  hours: Math.floor(minutes / 60) % 24,
  minutes: minutes % 60,
});
