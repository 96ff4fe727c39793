import type { PageKind } from '../../domain/constants/pages.ts';
import type { ObjectReference } from '../../domain/notifications/object-reference.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { notValid } from '../engine/http/refusal.ts';
import { pageIdOf } from '../engine/pages/page-id.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import { pickRecord } from '../engine/records/read-records.ts';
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
