import { isDeepStrictEqual } from 'node:util';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, TenantRecord } from '../../../domain/records/references.ts';
import { FIRST_ID } from '../database/schema.ts';
import { enterpriseIdOf } from '../records/records.ts';
import type { Work } from '../work.ts';
import { mergeDeclared } from './merge-declared.ts';

type Fields = Record<string, unknown>;

export interface Declaration<T> {
  /** Identifies a record across versions, such as a page's name. */
  keyOf(record: Partial<T>): string;
  /** The platform's records as this version of the code wants them. */
  readonly records: readonly Partial<T>[];
  /** Records of enterprises and user types that have the same key are copies and follow too. */
  readonly withCopies?: true;
}

/** What the previous start declared, as JSON text: the base of the three-way merge. */
async function lastDeclaredText(work: Work, path: string): Promise<string | undefined> {
  await work.tx.query('create table if not exists declared (collection text primary key, records text not null)');
  const [row] = await work.tx.query<{ records: string }>('select records from declared where collection = $1', [path]);
  return row?.records;
}

export async function lastDeclared<T extends TenantRecord>(work: Work, core: CoreOf<T>): Promise<Partial<T>[]> {
  return JSON.parse((await lastDeclaredText(work, core.path)) ?? '[]') as Partial<T>[];
}

/** The fields of a stored record that change, those in each enterprise's own settings included. */
export function changesOf(stored: Fields, before: Fields | undefined, now: Fields): Fields {
  const merge = (own: Fields, names: readonly string[]) =>
    Object.fromEntries(names.map((name) => [name, mergeDeclared(own[name], before?.[name], now[name])]));
  const names = Object.keys(now).filter((name) => name !== '_id');
  const merged = merge(stored, names);
  if (Array.isArray(stored['enterprises']))
    merged['enterprises'] = (stored['enterprises'] as Fields[]).map((own) => {
      const overridden = names.filter((name) => name in own);
      return { ...own, ...merge(own, overridden) };
    });
  return Object.fromEntries(Object.entries(merged).filter(([name, value]) => !isDeepStrictEqual(value, stored[name])));
}

async function addAll<T extends TenantRecord>(work: Work, core: CoreOf<T>, records: readonly Partial<T>[]) {
  const enterprise: EnterpriseRef = (await work.server.enterpriseNames()).get(0)!;
  const [row] = await work.tx.query<{ last: number }>(
    `select coalesce(max(id), 0)::int as last from records where id < ${FIRST_ID}`,
  );
  let lastId = Math.max(1000, row!.last);
  await work.records.insertAll(
    core,
    records.map((record) => ({ ...record, enterprise, _id: record._id ?? ++lastId })),
  );
}

/**
 * Brings the records that the code declares into the store at each start: new ones are added, changed ones are merged
 * with what administrators made of them, and those that administrators deleted stay deleted. No record is removed.
 */
export async function storeDeclared<T extends TenantRecord>(
  work: Work,
  core: CoreOf<T>,
  { keyOf, records, withCopies }: Declaration<T>,
): Promise<void> {
  const text = JSON.stringify(records);
  const lastText = await lastDeclaredText(work, core.path);
  if (text === lastText) return;
  const parse = (json: string) => new Map((JSON.parse(json) as Partial<T>[]).map((one) => [keyOf(one), one]));
  const [last, declared] = [parse(lastText ?? '[]'), parse(text)];

  const stored = await work.records.find(core, withCopies ? undefined : { path: 'enterprise.enterprise_id', is: 0 });
  for (const record of stored) {
    const now = declared.get(keyOf(record));
    if (!now) continue;
    // Older installations kept no base. There, a record that no person has written is its own base.
    const before = last.get(keyOf(record)) ?? (record.created_by || record.updated_by ? undefined : record);
    const changes = changesOf(record as unknown as Fields, before as Fields | undefined, now);
    if (Object.keys(changes).length) await work.records.update(core, record._id, changes as Partial<T>);
  }

  const present = new Set(stored.filter((record) => enterpriseIdOf(record) === 0).map(keyOf));
  const fresh = [...declared].filter(([key]) => !present.has(key) && !last.has(key)).map(([, record]) => record);
  await addAll(work, core, fresh);
  await work.tx.query(
    'insert into declared values ($1, $2) on conflict (collection) do update set records = excluded.records',
    [core.path, text],
  );
}
