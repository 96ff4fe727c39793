export interface BandFacts {
  readonly version?: string;
  readonly battery?: number;
  readonly isCharging?: boolean;
  /** The picture of the battery, by its level. */
  readonly picture?: string;
}

/** The lowest level of each picture. */
const PICTURES = [
  [90, 'battery-100p'],
  [75, 'battery-75p'],
  [50, 'battery-50p'],
  [20, 'battery-25p'],
  [0, 'battery-10p'],
] as const;

/** Of a text such as "1.4.0 85% 1": the version, the battery's level, and whether it is charging. */
export function bandFactsIn(text: string): BandFacts {
  const [version, level = '', charging] = text.split(' ');
  const battery = Number.parseInt(level, 10);
  const picture = PICTURES.find(([least]) => battery >= least)?.[1];
  return {
    version: version === '--' ? undefined : version,
    battery: picture && battery,
    isCharging: charging === undefined ? undefined : Number.parseInt(charging, 10) === 1,
    picture: picture && `assets/images/${picture}.svg`,
  };
}
