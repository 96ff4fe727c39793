import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { choicesOf, type Fault, faultsIn, type Ruled } from '../../../domain/records/rules.ts';
import { loadAreas } from '../areas.ts';
import { startTestServer } from '../testing/test-server.ts';

const server = await startTestServer();
const admins = await Promise.all(['ridge.admin', 'harbour.admin', 'super.admin'].map((one) => server.signIn(one)));

const specsOf = ({ fields = {} }: Ruled) =>
  Object.entries(fields).flatMap(([path, spec]) => (spec ? [{ path, spec }] : []));
const hasRules = (ruled: Ruled): boolean =>
  !!ruled.rules?.length ||
  specsOf(ruled).some(
    ({ spec }) =>
      typeof spec.required === 'function' ||
      !!choicesOf(spec) ||
      spec.fixed === true ||
      (spec.kind === 'text' && spec.format === 'phone') ||
      (spec.kind === 'lines' && hasRules(spec)),
  );
const cores = (await loadAreas(join(import.meta.dirname, '../..'), []))
  .all('collection')
  .flatMap(({ core }) => (hasRules(core) ? [[core.path, core] as const] : []));

/** Values that a form could send, one of which may break a rule. */
function attempts({ kind }: FieldSpec): unknown[] {
  if (kind === 'date' || kind === 'datetime') return [null, '1950-01-01T00:00:00.000Z', '2150-01-01T00:00:00.000Z'];
  if (kind === 'number') return [null, 0, 1_000_000, 0.5];
  if (kind === 'flag') return [true, false];
  return kind === 'text' ? [null, '~'] : [null];
}

interface Attempt {
  readonly body: Record<string, unknown>;
  /** The top-level field that the refusal is about. */
  readonly about: string;
}

/** Changes of one field, in the record or in the first line of a table, by which its declared rules would be broken. */
function breaking(ruled: Ruled, record: object): Attempt[] {
  return specsOf(ruled).flatMap(({ path, spec }) => {
    if (spec.owned === true) return [];
    const [top] = path.split('.') as [string];
    const bodyWith = (value: unknown) => {
      const body = { [top]: structuredClone(valueAt(record, top)) };
      setAt(body, path, value);
      return body;
    };
    if (spec.kind === 'lines') {
      const [line, ...others] = (valueAt(record, path) || []) as object[];
      return line
        ? breaking(spec, line).map(({ body }) => ({ body: bodyWith([{ ...line, ...body }, ...others]), about: top }))
        : [];
    }
    return attempts(spec).flatMap((value) => {
      const body = bodyWith(value);
      const [fault] = faultsIn(ruled, { ...record, ...body }, new Date(), record);
      // What is always required is asked for first.
      const about = value === null && spec.required === true ? top : fault?.field?.split('.')[0];
      return fault && about ? [{ body, about }] : [];
    });
  });
}

const refused = new Set<string>();

test.each(cores)('%s refuses what breaks its rules, and names the field', async (path, core) => {
  for (const admin of admins) {
    const { body: list } = await admin.ask('GET', `${path}?type=list&limit=2`);
    for (const { _id } of (list as { rows?: StoredRecord[] }).rows ?? []) {
      const address = `${path}/${_id}`;
      const record = await admin.get<StoredRecord>(address);
      for (const { body, about } of breaking(core, record)) {
        const answer = await admin.ask('PUT', address, body);
        const { field, text } = answer.body as Partial<Fault>;
        if (answer.status === 400) {
          refused.add(path);
          expect({ body, about: field?.split('.')[0], text }).toEqual({ body, about, text: expect.any(String) });
        } else if (answer.status === 200) {
          // What can't be changed any more is not taken.
          const stored = await admin.get<StoredRecord>(address);
          expect({ body, faults: faultsIn(core, stored, new Date(), record) }).toEqual({ body, faults: [] });
        } else expect([403, 409], JSON.stringify(body)).toContain(answer.status);
      }
    }
    if (refused.has(path)) return;
  }
});

test('the demo records are enough to try most of them', () => expect(refused.size).toBeGreaterThan(cores.length / 2));
