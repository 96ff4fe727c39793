import { tournamentDefaultsEnum } from '../../../domain/constants/vocabulary.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { sportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';

const OPEN_END = '2099-12-31T00:00:00.000Z';
/** In minutes from UTC: a day that has begun there has begun everywhere. */
const LAST_ZONE = -12 * 60;

export const defaultTournamentOf = ({ records }: Work, enterpriseId: number) =>
  records.first(tournament, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'tournament_name', is: tournamentDefaultsEnum.NAME },
    ],
  });

/** Every match belongs to a tournament, so an enterprise that plays a sport has one for its single matches. */
export async function ensureDefaultTournament(work: Work, enterprise: EnterpriseRef): Promise<void> {
  if (enterprise.enterprise_id === 0 || (await defaultTournamentOf(work, enterprise.enterprise_id))) return;
  await work.records.insert(tournament, {
    enterprise,
    tournament_name: tournamentDefaultsEnum.NAME,
    tournament_type: await lookupRef(work, 'TOURNAMENT_TYPES', 'FRIENDLY'),
    tournament_subtype: await lookupRef(work, 'TOURNAMENT_SUBTYPES', 'MIXED'),
    organizer: enterprise.enterprise_name,
    start_date: `${dayIn(work.now, LAST_ZONE)}T00:00:00.000Z`,
    end_date: OPEN_END,
    is_canceled: false,
  });
}

export default seed('default tournaments', 32.55, async ({ work }) => {
  const playing = await work.records.find(sportsManager);
  const enterprises = new Map(playing.map(({ enterprise }) => [enterprise.enterprise_id, enterprise]));
  for (const enterprise of enterprises.values()) await ensureDefaultTournament(work, enterprise);
});
