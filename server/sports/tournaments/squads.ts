import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { starIdOf, type SquadMember } from '../../../domain/sports/teams/squad-member.ts';
import type { EnteredTeam } from '../../../domain/sports/tournaments/entered-team.ts';
import { notValid } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';
import { presentSquads } from '../teams/star-cards.ts';

interface Entry {
  enterprise: EnterpriseRef;
  team: EnteredTeam;
  stars: SquadMember[];
}

/** Those who were chosen earlier stay, although they may have left the team since. */
export function checkChosenFrom(chosen: readonly SquadMember[] = [], ...allowed: (readonly SquadMember[])[]): void {
  const ids = new Set(allowed.flat().map(starIdOf));
  if (!chosen.every((star) => ids.has(starIdOf(star)))) throw notValid('stars');
}

export async function presentEntries(entries: Entry[], work: Work): Promise<void> {
  const names = await work.server.enterpriseNames();
  for (const entry of entries) {
    if (!entry.team) continue;
    entry.enterprise = names.get(entry.team.enterprise.enterprise_id) ?? entry.team.enterprise;
    entry.team = { ...entry.team, enterprise: entry.enterprise, sportId: entry.team.sport_id };
  }
  await presentSquads(entries, 'stars', work);
}
