import type { ListReply } from '../../../domain/records/list-reply.ts';
import { criteriaOf, type AnyCriterion } from '../../../domain/records/criteria.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import { tilesSpanTabs } from '../../../domain/records/tile-tabs.ts';
import { badRequest, notAllowed, notFound, Refusal, unlessRefused } from '../http/refusal.ts';
import { servedCollections } from '../areas.ts';
import { mayActIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { checkReadable, readable } from './access.ts';
import { askedFields, pickedFields, searchFor } from './asked-fields.ts';
import type { AnyCollection } from './collection.ts';
import { pathsIn, type Condition } from './conditions.ts';
import { meets } from './criteria.ts';
import { countTiles, tabQueries } from './list-counts.ts';
import {
  advancedSearch,
  during,
  fieldConditions,
  filterType,
  readListRequest,
  type AskedField,
  type ListRequest,
  type Query,
} from './list-request.ts';
import { addPhoneLines } from './phone-lines.ts';
import { present } from './present-records.ts';
import { supplementsOf } from './supplement.ts';

/** The chosen tile, a status word, or an advanced search as text: all three arrive under the same key. */
async function chosen(
  collection: AnyCollection,
  condition: string,
  field: AskedField,
  work: Work,
): Promise<Condition[]> {
  if (!condition) return [];
  const [, keeper = '', id] = /^\{"(\w+)":(\d{1,15})\}$/.exec(condition) ?? [];
  const kept = await work.server.collection(keeper)?.narrowsLists?.({ id: Number(id), listed: collection, work });
  // It may have been written for another view of these records, or for another enterprise's.
  for (const path of kept ? pathsIn(kept) : []) field(path);
  if (kept) return [kept];
  if (condition.startsWith('{')) return advancedSearch(condition, collection.core, field, work.caller.utcOffset);
  const { tiles } = collection.core;
  if (tiles && Object.hasOwn(tiles, condition)) return [meets(criteriaOf(tiles[condition]!), collection.core, work)];
  if (/^\w+$/.test(condition)) return [{ path: 'status.lookup_name', is: condition }];
  throw badRequest('Not a condition');
}

function onTab({ core }: AnyCollection, name: string | undefined, work: Work): Condition[] {
  if (!name) return [];
  if (!Object.hasOwn(core.tabs ?? {}, name)) throw badRequest('Not a tab');
  return [meets(core.tabs![name]!, core, work)];
}

export const enterpriseOf = async (work: Work, id: string | number | undefined): Promise<EnterpriseRef> => {
  const enterpriseId = Number(id ?? work.caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(enterpriseId)) throw badRequest('Not an enterprise');
  return (
    (await work.server.enterpriseNames()).get(enterpriseId) ?? {
      ...work.caller.enterprise,
      enterprise_id: enterpriseId,
    }
  );
};

/** The query's key for the enterprise that a request is about. */
export const ENTERPRISE_KEY = 'enterprise.enterprise_id';
/** Shared records are also asked for by the enterprise whose settings they carry. */
const SETTING_KEYS = ['enterprises.enterprise.enterprise_id', 'enterprise_id'];

/** The query with the enterprise under the one key that all hooks read. */
function namingEnterprise({ scope }: AnyCollection, query: Query): Query {
  const keys = scope === 'shared' ? [ENTERPRISE_KEY, ...SETTING_KEYS] : [ENTERPRISE_KEY];
  const asked = keys.map((key) => query[key]).find((id) => id !== undefined);
  if (asked === undefined) return query;
  const others = Object.entries(query).filter(([key]) => !keys.includes(key));
  return { ...Object.fromEntries(others), [ENTERPRISE_KEY]: asked };
}

function sortOf(collection: AnyCollection, request: ListRequest, field: AskedField): string | undefined {
  if (!request.sort) return undefined;
  const [path, order] = request.sort.split('$') as [string, string];
  return `${(collection.sortAs as Record<string, string> | undefined)?.[path] ?? field(path)}$${order}`;
}

/** What the query's own keys ask for: the collection's declared ones first, then those that name fields. */
async function queryConditions(
  collection: AnyCollection,
  request: ListRequest,
  work: Work,
  field: AskedField,
): Promise<Condition[]> {
  const { query } = request;
  const filters = Object.entries(collection.filters ?? {}).filter(([key]) => query[key] !== undefined);
  const declared = await Promise.all(filters.map(([key, filter]) => filter({ value: query[key]!, work, request })));
  const known = new Set([...Object.keys(collection.filters ?? {}), ENTERPRISE_KEY]);
  return [...declared.filter((condition) => condition !== undefined), ...fieldConditions(query, known, field)];
}

/** Which records a list request is about, for this caller. */
export interface ListScope {
  readonly request: ListRequest;
  readonly enterprise: EnterpriseRef;
  readonly seenBy?: number;
  readonly sort: string;
  /** Refuses a path that this list can't be asked about. */
  readonly field: AskedField;
  readonly listed: Condition;
  /** What the tiles count in: the list with its search, but without the chosen tile, the calendar's month and the filters. */
  readonly counted: Condition;
}

/** A range of moments that aren't stored becomes a question for the records that have one in it. */
async function byComputed(
  collection: AnyCollection,
  asked: readonly Condition[],
  within: Condition,
  work: Work,
): Promise<readonly Condition[]> {
  if (!collection.computed || !asked.length) return asked;
  const records = (await work.records.find<StoredRecord>(collection.core, within)).map((record) => ({
    _id: record._id,
    moments: collection.computed!(record, work) as Readonly<Record<string, string | undefined>>,
  }));
  return asked.map((one) => {
    if (!('path' in one) || 'is' in one || !records.some(({ moments }) => one.path in moments)) return one;
    const { from = '', to } = one as { from?: string; to?: string };
    const fits = (moment = '') => moment >= from && (!to || moment < to);
    return { path: '_id', is: records.filter(({ moments }) => fits(moments[one.path])).map(({ _id }) => _id) };
  });
}

export async function listScope(collection: AnyCollection, sent: Query, work: Work): Promise<ListScope> {
  const query = namingEnterprise(collection, sent);
  const request = readListRequest(query);
  const enterpriseKey = query[ENTERPRISE_KEY];
  const enterprise = await enterpriseOf(work, enterpriseKey);
  const field = await askedFields(collection, work, false, enterprise.enterprise_id);
  const within = [
    await readable(collection, work, enterpriseKey, false, query),
    ...(await queryConditions(collection, request, work, field)),
    ...(request.search ? [await searchFor(collection, work, request.search, false, enterprise.enterprise_id)] : []),
  ];
  const tab = onTab(collection, query['tab'], work);
  const filters = [
    ...during(query, collection.core.period),
    ...(await chosen(collection, request.condition, field, work)),
    ...(await byComputed(
      collection,
      advancedSearch(query['advSearchString'], collection.core, field, work.caller.utcOffset),
      { all: within },
      work,
    )),
    ...filterType(query['filtertype'], work.caller.profileId, work.now),
  ];
  return {
    request,
    enterprise,
    field,
    seenBy: collection.scope === 'shared' ? enterprise.enterprise_id : undefined,
    sort: sortOf(collection, request, field) ?? collection.sort ?? '_id$-1',
    listed: { all: [...within, ...tab, ...filters] },
    counted: { all: tilesSpanTabs(collection.core) ? within : [...within, ...tab] },
  };
}

/** The listed records as replies carry them, or what is wanted of each: tens of thousands of them fill the memory. */
export async function findListed<Row = StoredRecord>(
  collection: AnyCollection,
  { request, enterprise, listed, sort, seenBy }: ListScope,
  work: Work,
  page: { limit: number; skip?: number },
  wanted = (record: StoredRecord) => record as Row,
): Promise<Row[]> {
  const rows: Row[] = [];
  for await (const found of work.records.pieces<StoredRecord>(collection.core, listed, { sort, seenBy, ...page }))
    rows.push(...(await present(collection, found, work, enterprise, request)).map(wanted));
  return rows;
}

/** They stay in memory until they have left. */
const LONGEST_LIST = 100_000_000;

async function presentAll(
  pieces: AsyncIterable<readonly StoredRecord[]>,
  collection: AnyCollection,
  enterprise: EnterpriseRef,
  request: ListRequest,
  work: Work,
): Promise<StoredRecord[]> {
  const rows: StoredRecord[] = [];
  for await (const found of pieces) {
    if (work.records.charactersListed > LONGEST_LIST)
      throw new Refusal(413, 'The list is too long: ask for fewer records at a time');
    rows.push(...(await present(collection, found, work, enterprise, request)));
  }
  return rows;
}

export async function listRecords(collection: AnyCollection, query: Query, work: Work): Promise<ListReply> {
  const { core } = collection;
  const scope = await listScope(collection, query, work);
  const { page, limit } = scope.request;
  const count = async ({ listed, seenBy }: ListScope) => (await work.records.count(core, listed, {}, seenBy)).total;
  const { listed, sort, seenBy, enterprise, request } = scope;
  const part = { sort, seenBy, limit: limit ?? 5000, skip: (page - 1) * (limit ?? 0) };
  const begun = await work.records.page<StoredRecord>(core, listed, part);
  const totalCount = begun.total;
  const rows = await presentAll(work.records.pieces(core, listed, part, begun), collection, enterprise, request, work);
  await addPhoneLines(collection, rows, enterprise, request, work);
  const reply: ListReply = { rows, totalCount, pages: Math.max(1, limit ? Math.ceil(totalCount / limit) : 1) };
  // Later pages leave the counts as they are, unless something has changed.
  const counts = page === 1 || query['recount'] === 'true';
  if (counts && core.tiles) reply.stats = await countTiles(core, scope.counted, work, scope.seenBy);
  if (counts)
    for (const tab of tabQueries(query))
      (reply.tabCounts ??= []).push(await count(await listScope(collection, tab, work)));
  return { ...reply, count: totalCount, totalpages: reply.pages } as ListReply;
}

/** The options of a pick list: enabled records only, with what pickers read of them. */
export async function pickRecords(collection: AnyCollection, sent: Query, work: Work): Promise<object[]> {
  const query = namingEnterprise(collection, sent);
  const request = readListRequest(query);
  const enterpriseKey = query[ENTERPRISE_KEY];
  const enterprise = await enterpriseOf(work, enterpriseKey);
  const { where = {}, sort } = collection.pick ?? {};
  const field = await askedFields(collection, work, true, enterprise.enterprise_id);
  const conditions: Condition[] = [
    await readable(collection, work, enterpriseKey, true, query),
    meets(where as AnyCriterion, collection.core, work),
    { not: { path: 'is_enabled', is: ['false'] } },
    { not: { path: 'status.lookup_name', is: ['INACTIVE', 'DEACTIVATE'] } },
    ...(await queryConditions(collection, request, work, field)),
    ...during(query, collection.core.period),
  ];
  if (request.search)
    conditions.push(await searchFor(collection, work, request.search, true, enterprise.enterprise_id));
  const page = {
    sort: sortOf(collection, request, field) ?? sort ?? `${collection.core.display}$1`,
    seenBy: collection.scope === 'shared' ? enterprise.enterprise_id : undefined,
    limit: request.limit ?? 5000,
    skip: (request.page - 1) * (request.limit ?? 0),
  };
  const all = { all: conditions };
  const pieces = work.records.pieces<StoredRecord>(collection.core, all, page);
  const options = await presentAll(pieces, collection, enterprise, request, work);
  const kept = pickedFields(collection);
  return options.map((option) => Object.fromEntries(Object.entries(option).filter(([name]) => kept.includes(name))));
}

/** One option: the whole record for those who may read it, else what the pick list shows of it. */
export async function pickRecord(collection: AnyCollection, id: number, query: Query, work: Work): Promise<object[]> {
  try {
    if (work.caller.role) return [await readRecord(collection, id, query, work)];
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
  return pickRecords(collection, { ...query, _id: String(id) }, work);
}

/** The stored record, for a caller who may see it. */
export async function findReadable(
  collection: AnyCollection,
  id: number,
  work: Work,
  askedFor?: number,
): Promise<StoredRecord> {
  const record = await work.records.get<StoredRecord>(collection.core, id);
  if (!record) throw notFound();
  await checkReadable(collection, work, record, askedFor);
  return record;
}

/** For a record that is named without its page: the caller must see it on one of the pages that show it, views included. */
export async function findShown({ path }: AnyCore, id: number, work: Work): Promise<StoredRecord> {
  for (const collection of servedCollections(work.server.areas).filter(({ core }) => core.path === path)) {
    const record = await unlessRefused(findReadable(collection, id, work));
    if (record) return record;
  }
  throw notFound();
}

export async function readRecord(collection: AnyCollection, id: number, query: Query, work: Work): Promise<object> {
  const enterprise = await enterpriseOf(work, namingEnterprise(collection, query)[ENTERPRISE_KEY]);
  const isInReach = mayActIn(work.caller, enterprise.enterprise_id);
  const record = await findReadable(collection, id, work, isInReach ? enterprise.enterprise_id : undefined);
  // An enterprise's settings of a shared record are its own business.
  if (collection.scope === 'shared' && !isInReach) throw notAllowed();
  const [shown] = await present(collection, [record], work, enterprise);
  // The app reads a profile at each start: what other areas count there costs more than all else of it.
  return query['brief'] === 'true' ? shown! : { ...shown, ...(await supplementsOf(collection.core, record, work)) };
}
