import type { StoredRecord } from '../../../domain/records/references.ts';
import { setAt } from '../../../domain/records/paths.ts';
import { answerRead, answerWrite } from '../http/collection-requests.ts';
import { Refusal } from '../http/refusal.ts';
import type { RouteRequest } from '../http/route.ts';
import type { Action, AnyCollection } from '../records/collection.ts';
import type { Work } from '../work.ts';

/** The enterprise whose records everybody tries to get at. */
export const TRIED_ENTERPRISE = 1;
const REFUSED = [401, 403, 404];

const request = (query: RouteRequest['query'] = {}, body = {}): RouteRequest => ({
  origin: 'http://localhost/',
  ip: '127.0.0.1',
  params: {},
  files: [],
  query,
  body,
});

async function undone<T>({ tx }: Work, name: string, run: () => Promise<T>): Promise<T> {
  await tx.query(`savepoint ${name}`);
  try {
    return await run();
  } finally {
    await tx.query(`rollback to savepoint ${name}`);
    await tx.query(`release savepoint ${name}`);
  }
}

/** An attempt that fails on its empty body has still got past the rights. */
const getsThrough = (work: Work, attempt: () => Promise<unknown>): Promise<boolean> =>
  undone(work, 'attempt', attempt).then(
    (result) => result !== false,
    (error: unknown) => !(error instanceof Refusal && REFUSED.includes(error.body.statusCode)),
  );

/** What actions do is for their own tests: here only their rights count. */
const idle = (actions: AnyCollection['actions'] = {}): Record<string, Action<StoredRecord>> =>
  Object.fromEntries(Object.entries(actions).map(([name, action]) => [name, { ...action, run: async () => ({}) }]));

/** The first sample record within the enterprise's reach, or an empty one where there is none. */
async function sampleOf({ core, scope }: AnyCollection, work: Work): Promise<StoredRecord> {
  const enterprise = (await work.server.enterpriseNames()).get(TRIED_ENTERPRISE)!;
  const of = (id: number) => work.records.first<StoredRecord>(core, { path: 'enterprise.enterprise_id', is: id });
  const isPlatforms = scope === 'shared' || scope === 'platform';
  const found = (await of(TRIED_ENTERPRISE)) ?? (isPlatforms ? await of(0) : undefined);
  const empty = { enterprise: scope === 'platform' ? { enterprise_id: 0 } : enterprise, created_by: undefined };
  return found ?? work.records.insert<StoredRecord>(core, empty);
}

/** Makes the sample the caller's own, or nobody's, whoever the demo content gives it to. */
async function giveTo(collection: AnyCollection, work: Work, sample: StoredRecord, profileId: number): Promise<void> {
  const record = structuredClone({ ...sample, created_by: { ...work.caller.person, _id: profileId } });
  for (const path of collection.core.owners ?? []) {
    const list = (record as unknown as Record<string, unknown>)[path.split('.')[0]!];
    if (!Array.isArray(list) || !path.includes('.')) setAt(record, path, profileId);
    else setAt(record, path.split('.')[0]!, [entryWith(path.slice(path.indexOf('.') + 1), profileId)]);
  }
  await work.records.update<StoredRecord>(collection.core, sample._id, record);
}

function entryWith(path: string, value: number): object {
  const entry = {};
  setAt(entry, path, value);
  return entry;
}

function attemptsOn(
  declared: AnyCollection,
  work: Work,
  { _id }: StoredRecord,
): Record<string, () => Promise<unknown>> {
  const collection = { ...declared, actions: idle(declared.actions), reads: idle(declared.reads) };
  const id = String(_id);
  const there = { 'enterprise.enterprise_id': String(TRIED_ENTERPRISE) };
  const tried = { enterprise_id: TRIED_ENTERPRISE };
  const body = { enterprise: tried, ...tried, selectedEnterpriseId: TRIED_ENTERPRISE };
  const newBody = { ...body };
  for (const path of declared.upsertBy ?? []) setAt(newBody, path, -1);
  const listed = async (query: RouteRequest['query']) => {
    const reply = await answerRead(declared, undefined, request({ ...there, ...query, _id: id }), work);
    return (Array.isArray(reply) ? reply : (reply as { rows: unknown[] }).rows).length > 0;
  };
  // Who can't act there works in their own enterprise without an id, which says nothing about this one.
  const isAtHome = declared.scope === 'platform' || !work.caller.role || work.caller.enterprises.has(TRIED_ENTERPRISE);
  const named = work.caller.enterprises.has(TRIED_ENTERPRISE) ? there : {};
  const operation = (run: (id?: string) => Promise<unknown>) => () =>
    run(id).catch((error: unknown) => (isAtHome ? run() : Promise.reject(error as Error)));
  return {
    read: async () =>
      (await getsThrough(work, () => answerRead(declared, id, request(there), work))) || (await listed({})),
    pick: () => listed({ type: 'drop' }),
    create: () => answerWrite('POST', collection, undefined, request({}, newBody), work),
    change: () => answerWrite('PUT', collection, id, request({}, body), work),
    delete: () => answerWrite('DELETE', collection, id, request(), work),
    ...Object.fromEntries([
      ...Object.keys(collection.actions).map((action) => [
        `action=${action}`,
        operation((on) => answerWrite('PATCH', collection, on, request({ ...named, action }, newBody), work)),
      ]),
      ...[...(collection.core.workflow?.transitions.keys() ?? [])].map((action) => [
        `action=${action}`,
        () => answerWrite('PATCH', collection, id, request({ action }), work),
      ]),
      ...Object.keys(collection.reads).map((type) => [
        `type=${type}`,
        operation((on) => answerRead(collection, on, request({ ...named, type }), work)),
      ]),
    ]),
  };
}

/** What the caller of `work` can do with a collection, such as "read, change own". Nothing of it stays stored. */
export const whatCanBeDone = (collection: AnyCollection, work: Work): Promise<string> =>
  undone(work, 'collection', async () => {
    const sample = await sampleOf(collection, work);
    const attempts = Object.entries(attemptsOn(collection, work, sample));
    const done = new Map<string, string>();
    for (const [profileId, suffix] of [
      [-1, ''],
      [work.caller.profileId, ' own'],
    ] as const) {
      await giveTo(collection, work, sample, profileId);
      for (const [name, attempt] of attempts)
        if (!done.has(name) && (await getsThrough(work, attempt))) done.set(name, name + suffix);
    }
    return attempts.flatMap(([name]) => done.get(name) ?? []).join(', ') || 'nothing';
  });
