import { grants } from '../../domain/admin/users/page-rights.ts';
import { isKeeper } from '../../domain/admin/users/rights-keepers.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import type { RightsField } from '../../domain/constants/rights.ts';
import type { ObjectReference } from '../../domain/notifications/object-reference.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { notValid } from '../engine/http/refusal.ts';
import { isShownToAll, type Page } from '../engine/pages/page.ts';
import { pageIdOf } from '../engine/pages/page-id.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import { isMetThroughout, ownersIn, type Condition } from '../engine/records/conditions.ts';
import type { Visible } from '../engine/records/hooks.ts';
import { pickRecord } from '../engine/records/read-records.ts';
import { isPlatform, membershipIn } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';

const pageNamed = ({ server }: Work, name: unknown) => server.areas.all('page').find(({ page }) => page === name);

export const objectTypeOf = (work: Work, page: PageKind): ObjectReference['object_type'] => ({
  page_id: pageIdOf(page),
  page_name: page,
  page_display_name: pageNamed(work, page)?.names.en ?? page,
});

/** Where the records of a page are. */
export const collectionOf = (work: Work, page: unknown): AnyCollection | undefined =>
  work.server.collection(pageNamed(work, page)?.tables[0] ?? '');

/** All that a page's notifications can be about: chats are named by the second of its tables. */
export const collectionsOf = (work: Work, page: unknown): AnyCollection[] =>
  (pageNamed(work, page)?.tables ?? []).flatMap((table) => work.server.collection(table) ?? []);

/** The pages under which notifications may name a collection's records: its own, and those that list them. */
export const pagesOf = ({ server }: Work, { path, page: own }: AnyCore): PageKind[] => [
  ...(own ? [own] : []),
  ...server.areas.all('page').flatMap(({ page, tables }) => (tables[0] === path && page !== own ? page : [])),
];

/** The reference that a form sent, made anew from the page and the record: the caller must be able to pick that record. */
export async function checkedObject(work: Work, sent: unknown): Promise<ObjectReference> {
  const page = valueAt(sent, 'object_type.page_name') as PageKind;
  const collection = collectionOf(work, page);
  const id = Number(valueAt(sent, 'object_id'));
  const [record] = collection && Number.isSafeInteger(id) ? await pickRecord(collection, id, {}, work) : [];
  if (!record) throw notValid('object');
  const object_name = String(valueAt(record, 'NAME')).slice(0, 200);
  return { object_type: objectTypeOf(work, page), object_id: id, object_name };
}

/** The platform's pages, and those that list nothing, have never been anybody's to lose. */
const isForAdmins = ({ access: { platform: _, ...circles } }: Page) =>
  Object.values(circles).some((rights: readonly RightsField[]) => rights.includes('VIEW'));

const PAGE = 'object.object_type.page_name';
const ID = 'object.object_id';

/** A page that all people have doesn't say who sees which of its records, such as absences or private groups. */
function hasClosedRecords(work: Work, one: Page): boolean {
  const { visible, core } = collectionOf(work, one.page) ?? {};
  const own = core && pageNamed(work, core.page);
  return !!visible && (isShownToAll(one) || (!!own && isShownToAll(own)));
}

/**
 * The ids of what is about those records of a page that the caller can't open. What is about a record that is gone is for whoever
 * sees all others.
 */
async function aboutClosedRecords(work: Work, core: AnyCore, about: Condition, page: PageKind): Promise<number[]> {
  const collection = collectionOf(work, page)!;
  const ofPage = { all: [about, { path: PAGE, is: page }] };
  const isKept = (await work.records.ids(core, ofPage, { limit: 1 })).length > 0;
  const visible = isKept && (await collection.visible!({ work, picking: false }));
  const limitedIn = visible ? ownersIn(about)!.filter((id) => !isMetThroughout(visible, id)) : [];
  if (!visible || !limitedIn.length) return [];
  const there = { all: [{ path: 'enterprise.enterprise_id', is: limitedIn }, ofPage] };
  const ids = await work.records.idsAt(core, there, ID);
  const open = new Set(await work.records.ids(collection.core, { all: [{ path: '_id', is: ids }, visible] }));
  return work.records.ids(core, { all: [there, { path: ID, is: ids.filter((id) => !open.has(id)) }] });
}

/** What hangs on records of any kind is for those who may open the record and its page. Everybody keeps what is their own. */
export async function aboutOpenRecords(
  { work, record }: Visible,
  core: AnyCore,
  ...owners: readonly string[]
): Promise<Condition | undefined> {
  const { caller, server } = work;
  if (isPlatform(caller)) return undefined;
  const pages = server.areas.all('page').filter(isForAdmins);
  const own: Condition[] = owners.map((path) => ({ path, is: caller.ownProfileIds }));
  const any: Condition[] = [];
  const limited: number[] = [];
  const open: Condition[] = [];
  for (const id of caller.enterprises) {
    const there: Condition = { path: 'enterprise.enterprise_id', is: id };
    if (isKeeper(membershipIn(caller, id).role)) {
      any.push(there);
      continue;
    }
    const rights = await server.rights.of(caller, id);
    const closed = pages.flatMap(({ page }) => (grants(rights, page, 'view') ? [] : page));
    limited.push(id);
    open.push(closed.length ? { all: [there, { not: { path: PAGE, is: closed } }] } : there);
  }
  if (!limited.length) return { any: [...any, ...own] };
  const there = { path: 'enterprise.enterprise_id', is: limited };
  const about = record ? { all: [there, { path: '_id', is: record._id }] } : there;
  const asked = pages.filter((one) => (!record || valueAt(record, PAGE) === one.page) && hasClosedRecords(work, one));
  const closed = await Promise.all(asked.map(({ page }) => aboutClosedRecords(work, core, about, page)));
  return { any: [...any, { all: [{ any: open }, { not: { path: '_id', is: closed.flat() } }] }, ...own] };
}
