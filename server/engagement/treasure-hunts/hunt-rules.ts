import { treasureHuntClue } from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import { type TreasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { huntStatus, type HuntStatus } from '../../../domain/engagement/treasure-hunts/hunt-status.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';

export const cluesOf = (work: Work, huntId: number | readonly number[]) =>
  work.records.find(treasureHuntClue, { path: 'treasure_hunt_id._id', is: huntId });

export function requireStatus(hunt: TreasureHunt, status: HuntStatus, { now }: Work): void {
  const actual = huntStatus(hunt, now);
  if (actual !== status) throw new Refusal(409, `The hunt is ${actual}`, { code: 'NOT_POSSIBLE' });
}
