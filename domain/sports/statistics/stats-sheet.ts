import { isCoach, starIdOf, type SquadMember } from '../teams/squad-member.ts';
import type { EventParticipant } from '../tournaments/event-participant.ts';
import { byPlayer, playerIdOf, playerKeyOf, type PlayerStats } from './event-stats.ts';
import { figuresIn, type Figures } from './figure-values.ts';
import { categoryOf, type SportFigures, type StatCategory } from './sport-figures.ts';

type Side = Pick<EventParticipant, '_id' | 'stars'>;

/** What was typed in one category and is not stored yet, by the player's key. */
export type Typed = Readonly<Record<string, Figures>>;

export interface SheetRow extends PlayerStats {
  readonly key: string;
  readonly member: SquadMember;
}

/** One category of a match while it is entered: what is typed replaces what is stored. */
export interface Sheet {
  readonly figures: SportFigures;
  readonly category: StatCategory;
  readonly stored: readonly PlayerStats[];
  readonly typed: Typed;
}

const isActive = ({ is_active }: SquadMember) => is_active === true;

/** One row for each active member. Stored figures replace the starting zeros as a whole. */
export function sheetRows(side: Side, { figures, category, stored, typed }: Sheet): SheetRow[] {
  const fields = categoryOf(figures, category)?.fields ?? [];
  const zeros = Object.fromEntries(fields.map((field) => [field, '0']));
  const known = byPlayer(stored);
  return (side.stars ?? [])
    .filter((member) => isActive(member) && (figures.listsCoaches || !isCoach(member)))
    .map((member) => {
      const ids = { tournament_event_team_id: side._id, user_profile_id: starIdOf(member) };
      const key = playerKeyOf(ids);
      return { ...ids, key, member, stats: figuresIn({ ...(known.get(key)?.stats ?? zeros), ...typed[key] }, fields) };
    });
}

const hasFigures = ({ stats }: PlayerStats) => Object.values(stats).some((figure) => /[1-9]/.test(String(figure)));

/**
 * A sport with one table stores everybody on the sheet, a category those who have figures in it. Both keep the figures of
 * players who have left the line-up, and of teams that are switched off.
 */
export function rowsToStore(sides: readonly Side[], sheet: Sheet): PlayerStats[] {
  const shown = sides.flatMap((side) => sheetRows(side, sheet));
  const onSheet = byPlayer(shown);
  const rows = sheet.category
    ? [...sheet.stored, ...shown.filter(({ key }) => sheet.typed[key])]
    : [...shown, ...sheet.stored.filter((row) => !onSheet.has(playerKeyOf(row)) && hasFigures(row))];
  return [...byPlayer(rows).values()].map((row) => ({
    tournament_event_team_id: row.tournament_event_team_id,
    user_profile_id: playerIdOf(row),
    stats: row.stats,
  }));
}

/** Typing a figure back to what it was leaves nothing to store. */
export function withTyped(typed: Typed, key: string, field: string, value: string, before: Figures): Typed {
  const { [key]: row = {}, ...others } = typed;
  const { [field]: _, ...rest } = row;
  const figures = value === String(before[field] ?? '') ? rest : { ...rest, [field]: value };
  return Object.keys(figures).length ? { ...others, [key]: figures } : others;
}

export function hasOnlyInactiveMembers(sides: readonly Side[]): boolean {
  const members = sides.flatMap(({ stars }) => stars ?? []);
  return members.length > 0 && !members.some(isActive);
}
