import { number, text } from '../../../domain/records/fields.ts';
import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { isProven } from '../../../domain/engagement/treasure-hunts/clue-checks.ts';
import { playEntryOf } from '../../../domain/engagement/treasure-hunts/play-file.ts';
import { treasureHuntClue } from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import { treasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { given, notFound, notValid } from '../../engine/http/refusal.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection, action } from '../../engine/records/collection.ts';
import { listRecords } from '../../engine/records/read-records.ts';
import { cluesOf, requireStatus } from './hunt-rules.ts';

export default [
  collection(treasureHunt, {
    access: { remove: 'nobody' },
    sort: 'start_datetime$-1',
    async beforeWrite({ draft, work, before }) {
      if (!before && !draft.initial_clue_id) return;
      const clues = before ? await cluesOf(work, before._id) : [];
      const first = draft.initial_clue_id;
      if (first === undefined || (!first && !clues.length)) return;
      if (!clues.some(({ _id }) => _id === first)) throw notValid('initial_clue_id');
    },
    reads: {
      // The app searches and pages an enterprise's hunts itself.
      all: {
        right: 'VIEW',
        run: async ({ work, query }) =>
          (await listRecords(work.server.collection(treasureHunt.path)!, query, work)).rows,
      },
    },
    actions: {
      extend: action({
        openTo: 'members',
        takes: ['end_datetime'],
        async run({ work, record, values: { end_datetime } }) {
          const hunt = given(record);
          const changes = { end_datetime: end_datetime! };
          await work.records.update(treasureHunt, hunt._id, changes);
          return { _id: hunt._id, ...changes };
        },
      }),
      checkKey: action({
        openTo: 'guests',
        takes: { clue_id: number(), key: text() },
        async run({ work, record, values: { clue_id, key } }) {
          const hunt = given(record);
          requireStatus(hunt, 'IN_PROGRESS', work);
          const clue = (await cluesOf(work, hunt._id)).find(({ _id }) => _id === clue_id);
          if (!clue) throw notFound();
          return { is_valid: isProven(clue, { key }) };
        },
      }),
    },
  }),

  publication('treasure hunts', {
    from: [treasureHunt.path, treasureHuntClue.path],
    pages: ['TREASURE_HUNTS'],
    async files(work, enterpriseId) {
      const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
      const hunts = await work.records.find(treasureHunt, own);
      const clues = Map.groupBy(await work.records.find(treasureHuntClue, own), (clue) => clue.treasure_hunt_id._id);
      return Object.fromEntries(
        LANGUAGES.map(({ language_code }) => [
          `treasure_hunts/${language_code}.json`,
          Object.fromEntries(
            hunts.map((hunt) => [hunt._id, playEntryOf(hunt, clues.get(hunt._id) ?? [], language_code)]),
          ),
        ]),
      );
    },
  }),
];
