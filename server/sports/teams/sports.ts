import { sportsEnum } from '../../../domain/constants/vocabulary.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { sportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';

const { BASKETBALL, AMERICAN_FOOTBALL, BASEBALL, CRICKET, SOCCER, SOFTBALL, GOLF } = sportsEnum;

/** What the demo enterprises play. */
const PLAYED: Readonly<Record<number, readonly string[]>> = {
  1: [BASKETBALL, AMERICAN_FOOTBALL, BASEBALL, CRICKET, SOCCER, SOFTBALL, GOLF],
  2: [BASKETBALL, CRICKET, SOCCER],
  3: [SOCCER, GOLF],
  4: [BASKETBALL, BASEBALL, SOCCER, SOFTBALL],
};

const displayName = (key: string) => key.charAt(0) + key.slice(1).toLowerCase().replaceAll('_', ' ');

export default [
  collection(sport, { scope: 'shared', access: { pick: 'guests' }, sort: 'display_name$1' }),
  collection(sportsManager),
  publication('sports', {
    from: ['sports', 'sportsmanager'],
    async files(work, enterpriseId) {
      const taken = await work.records.find(sportsManager, {
        all: [
          { path: 'enterprise.enterprise_id', is: enterpriseId },
          { path: 'is_enabled', is: true },
        ],
      });
      const ids = new Set(taken.map(({ sport_id }) => sport_id));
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
