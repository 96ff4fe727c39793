import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { AnyCriterion } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import { badRequest, notFound, Refusal } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import { checkReadable, readable } from './access.ts';
import { askedFields, pickedFields } from './asked-fields.ts';
import type { Collection } from './collection.ts';
import type { Condition } from './conditions.ts';
import {
  advancedSearch, fieldConditions, filterType, readListRequest, type AskedField, type ListRequest, type Query,
} from './list-request.ts';
import { addPhoneLines } from './phone-lines.ts';
import { present } from './present-records.ts';

/** Every text sorts behind this, so that only a missing value fails. */
const BEFORE_ALL = ' ';

const meets = (criterion: AnyCriterion): Condition => ({
  all: Object.entries(criterion).flatMap(([path, wanted]): Condition[] => {
    if (wanted === undefined) return [];
    if (typeof wanted !== 'object' || Array.isArray(wanted)) return [{ path, is: wanted as string }];
    return 'not' in wanted ? [{ not: { path, is: wanted.not } }] : [{ path, from: BEFORE_ALL }];
  }),
});

/** The chosen tile, a status word, or an advanced search as text: all three arrive under the same key. */
function chosen(collection: Collection, condition: string, field: AskedField): Condition[] {
  if (!condition) return [];
  if (condition.startsWith('{')) return advancedSearch(condition, field);
  const { tiles } = collection.core;
  if (tiles && Object.hasOwn(tiles, condition)) return [meets(tiles[condition]!)];
  if (/^\w+$/.test(condition)) return [{ path: 'status.lookup_name', is: condition }];
  throw badRequest('Not a condition');
}

export const enterpriseOf = async (work: Work, id: string | number | undefined): Promise<EnterpriseRef> => {
  const enterpriseId = Number(id ?? work.caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(enterpriseId)) throw badRequest('Not an enterprise');
  return (await work.server.enterpriseNames()).get(enterpriseId) ?? { ...work.caller.enterprise, enterprise_id: enterpriseId };
};

function sortOf(collection: Collection, request: ListRequest, field: AskedField): string | undefined {
  if (!request.sort) return undefined;
  const [path, order] = request.sort.split('$') as [string, string];
  return `${(collection.sortAs as Record<string, string> | undefined)?.[path] ?? field(path)}$${order}`;
}

/** What the query's own keys ask for: the collection's declared ones first, then those that name fields. */
async function queryConditions(collection: Collection, request: ListRequest, work: Work, field: AskedField): Promise<Condition[]> {
  const { query } = request;
  const filters = Object.entries(collection.filters ?? {}).filter(([key]) => query[key] !== undefined);
  const declared = await Promise.all(filters.map(([key, filter]) => filter(query[key]!, work, request)));
  const known = new Set([...Object.keys(collection.filters ?? {}), 'enterpriseId']);
  return [...declared.filter((condition) => condition !== undefined), ...fieldConditions(query, known, field)];
}

export async function listRecords(collection: Collection, query: Query, work: Work): Promise<ListReply> {
  const request = readListRequest(query);
  const enterpriseKey = query['enterprise.enterprise_id'] ?? query['enterpriseId'];
  const enterprise = await enterpriseOf(work, enterpriseKey);
  const field = await askedFields(collection, work, false);
  const within = [await readable(collection, work, enterpriseKey, false, query), ...(await queryConditions(collection, request, work, field))];
  const asked: Condition[] = [
    ...(request.search ? [{ search: request.search }] : []),
    ...chosen(collection, request.condition, field),
    ...advancedSearch(query['advSearchString'], field),
    ...filterType(query['filtertype'], work.caller.profileId, work.now),
  ];
  const seenBy = collection.scope === 'shared' ? enterprise.enterprise_id : undefined;
  const condition: Condition = { all: [...within, ...asked] };
  const rows = await work.records.find<StoredRecord>(collection.core, condition, {
    sort: sortOf(collection, request, field) ?? collection.sort ?? '_id$-1',
    seenBy,
    limit: request.limit ?? 5000,
    skip: (request.page - 1) * (request.limit ?? 0),
  });
  const { total } = await work.records.count(collection.core, condition, {}, seenBy);
  const reply: ListReply = {
    rows: await present(collection, rows, work, enterprise, request),
    totalCount: total,
    pages: Math.max(1, request.limit ? Math.ceil(total / request.limit) : 1),
  };
  await addPhoneLines(collection, reply.rows, enterprise.enterprise_id, work);
  const { tiles } = collection.core;
  if (tiles && request.page === 1) {
    const parts = Object.fromEntries(Object.entries(tiles).map(([name, criterion]) => [name, meets(criterion)]));
    const { total: _, ...stats } = await work.records.count(collection.core, { all: within }, parts, seenBy);
    reply.stats = stats;
  }
  return { ...reply, count: reply.totalCount, totalpages: reply.pages } as ListReply;
}

/** The options of a pick list: enabled records only, with what pickers read of them. */
export async function pickRecords(collection: Collection, query: Query, work: Work): Promise<object[]> {
  const request = readListRequest(query);
  const enterpriseKey = query['enterprise.enterprise_id'] ?? query['enterpriseId'];
  const enterprise = await enterpriseOf(work, enterpriseKey);
  const { where = {}, sort } = collection.pick ?? {};
  const field = await askedFields(collection, work, true);
  const conditions: Condition[] = [
    await readable(collection, work, enterpriseKey, true, query),
    meets(where as AnyCriterion),
    { not: { path: 'is_enabled', is: ['false'] } },
    { not: { path: 'status.lookup_name', is: ['INACTIVE', 'DEACTIVATE'] } },
    ...(await queryConditions(collection, request, work, field)),
  ];
  if (request.search) conditions.push({ search: request.search });
  const rows = await work.records.find<StoredRecord>(collection.core, { all: conditions }, {
    sort: sortOf(collection, request, field) ?? sort ?? `${collection.core.display}$1`,
    seenBy: collection.scope === 'shared' ? enterprise.enterprise_id : undefined,
    limit: request.limit ?? 5000,
    skip: (request.page - 1) * (request.limit ?? 0),
  });
  const options = await present(collection, rows, work, enterprise, request);
  const kept = pickedFields(collection);
  return options.map((option) => Object.fromEntries(Object.entries(option).filter(([name]) => kept.includes(name))));
}

/** One option: the whole record for those who may read it, else what the pick list shows of it. */
export async function pickRecord(collection: Collection, id: number, query: Query, work: Work): Promise<object[]> {
  try {
    if (work.caller.role) return [await readRecord(collection, id, query, work)];
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
  return pickRecords(collection, { ...query, _id: String(id) }, work);
}

/** The stored record, for a caller who may see it. */
export async function findReadable(collection: Collection, id: number, work: Work): Promise<StoredRecord> {
  const record = await work.records.get<StoredRecord>(collection.core, id);
  if (!record) throw notFound();
  await checkReadable(collection, work, record);
  const visible = await collection.visible?.(work, false);
  if (visible && !(await work.records.first(collection.core, { all: [{ path: '_id', is: id }, visible] }))) throw notFound();
  return record;
}

export async function readRecord(collection: Collection, id: number, query: Query, work: Work): Promise<object> {
  const record = await findReadable(collection, id, work);
  const enterprise = await enterpriseOf(work, query['enterprise.enterprise_id'] ?? query['enterpriseId']);
  return (await present(collection, [record], work, enterprise))[0]!;
}
