import { valueAt } from '../../../domain/records/paths.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { isOwner, ownerPaths } from '../../../domain/records/owners.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { notAllowed, notFound, notSignedIn } from '../http/refusal.ts';
import { isShownToAll } from '../pages/page.ts';
import { inCircle, isGuest, isPerson, isPlatform, mayActIn, type Circle } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { writeRuleOf, type ActionAccess, type Operation } from './access-rules.ts';
import { isWithin, pickedFields } from './asked-fields.ts';
import type { AnyCollection } from './collection.ts';
import { nothing, type Condition } from './conditions.ts';
import type { Query } from './list-request.ts';
import { enterpriseIdOf } from './records.ts';

const homeOf = (work: Work) => work.caller.enterprise.enterprise_id;

/** Whether the caller has a right of the collection's page in an enterprise. */
const hasRight = async (collection: AnyCollection, work: Work, right: RightsField, enterpriseId: number) =>
  collection.core.page !== undefined &&
  (await work.server.rights.can(work.caller, collection.core.page, right, enterpriseId));

/**
 * The pages that show the collection to all kinds of people. Where only administrators edit it on its page, such as the
 * lookup codes, other pages need it.
 */
const pagesOf = ({ core }: AnyCollection, { server }: Work): readonly string[] => {
  const pages = server.areas
    .all('page')
    .filter(isShownToAll)
    .map(({ page, tables }) => ({ page, tables }));
  if (!pages.some(({ page }) => page === core.page)) return [];
  return pages.filter(({ page, tables }) => page === core.page || tables.includes(core.path)).map(({ page }) => page);
};

/** Nobody is let in by a circle, or by owning a record, while all pages that show the collection are switched off. */
async function isSwitchedOff(collection: AnyCollection, work: Work, enterpriseId: number): Promise<boolean> {
  const off = await work.server.rights.offFor(work.caller, enterpriseId);
  if (!off.has(collection.core.page ?? '')) return false;
  const pages = pagesOf(collection, work);
  return pages.length > 0 && pages.every((page) => off.has(page));
}

const isOwn = ({ core }: AnyCollection, { caller }: Work, record: object): boolean =>
  isPerson(caller) && isOwner(core, record, caller.profileId);

/** An enterprise's own records; of what is shared also the platform's and those that it borrows. */
export async function ownedOrShared(collection: AnyCollection, work: Work, enterpriseId: number): Promise<Condition> {
  const own = {
    path: 'enterprise.enterprise_id',
    is: collection.scope === 'shared' ? [0, enterpriseId] : enterpriseId,
  };
  const borrowed = await collection.borrowed?.({ work, enterpriseId });
  return borrowed?.length ? { any: [own, { path: '_id', is: borrowed }] } : own;
}

/**
 * The enterprise in which the caller's role and rights count for a record. What all share is `askedFor` with one
 * enterprise's settings, or else with the caller's own.
 */
async function judgedIn(
  { scope, borrowed }: AnyCollection,
  work: Work,
  record: object,
  askedFor = homeOf(work),
): Promise<number> {
  const owner = enterpriseIdOf(record);
  if (scope === 'platform') return homeOf(work);
  if (scope === 'shared' && owner === 0) return askedFor;
  if (!borrowed || mayActIn(work.caller, owner)) return owner;
  return (await borrowed({ work, enterpriseId: askedFor })).includes((record as StoredRecord)._id) ? askedFor : owner;
}

/** The fields that the caller is not shown of a record. */
export const hiddenOf = async (
  collection: AnyCollection,
  work: Work,
  record: object,
  askedFor?: number,
): Promise<readonly string[]> =>
  (await collection.hidden?.({
    work,
    record: record as StoredRecord,
    listedIn: await judgedIn(collection, work, record, askedFor),
  })) ?? [];

function reaches({ access }: AnyCollection, { caller }: Work, enterpriseId: number, picking: boolean): boolean {
  const opened = access?.fromParent === 'read' || (picking && access?.fromParent === 'pick');
  return mayActIn(caller, enterpriseId) || (opened && caller.children?.has(enterpriseId) === true);
}

/** What a parent's people get in its children goes by their role and rights at home. */
const roleCountsIn = (work: Work, enterpriseId: number) =>
  mayActIn(work.caller, enterpriseId) ? enterpriseId : homeOf(work);

/** Which of an enterprise's records the caller may read, before `visible` narrows them. */
async function readsIn(
  collection: AnyCollection,
  work: Work,
  enterpriseId: number,
  picking: boolean,
): Promise<'all' | 'own' | 'none' | 'out of reach'> {
  const { read, pick } = collection.access ?? {};
  const circles = [read, picking ? pick : undefined].filter((one): one is Circle => !!one && one !== 'own');
  if (circles.includes('visitors')) return 'all';
  if (!work.caller.role) throw notSignedIn();
  if (!reaches(collection, work, enterpriseId, picking)) return 'out of reach';
  if (!picking && (await isSwitchedOff(collection, work, enterpriseId))) return 'none';
  const there = roleCountsIn(work, enterpriseId);
  if (circles.some((circle) => inCircle(work.caller, circle, there))) return 'all';
  if (await hasRight(collection, work, 'VIEW', there)) return 'all';
  return read === 'own' && !isGuest(work.caller) ? 'own' : 'none';
}

/** Narrows a list to the enterprise asked for and to what the caller may see there. */
export async function readable(
  collection: AnyCollection,
  work: Work,
  askedFor: string | undefined,
  picking: boolean,
  query: Query,
): Promise<Condition> {
  const { caller } = work;
  const scope = collection.scope ?? 'tenant';
  const enterpriseId = scope === 'platform' ? homeOf(work) : Number(askedFor ?? homeOf(work));
  const reads = await readsIn(collection, work, enterpriseId, picking);
  if (reads !== 'all' && reads !== 'own') throw notAllowed();
  const conditions: Condition[] = [];
  const acrossTenants = scope === 'tenant' && enterpriseId === 0 && isPlatform(caller) && query['only_own'] !== 'true';
  const everywhere = scope === 'platform' || acrossTenants;
  if (!everywhere) conditions.push(await ownedOrShared(collection, work, enterpriseId));
  if (reads === 'own')
    conditions.push({ any: ownerPaths(collection.core).map((path) => ({ path, is: caller.profileId })) });
  const visible = await collection.visible?.({ work, picking, query });
  if (visible) conditions.push(visible);
  if (collection.inside) {
    const id = query[collection.inside.by];
    if (id !== undefined) await checkContainer(collection, work, id);
    conditions.push(id === undefined ? nothing : { path: collection.inside.by, is: id });
  }
  return { all: conditions };
}

async function checkContainer({ inside }: AnyCollection, work: Work, id: unknown): Promise<void> {
  const outer = work.server.collection(inside!.collection)!;
  const container = Number.isSafeInteger(Number(id)) ? await work.records.get(outer.core, Number(id)) : undefined;
  if (!container) throw notFound();
  await checkReadable(outer, work, container);
}

/** What `visible` hides is answered like a record that does not exist, whatever was to be done with it. */
async function checkVisible(collection: AnyCollection, work: Work, record: object): Promise<void> {
  if (collection.inside) await checkContainer(collection, work, valueAt(record, collection.inside.by));
  const visible = await collection.visible?.({ work, picking: false, record: record as StoredRecord });
  const it: Condition = { path: '_id', is: (record as StoredRecord)._id };
  if (visible && !(await work.records.first(collection.core, { all: [it, visible] }))) throw notFound();
}

export async function checkReadable(
  collection: AnyCollection,
  work: Work,
  record: object,
  askedFor?: number,
): Promise<void> {
  const reads = await readsIn(collection, work, await judgedIn(collection, work, record, askedFor), false);
  if (reads === 'out of reach') throw notFound();
  await checkVisible(collection, work, record);
  if (reads !== 'all' && !(reads === 'own' && isOwn(collection, work, record))) throw notAllowed();
}

/** Those of the collection's stored records that the caller may open, found by few statements however many there are. */
export async function openAmong(
  collection: AnyCollection,
  work: Work,
  records: readonly StoredRecord[],
): Promise<ReadonlySet<number>> {
  const { core, inside } = collection;
  const visible = await collection.visible?.({ work, picking: false });
  const ids = records.map(({ _id }) => _id);
  const shown = new Set(visible ? await work.records.ids(core, { all: [{ path: '_id', is: ids }, visible] }) : ids);
  if (inside) {
    const outer = work.server.collection(inside.collection)!;
    const outerIdOf = (record: object) => Number(valueAt(record, inside.by));
    const containers = await work.records.find(outer.core, { path: '_id', is: records.map(outerIdOf) });
    const open = await openAmong(outer, work, containers);
    for (const record of records) if (!open.has(outerIdOf(record))) shown.delete(record._id);
  }
  for (const record of records) {
    const reads = await readsIn(collection, work, await judgedIn(collection, work, record), false);
    if (reads !== 'all' && !(reads === 'own' && isOwn(collection, work, record))) shown.delete(record._id);
  }
  return shown;
}

/** Whether the caller is shown these fields of a record: by reading it, or as an option of the pick list. */
export async function showsFields(
  collection: AnyCollection,
  work: Work,
  record: StoredRecord,
  paths: readonly string[],
): Promise<boolean> {
  const gets = async (picking: boolean) => {
    const reads = await readsIn(collection, work, await judgedIn(collection, work, record), picking);
    return reads === 'all' || (reads === 'own' && isOwn(collection, work, record));
  };
  const names = paths.map((path) => path.split('.')[0]!);
  const hidden = await hiddenOf(collection, work, record);
  if (names.some((name) => hidden.includes(name))) return false;
  const picked = pickedFields(collection);
  return gets(paths.every((path) => picked.some((one) => isWithin(path, one))));
}

/** For what concerns no record of the caller's own: only the page's right counts. */
export async function checkRight(
  collection: AnyCollection,
  work: Work,
  right: RightsField,
  enterpriseId: number,
): Promise<void> {
  if (!work.caller.role) throw notSignedIn();
  if (!mayActIn(work.caller, enterpriseId) || !(await hasRight(collection, work, right, enterpriseId)))
    throw notAllowed();
}

/**
 * Refuses a write, or says by what it is allowed: who writes by a rule alone writes `access.fields` only. `record` is
 * the stored one, unless it is a creation.
 */
export async function checkWritable(
  collection: AnyCollection,
  work: Work,
  rights: readonly RightsField[],
  enterpriseId: number,
  record?: object,
): Promise<'right' | 'rule'> {
  const { caller } = work;
  if (!caller.role) throw notSignedIn();
  const operation: Operation = !record ? 'create' : rights.includes('DELETE') ? 'remove' : 'change';
  const rule = writeRuleOf(collection.access, operation);
  const inReach = mayActIn(caller, enterpriseId);
  // The platform's records that have rules of their own concern people of all enterprises.
  const anywhere = collection.scope === 'platform' && rule !== undefined;
  if (!inReach && !anywhere) throw record ? notFound() : notAllowed();
  if (record) await checkVisible(collection, work, record);
  if (rule === 'nobody' || (isGuest(caller) && rule !== 'guests')) throw notAllowed();
  if (rule === 'platform') {
    if (isPlatform(caller)) return 'right';
    throw notAllowed();
  }
  if (typeof rule === 'function' && !(await rule({ work, enterpriseId, record: record as StoredRecord })))
    throw notAllowed();
  for (const right of inReach && !isGuest(caller) ? rights : [])
    if (await hasRight(collection, work, right, enterpriseId)) return 'right';
  if (await isSwitchedOff(collection, work, enterpriseId)) throw notAllowed();
  if (typeof rule === 'function') return 'rule';
  if (rule === 'own' ? isOwn(collection, work, record!) : rule && inCircle(caller, rule, enterpriseId)) return 'rule';
  throw notAllowed();
}

/**
 * The enterprise whose circle an action is open to. Everybody reads the platform's records and joins enterprises, but what
 * one opens to its members or administrators is for its own.
 */
function circleCountsIn(collection: AnyCollection, work: Work, openTo: Circle, judged: number, owner: number): number {
  if (collection.scope === 'platform' && owner !== 0 && (openTo === 'members' || openTo === 'admins')) return owner;
  return reaches(collection, work, judged, false) ? roleCountsIn(work, judged) : judged;
}

/**
 * Refuses an action or a special read, or gives the enterprise in which it was judged: the record's, or the one that the
 * request names. One that needs no right still needs a record that the caller may read.
 */
export async function checkAction(
  collection: AnyCollection,
  work: Work,
  { right, openTo }: ActionAccess,
  writes: boolean,
  askedFor: number,
  record?: object,
): Promise<number> {
  const { caller } = work;
  if (!caller.role && openTo !== 'visitors') throw notSignedIn();
  const judged = record ? await judgedIn(collection, work, record, askedFor) : askedFor;
  // Changing the platform's record takes the right there; reading it takes the right at home.
  const owner = record && writes ? enterpriseIdOf(record) : judged;
  const mayHaveRight = mayActIn(caller, owner) && !(writes && isGuest(caller));
  if (right && mayHaveRight && (await hasRight(collection, work, right, owner))) {
    if (record) await checkVisible(collection, work, record);
    return owner;
  }
  if (record) await checkReadable(collection, work, record, askedFor);
  const isOpen =
    openTo === 'own'
      ? record !== undefined && isOwn(collection, work, record)
      : openTo !== undefined && inCircle(caller, openTo, circleCountsIn(collection, work, openTo, judged, owner));
  if (!isOpen) throw notAllowed();
  return judged;
}
