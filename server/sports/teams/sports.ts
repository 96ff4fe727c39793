import { sportsEnum } from '../../../domain/constants/vocabulary.ts';
import { textKeyOf } from '../../../domain/records/named-text.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { sportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';
import type { ListRequest } from '../../engine/records/list-request.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { ensureDefaultTournament } from '../tournaments/default-tournament.ts';

const { BASKETBALL, AMERICAN_FOOTBALL, BASEBALL, CRICKET, SOCCER, SOFTBALL, GOLF } = sportsEnum;

/** What the demo enterprises play. */
const PLAYED: Readonly<Record<number, readonly string[]>> = {
  1: [BASKETBALL, AMERICAN_FOOTBALL, BASEBALL, CRICKET, SOCCER, SOFTBALL, GOLF],
  2: [BASKETBALL, CRICKET, SOCCER],
  3: [SOCCER, GOLF],
  4: [BASKETBALL, BASEBALL, SOCCER, SOFTBALL],
};

const displayName = (key: string) => key.charAt(0) + key.slice(1).toLowerCase().replaceAll('_', ' ');

const actingIn = ({ caller }: Work, { query }: ListRequest) =>
  Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);

async function playedBy({ records }: Work, enterpriseId: number): Promise<number[]> {
  const taken = await records.find(sportsManager, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'is_enabled', is: true },
    ],
  });
  return taken.map(({ sport_id }) => sport_id);
}

/** What the platform changes is published for all; a child hears of its parent's sports by its own settings. */
async function publishForChildren(sportId: number, keeper: number, { records }: Work): Promise<void> {
  if (keeper === 0) return;
  for (const { _id, enterprise } of await records.find(sportsManager, { path: 'sport_id', is: sportId }))
    if (enterprise.enterprise_id !== keeper) await records.update(sportsManager, _id, {});
}

export default [
  collection(sport, {
    scope: 'shared',
    access: { pick: 'guests', remove: 'nobody' },
    sort: 'display_name$1',
    pick: { fields: ['sport_name'] },
    follows: [sportsManager],
    async borrowed({ work: { records }, enterpriseId }) {
      const taken = await records.find(sportsManager, { path: 'enterprise.enterprise_id', is: enterpriseId });
      return taken.map(({ sport_id }) => sport_id);
    },
    filters: {
      /** Only those that the enterprise has taken up. */
      async played({ work, request }) {
        const id = actingIn(work, request);
        return id === 0 ? { all: [] } : { path: '_id', is: await playedBy(work, id) };
      },
    },
    // In an enterprise's list a sport is enabled when it is played there.
    async present({ records: sports, work, request }) {
      const id = request ? actingIn(work, request) : 0;
      if (id === 0) return;
      const played = await playedBy(work, id);
      for (const one of sports) one.is_enabled = played.includes(one._id);
    },
    beforeWrite({ draft, before }) {
      // The key becomes the last segment of addresses.
      if (!before) draft.sport_name = textKeyOf(draft.sport_name!);
      if (draft.sport_name === '') throw notValid('sport_name');
    },
    async afterWrite({ record: { _id, enterprise }, work, before }) {
      if (before) return publishForChildren(_id, enterprise.enterprise_id, work);
      await work.records.insert(sportsManager, { enterprise, sport_id: _id, top_players: [], is_enabled: true });
      await ensureDefaultTournament(work, enterprise);
    },
  }),
  publication('sports', {
    from: ['sports', 'sportsmanager'],
    async files(work, enterpriseId) {
      const ids = new Set(await playedBy(work, enterpriseId));
      const sports = (await work.records.find(sport)).filter(({ _id }) => enterpriseId === 0 || ids.has(_id));
      const entries = sports.map((one) => ({
        _id: one._id,
        ID: one._id,
        NAME: one.display_name,
        sport: { sport_name: one.sport_name, display_name: one.display_name, sport_image: one.sport_image },
      }));
      return { 'sports/sports.json': entries.sort((a, b) => a.NAME.localeCompare(b.NAME)) };
    },
  }),
  seed('sports', 12, async ({ addAll, enterprise }) => {
    await addAll(
      sport,
      Object.values(sportsEnum).map((sport_name) => ({
        enterprise: enterprise(0),
        sport_name,
        display_name: displayName(sport_name),
        description: '',
        is_enabled: true,
      })),
    );
  }),
  seed('sports played', 20, async ({ addAll, enterprise, work }) => {
    // Older data folders got them with the sports.
    if (await work.records.first(sportsManager, { path: 'enterprise.enterprise_id', is: 1 })) return;
    const ids = new Map((await work.records.find(sport)).map((one) => [one.sport_name, one._id]));
    const settings = Object.entries(PLAYED).flatMap(([id, names]) =>
      names.map((name) => ({
        enterprise: enterprise(Number(id)),
        sport_id: ids.get(name)!,
        top_players: [],
        is_enabled: true,
      })),
    );
    await addAll(sportsManager, settings);
  }),
];
