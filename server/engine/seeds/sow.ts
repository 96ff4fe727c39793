import type { LookupRef } from '../../../domain/records/references.ts';
import { lookupCode, type LookupCode } from '../../../domain/config/lookup-code.ts';
import { enterprise } from '../../../domain/tenants/enterprise.ts';
import { FIRST_ID } from '../database/schema.ts';
import type { Stored } from '../records/records.ts';
import type { Server } from '../server.ts';
import { enterpriseRefOf } from '../session/sessions.ts';
import type { Work } from '../work.ts';
import type { SeedWork } from './seed.ts';

const DAY = 86_400_000;

type Lookups = Map<string, LookupRef[]>;

/** There are thousands of codes, so all seeds share what was read once and what they add themselves. */
function keepLookups(lookups: Lookups, codes: readonly Stored<LookupCode>[]): void {
  for (const { _id, lookup_name, description, lookupType } of codes) {
    const known = lookups.get(lookupType.lookup_type_name) ?? [];
    lookups.set(lookupType.lookup_type_name, known);
    known.push({ lookup_id: _id, lookup_name, description });
  }
}

async function seedWork(work: Work, lookups: Lookups): Promise<SeedWork> {
  const [row] = await work.tx.query<{ last: number }>(
    `select coalesce(max(id), 0)::int as last from records where id < ${FIRST_ID}`,
  );
  let lastId = Math.max(1000, row!.last);
  const enterprises = new Map((await work.records.find(enterprise)).map((one) => [one._id, enterpriseRefOf(one)]));
  const addAll: SeedWork['addAll'] = async (core, records) => {
    const added = await work.records.insertAll(core, records.map((record) => ({ ...record, _id: record._id ?? ++lastId })));
    if (core.path === lookupCode.path) keepLookups(lookups, added as never);
    return added;
  };
  return {
    work,
    add: async (core, record) => (await addAll(core, [record]))[0]!,
    addAll,
    lookup: (type, name) => {
      const codes = lookups.get(type);
      const found = name === undefined ? codes?.[0] : codes?.find((code) => code.lookup_name === name);
      if (!found) throw new Error(`No lookup ${name ?? ''} of type ${type}`);
      return found;
    },
    enterprise: (id) => {
      const found = enterprises.get(id);
      if (!found) throw new Error(`No enterprise ${id}`);
      return found;
    },
    daysFromNow: (days, hour) => {
      const date = new Date(work.now.getTime() + days * DAY);
      if (hour !== undefined) date.setUTCHours(hour, 0, 0, 0);
      return date.toISOString();
    },
  };
}

/** Adds the records that an installation starts with. What has been added once is never added again. */
export async function sowSeeds(server: Server, which: (order: number) => boolean): Promise<void> {
  await server.database.execute('create table if not exists sown (name text primary key)');
  const sown = new Set((await server.database.query<{ name: string }>('select name from sown')).map((row) => row.name));
  const seeds = server.areas
    .all('seed')
    .filter((seed) => which(seed.order) && !sown.has(seed.name) && (server.settings.demoContent || !seed.demo))
    .sort((a, b) => a.order - b.order);
  if (!seeds.length) return;
  const lookups: Lookups = new Map();
  keepLookups(lookups, await server.read(server.itself, (work) => work.records.find(lookupCode)));
  for (const seed of seeds)
    await server.write(server.itself, async (work) => {
      await seed.sow(await seedWork(work, lookups));
      await work.tx.query('insert into sown values ($1)', [seed.name]);
    });
}
