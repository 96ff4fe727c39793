import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writableNames } from '../../../domain/records/declared-names.ts';
import { loadAreas } from '../areas.ts';

const areas = await loadAreas(join(import.meta.dirname, '../..'), []);
const collections = [...areas.all('collection'), ...areas.all('view').map((view) => view.collection)]
  .filter(({ access, readOnly }) => !readOnly && (access?.write !== 'nobody' || access.change || access.create))
  .map((one) => [one.servedAs ?? one.core.path, one] as const);

// Undeclared fields are dropped from bodies, so these options would wait for them in vain.
test.each(collections)('%s takes the fields that its options name', (_path, { access, core, ...options }) => {
  const { upsertBy = [], deep = [], settingSwitches = {}, attributes = [] } = options;
  const named = [
    ...(access?.fields ?? []),
    ...(core.perEnterprise ?? []),
    ...upsertBy,
    ...deep,
    ...Object.keys(settingSwitches),
  ];
  const steering = /^(enterprise|offline_\w+_id)$/;
  const lists = attributes.flatMap(({ changed, added }) => [changed, added]);
  const taken = new Set([...writableNames(core), ...Object.keys(core.fields ?? {}), ...lists]);
  expect(named.map((path) => path.split('.')[0]!).filter((name) => !taken.has(name) && !steering.test(name))).toEqual(
    [],
  );
});
