import {
  chainOf,
  CLUE_LOOP,
  playedChain,
  treasureHuntClue,
  type TreasureHuntClue,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import { treasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { huntStatus } from '../../../domain/engagement/treasure-hunts/hunt-status.ts';
import { ruleBroken } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { cluesOf, requireStatus } from './hunt-rules.ts';

/** The hunt's lock serialises changes of its chain, which is fixed once the hunt has started. */
async function holdChain(huntId: number, work: Work) {
  const hunt = (await work.records.hold(treasureHunt, huntId))!;
  requireStatus(hunt, 'YET_TO_START', work);
  return { hunt, clues: await cluesOf(work, huntId) };
}

const startWith = (huntId: number, clue: TreasureHuntClue['next_clue_id'], work: Work) =>
  work.records.update(treasureHunt, huntId, {
    initial_clue_id: clue?._id ?? null,
    initial_clue_name: clue?.display_name ?? null,
  });

export default collection(treasureHuntClue, {
  sort: '_id$1',
  deep: ['visibility'],
  follows: [treasureHunt],
  filters: { except: ({ value: id }) => ({ not: { path: '_id', is: Number(id) || 0 } }) },
  pick: { fields: ['display_name'], by: ['treasure_hunt_id._id'] },

  async beforeWrite({ draft, work, before }) {
    const clue = { ...before, ...draft } as TreasureHuntClue;
    // A new clue joins the end of the chain.
    if (!before) return void (draft.next_clue_id = null);
    if (clue.is_enabled === before.is_enabled && clue.next_clue_id?._id === before.next_clue_id?._id) return;
    const { clues } = await holdChain(clue.treasure_hunt_id._id, work);
    if (chainOf(clue.next_clue_id?._id, clues).some(({ _id }) => _id === before._id))
      throw ruleBroken(CLUE_LOOP, 'The clues would form a loop');
  },

  async afterWrite({ record: { _id, display_name, treasure_hunt_id }, work, before }) {
    if (before) return;
    const { hunt, clues } = await holdChain(treasure_hunt_id._id, work);
    const last = chainOf(hunt.initial_clue_id, clues).at(-1);
    if (last) await work.records.update(treasureHuntClue, last._id, { next_clue_id: { _id, display_name } });
    else await startWith(hunt._id, { _id, display_name }, work);
  },

  async beforeRemove({ record: { _id, treasure_hunt_id, next_clue_id = null }, work }) {
    const { hunt, clues } = await holdChain(treasure_hunt_id._id, work);
    for (const previous of clues.filter((clue) => clue.next_clue_id?._id === _id))
      await work.records.update(treasureHuntClue, previous._id, { next_clue_id });
    if (hunt.initial_clue_id !== _id) return;
    const next = next_clue_id ?? clues.find((clue) => clue._id !== _id);
    await startWith(hunt._id, next, work);
  },

  async present({ records: rows, work }) {
    const ids = [...new Set(rows.flatMap((row) => row.treasure_hunt_id?._id ?? []))];
    if (!ids.length) return;
    const clues = await cluesOf(work, ids);
    for (const hunt of await work.records.find(treasureHunt, { path: '_id', is: ids })) {
      const chain = playedChain(hunt.initial_clue_id, clues).map(({ _id }) => _id);
      for (const row of rows.filter((one) => one.treasure_hunt_id._id === hunt._id))
        Object.assign(row, { status: huntStatus(hunt, work.now), step: chain.indexOf(row._id) + 1 || undefined });
    }
  },
});
