import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';

/** A cancelled tournament takes no further teams or matches. A closed one does, so that its results can be recorded. */
export async function refuseCancelled({ tournament_id }: { tournament_id: number }, { records }: Work): Promise<void> {
  if ((await records.get(tournament, tournament_id))?.is_canceled)
    throw new Refusal(409, 'The tournament is cancelled', { code: 'NOT_POSSIBLE' });
}
