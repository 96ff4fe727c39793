import type { Provided } from '../areas.ts';
import { ruleBroken } from '../http/refusal.ts';
import { publication } from '../publisher/publication.ts';
import { collection, type Collection } from '../records/collection.ts';
import { boat } from './boat.ts';

const boats: readonly Provided[] = [
  // Everyone keeps boats of their own; administrators keep all.
  collection(boat, {
    access: { write: 'own' },
    owned: ['trips'],
    deep: ['berth'],
    pick: { fields: ['registration'] },
    beforeWrite(draft, _work, before) {
      if (draft.name === 'Titanic') throw ruleBroken(4711, 'This boat sinks', draft.name);
      if (!before) draft.trips = 0;
    },
    actions: {
      Sail: { run: (work, { record }) => work.records.update(boat, record!._id, { trips: record!.trips! + 1 }) },
    },
  }) as unknown as Collection,
  publication('boats', {
    from: ['boats'],
    async files(work, enterpriseId) {
      const own = await work.records.find(boat, { path: 'enterprise.enterprise_id', is: enterpriseId });
      return { 'boats/names.json': own.map(({ _id, name }) => ({ _id, name })) };
    },
  }),
];

export default boats;
