import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import {
  sportsManager,
  topPlayerIdOf,
  type SportEnterpriseRow,
  type SportsManager,
} from '../../../domain/sports/teams/sports-manager.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection, type ActionRequest } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { readListRequest } from '../../engine/records/list-request.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { isPlatform } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { ensureDefaultTournament } from '../tournaments/default-tournament.ts';
import { checkSocialScripts } from './social-scripts.ts';
import { starCards } from './star-cards.ts';

/** The other enterprises whose sports the caller administers and that can have this one. */
async function enterprisesOfSport({
  work,
  query,
}: ActionRequest<SportsManager>): Promise<ListReply<SportEnterpriseRow>> {
  const { caller, records } = work;
  const { page, limit = 50, search } = readListRequest(query);
  const sport_id = Number(query['sport_id']) || 0;
  const acting = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
  const owner = (await records.get(sport, sport_id))?.enterprise.enterprise_id;
  const administered: number[] = [];
  for (const id of caller.enterprises) if (await oversees(work, id, 'SPORTS_MANAGER', 'EDIT')) administered.push(id);
  const all: Condition[] = [
    { not: { path: '_id', is: [0, acting] } },
    ...(isPlatform(caller) ? [] : [{ path: '_id', is: administered }]),
    // An enterprise's own sport is for its children only.
    ...(owner === 0 ? [] : [{ path: 'parent_enterprise_id._id', is: owner ?? [] }]),
    ...(search ? [{ search }] : []),
  ];
  const found = await records.find(enterprise, { all }, { sort: 'enterprise_name$1', limit, skip: (page - 1) * limit });
  const { total } = await records.count(enterprise, { all });
  const managers = await records.find(sportsManager, {
    all: [
      { path: 'sport_id', is: sport_id },
      { path: 'enterprise.enterprise_id', is: found.map(({ _id }) => _id) },
    ],
  });
  const rows = found.map(({ _id, enterprise_name, short_name }) => {
    const own = managers.find((one) => one.enterprise.enterprise_id === _id);
    const sportsManagerObj = own && { _id: own._id, sport_id, is_enabled: own.is_enabled };
    return { _id, enterprise_name, short_name, sportsManagerObj };
  });
  return { rows, totalCount: total, pages: Math.max(1, Math.ceil(total / limit)) };
}

/** An enterprise plays the platform's sports, its own and its parent's. */
async function checkSport(id: number, enterpriseId: number, { records }: Work): Promise<void> {
  const keeper = (await records.get(sport, id))!.enterprise.enterprise_id;
  if (keeper === 0 || keeper === enterpriseId) return;
  if ((await records.get(enterprise, enterpriseId))?.parent_enterprise_id?._id !== keeper) throw notValid('sport_id');
}

export default collection(sportsManager, {
  scope: 'settings',
  // The pages of a sport show its top players and feeds.
  access: { read: 'guests', remove: 'nobody' },
  follows: [sport],
  async beforeWrite({ draft, work, before, enterpriseId }) {
    checkSocialScripts(draft);
    if (!before) await checkSport(draft.sport_id!, enterpriseId, work);
    for (const player of draft.top_players ?? []) player.is_enabled = true;
  },
  /** It switches off what it doesn't play; with none, nobody could register as an athlete. */
  async enterpriseAdded({ enterprise, work }) {
    const sports = await work.records.find(sport, { path: 'enterprise.enterprise_id', is: 0 });
    for (const { _id } of sports)
      await work.records.insert(sportsManager, { enterprise, sport_id: _id, top_players: [], is_enabled: true });
    await ensureDefaultTournament(work, enterprise);
  },
  afterWrite: ({ record: { enterprise }, work }) => ensureDefaultTournament(work, enterprise),
  async present({ records: managers, work }) {
    const cards = await starCards(work, managers.flatMap(({ top_players }) => top_players ?? []).map(topPlayerIdOf));
    const sports = await work.records.find(sport, { path: '_id', is: managers.map(({ sport_id }) => sport_id) });
    for (const manager of managers) {
      const { _id, sport_name, display_name, sport_image } = sports.find((one) => one._id === manager.sport_id) ?? {};
      Object.assign(manager, { sport: { _id, sport_name, display_name, sport_image } });
      manager.top_players = (manager.top_players ?? []).flatMap((player) => {
        const card = cards.get(topPlayerIdOf(player));
        return card ? [{ ...player, user_profile_id: card, f_name: card.f_name, l_name: card.l_name }] : [];
      });
    }
  },
  reads: { enterprises: { right: 'EDIT', run: enterprisesOfSport } },
});
