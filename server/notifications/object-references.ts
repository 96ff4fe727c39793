import { grants } from '../../domain/admin/users/page-rights.ts';
import { isKeeper } from '../../domain/admin/users/rights-keepers.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import type { RightsField } from '../../domain/constants/rights.ts';
import { activity } from '../../domain/crm/activities/activity.ts';
import { email } from '../../domain/messaging/email.ts';
import type { ObjectReference } from '../../domain/notifications/object-reference.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import { valueAt } from '../../domain/records/paths.ts';
import type { StoredRecord } from '../../domain/records/references.ts';
import { notValid } from '../engine/http/refusal.ts';
import type { Page } from '../engine/pages/page.ts';
import { pageIdOf } from '../engine/pages/page-id.ts';
import { openAmong } from '../engine/records/access.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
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

/** Whether a mail or note about one of these is open would depend on the very same question. */
const isOfNotes = ({ tables }: Page) => [email.path, activity.path].includes(tables[0]!);

/** Of the open pages, the records that not all see who have the page, such as absences or private groups. */
async function closedRecords(
  work: Work,
  core: AnyCore,
  which: Condition,
  closedPages: readonly PageKind[],
): Promise<number[]> {
  const pages = work.server.areas.all('page').flatMap(({ page }) => {
    const { visible, inside } = collectionOf(work, page) ?? {};
    return (visible || inside) && !closedPages.includes(page) ? page : [];
  });
  const about = await work.records.findValues<[page: string, id: number]>(
    core,
    { all: [which, { path: 'object.object_type.page_name', is: pages }] },
    ['object.object_type.page_name', 'object.object_id'],
  );
  const closed: number[] = [];
  for (const [page, found] of Map.groupBy(about, ([name]) => name)) {
    const collection = collectionOf(work, page)!;
    const ids = [...new Set(found.map(([, id]) => Number(id)))];
    const records = await work.records.find<StoredRecord>(collection.core, { path: '_id', is: ids });
    const open = await openAmong(collection, work, records);
    closed.push(...ids.filter((id) => !open.has(id)));
  }
  return closed;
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
  const any: Condition[] = owners.map((path) => ({ path, is: caller.ownProfileIds }));
  for (const id of caller.enterprises) {
    const there: Condition = { path: 'enterprise.enterprise_id', is: id };
    const asked = record ? { all: [there, { path: '_id', is: record._id }] } : there;
    const rights = isKeeper(membershipIn(caller, id).role) ? undefined : await server.rights.of(caller, id);
    const closed = pages.flatMap((one) =>
      rights && (isOfNotes(one) || !grants(rights, one.page, 'view')) ? one.page : [],
    );
    const open: Condition[] = closed.length ? [{ not: { path: 'object.object_type.page_name', is: closed } }] : [];
    const closedIds = rights ? await closedRecords(work, core, asked, closed) : [];
    if (closedIds.length) open.push({ not: { path: 'object.object_id', is: closedIds } });
    any.push({ all: [there, ...open] });
  }
  return { any };
}
