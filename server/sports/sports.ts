import { sportsEnum } from '../../domain/constants/vocabulary.ts';
import { sport } from '../../domain/sports/sport.ts';
import { sportsManager } from '../../domain/sports/sports-manager.ts';
import { publication } from '../engine/publisher/publication.ts';
import { collection } from '../engine/records/collection.ts';
import { seed } from '../engine/seeds/seed.ts';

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
  collection(sport, { scope: 'shared', sort: 'display_name$1' }),
  collection(sportsManager),
  publication('sports', {
    from: ['sports', 'sportsmanager', 'enterprises'],
    async files(work, enterpriseId) {
      const taken = await work.records.find(sportsManager, {
        all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, { path: 'is_enabled', is: true }],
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
  seed('sports', 12, async ({ add, addAll, enterprise }) => {
    const ids = new Map<string, number>();
    for (const sport_name of Object.values(sportsEnum)) {
      const record = { enterprise: enterprise(0), sport_name, display_name: displayName(sport_name), description: '', is_enabled: true };
      ids.set(sport_name, (await add(sport, record))._id);
    }
    const settings = Object.entries(PLAYED).flatMap(([id, names]) =>
      names.map((name) => ({ enterprise: enterprise(Number(id)), sport_id: ids.get(name)!, top_players: [], is_enabled: true })),
    );
    await addAll(sportsManager, settings);
  }),
];
