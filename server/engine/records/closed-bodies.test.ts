import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writableMembers } from '../../../domain/records/declared-names.ts';
import type { FieldSpecs } from '../../../domain/records/fields.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { loadAreas } from '../areas.ts';
import { startTestServer } from '../testing/test-server.ts';
import { isObject } from './clean-body.ts';

const server = await startTestServer();
const admins = await Promise.all(['ridge.admin', 'harbour.admin', 'super.admin'].map((one) => server.signIn(one)));
const cores = (await loadAreas(join(import.meta.dirname, '../..'), []))
  .all('collection')
  .map(({ core }) => [core.path, core] as const);

const STRAY = { stray: 'stray', likes: 9000 };
/** They may hold anything, or their collection's own code checks them. */
const OPEN = ['json', 'list', 'translations'];

/** The values with a member that nobody has declared in every object whose members are declared. */
function withStrays(fields: FieldSpecs, values: object, at = ''): object {
  const strayed = Object.entries(values).map(([name, value]: [string, unknown]) => {
    const path = at + name;
    const spec = fields[path];
    if (spec?.kind === 'lines' && Array.isArray(value))
      return [name, value.map((line: object) => ({ ...withStrays(spec.fields, line), ...STRAY }))];
    const isFree = spec ? OPEN.includes(spec.kind) : !writableMembers(fields).has(path);
    if (!isObject(value) || isFree || (spec?.kind === 'object' && !writableMembers(fields).has(path)))
      return [name, value];
    return [name, { ...withStrays(fields, value, `${path}.`), ...STRAY }];
  });
  return Object.fromEntries(strayed) as object;
}

const written = new Set<string>();

test.each(cores)('%s stores nothing that is not declared', async (path, { fields = {} }) => {
  for (const admin of admins) {
    const { body } = await admin.ask('GET', `${path}?type=list&limit=3`);
    for (const { _id } of (body as { rows?: StoredRecord[] }).rows ?? []) {
      const address = `${path}/${_id}`;
      const { body: record } = await admin.ask('GET', address);
      const sent = { ...withStrays(fields, record as object), ...STRAY };
      if ((await admin.ask('PUT', address, sent)).status !== 200) continue;
      expect(JSON.stringify(await admin.get(address))).not.toMatch(/stray|"likes":9000/);
      written.add(path);
      return;
    }
  }
});

test('the demo records are enough to try most of them', () => expect(written.size).toBeGreaterThan(cores.length / 2));
