import { notFound } from '../engine/http/refusal.ts';
import { checkWritable } from '../engine/records/access.ts';
import { checkRules } from '../engine/records/action-rules.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import { findReadable } from '../engine/records/read-records.ts';
import { enterpriseIdOf } from '../engine/records/records.ts';
import type { Work } from '../engine/work.ts';

/** The record that attachments belong to, identified by its page and id. */
export interface HostName {
  readonly object_type: string;
  readonly object_id: number;
}

export interface Host extends HostName {
  readonly enterpriseId: number;
}

/** Several kinds may share a page; ids are given out once for all of them. */
async function collectionOf({ object_type, object_id }: HostName, work: Work): Promise<AnyCollection> {
  if (Number.isSafeInteger(object_id))
    for (const collection of work.server.areas.all('collection'))
      if (collection.core.page === object_type && (await work.records.get(collection.core, object_id)))
        return collection;
  throw notFound();
}

/** Refuses callers who may not see the record. */
export async function readableHost(name: HostName, work: Work): Promise<Host> {
  const record = await findReadable(await collectionOf(name, work), name.object_id, work);
  return { ...name, enterpriseId: enterpriseIdOf(record) };
}

/** Refuses callers who may not edit the record now: its files are part of it. */
export async function editableHost(name: HostName, work: Work): Promise<Host> {
  const collection = await collectionOf(name, work);
  const record = await findReadable(collection, name.object_id, work);
  const enterpriseId = enterpriseIdOf(record);
  await checkWritable(collection, work, ['EDIT'], enterpriseId, record);
  await checkRules(collection.core, ['EDIT'], record, work);
  return { ...name, enterpriseId };
}
