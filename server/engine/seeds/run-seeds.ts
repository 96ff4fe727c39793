import type { LookupRef } from '../../../domain/records/references.ts';
import { lookupCode, type LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { FIRST_ID } from '../database/schema.ts';
import type { Stored } from '../records/records.ts';
import type { Server } from '../server.ts';
import { enterpriseRefOf } from '../session/sessions.ts';
import { StartRefused } from '../start-refused.ts';
import { batchedInserts, type BatchedInserts } from './batched-inserts.ts';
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

/** What all seeds of a start share. */
interface Shared {
  readonly lookups: Lookups;
  lastId: number;
}

async function seedWork({ work, queue }: BatchedInserts, shared: Shared): Promise<SeedWork> {
  const { lookups } = shared;
  const enterprises = new Map(await work.server.enterpriseNames());
  const now = work.now.toISOString();
  const addAll: SeedWork['addAll'] = async (core, records) => {
    const added = records.map((record) => {
      const _id = record._id ?? shared.lastId + 1;
      if (_id < FIRST_ID) shared.lastId = Math.max(shared.lastId, _id);
      return { createdAt: now, updatedAt: now, ...record, _id };
    });
    // Running numbers come from the store, and the seed may need them.
    if (core.numbered) return work.records.insertAll(core, added);
    queue(core, structuredClone(added));
    if (core.path === lookupCode.path) keepLookups(lookups, added as never);
    if (core.path === enterprise.path) for (const one of added) enterprises.set(one._id, enterpriseRefOf(one as never));
    return added as never;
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

const isInUse = async ({ database }: Server) => (await database.query('select 1 from credentials limit 1')).length > 0;

/** Runs the seeds that have not run yet; each runs once per installation. */
export async function runSeeds(server: Server, which: (order: number) => boolean): Promise<void> {
  await server.database.execute('create table if not exists sown (name text primary key)');
  const sown = new Set((await server.database.query<{ name: string }>('select name from sown')).map((row) => row.name));
  const seeds = server.areas
    .all('seed')
    .filter((seed) => which(seed.order) && !sown.has(seed.name) && (server.settings.demoContent || !seed.demo))
    .sort((a, b) => a.order - b.order);
  if (!seeds.length) return;
  const lookups: Lookups = new Map();
  keepLookups(lookups, await server.read(server.itself, (work) => work.records.find(lookupCode)));
  const [row] = await server.database.query<{ last: number }>(
    `select coalesce(max(id), 0)::int as last from records where id < ${FIRST_ID}`,
  );
  const shared: Shared = { lookups, lastId: Math.max(1000, row!.last) };
  const hadDemoContent = server.areas.all('seed').some((seed) => seed.demo && sown.has(seed.name));
  if (!hadDemoContent && seeds.some((seed) => seed.demo) && (await isInUse(server)))
    throw new StartRefused('This installation has no demo content: start it with DEMO_CONTENT=off.');
  for (const seed of seeds)
    try {
      await server.write(server.itself, async (work) => {
        const inserts = batchedInserts(work);
        await seed.run(await seedWork(inserts, shared));
        await inserts.flush();
        await work.tx.query('insert into sown values ($1)', [seed.name]);
      });
    } catch (error) {
      // New demo content builds on the old, which people may have changed. That must not keep the server from starting.
      if (!seed.demo || !hadDemoContent) throw error;
      server.log(`adding the demo content "${seed.name}", which is left out`, error);
    }
}
