/** A sport as an enterprise plays it. */
export interface SportRecord {
  _id: number | string;
  sport: { sport_name: string; [field: string]: unknown };
  [field: string]: unknown;
}
export interface SportPaths {
  team: string;
  athlete: string;
  coach: string;
}

/** Sports with views of their own for teams, athletes and coaches. */
const WITH_VIEWS = ['AMERICAN_FOOTBALL', 'BASKETBALL', 'CRICKET', 'GOLF', 'SOCCER', 'BASEBALL'];

export const sportPaths = (sportName: string): SportPaths | undefined => {
  if (!WITH_VIEWS.includes(sportName)) return undefined;
  const word = sportName.replaceAll('_', '').toLowerCase();
  return { team: `sports/${word}teamview/`, athlete: `sports/${word}athleteview/`, coach: `sports/${word}coachview/` };
};

/** Copies of the sports by their id, each with the routes of its views. */
export function sportsIndex<T extends SportRecord>(
  sports: readonly T[],
): Record<string, T & { pathsJson?: SportPaths }> {
  return Object.fromEntries(
    structuredClone(sports).map((sport) => {
      const pathsJson = sportPaths(sport.sport.sport_name);
      return [String(sport._id), pathsJson ? { ...sport, pathsJson } : sport];
    }),
  );
}
