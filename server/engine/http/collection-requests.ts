import type { StoredRecord } from '../../../domain/records/references.ts';
import { notAllowed, notFound, notSignedIn, badRequest } from './refusal.ts';
import type { Action, ActionRequest, Collection } from '../records/collection.ts';
import { checkReadable, checkRight, checkWritable } from '../records/access.ts';
import { listRecords, pickRecord, pickRecords, readRecord } from '../records/read-records.ts';
import { changeRecord, createRecord, removeRecord } from '../records/write-records.ts';
import { enterpriseIdOf } from '../records/records.ts';
import { isGuest } from '../session/caller.ts';
import type { Work } from '../work.ts';
import type { RouteRequest } from './route.ts';

const idOf = (text: string | undefined): number | undefined => {
  if (text === undefined || text === '') return undefined;
  const id = Number(text);
  if (!Number.isSafeInteger(id)) throw notFound();
  return id;
};

/** The operation that a write names, if it names one. */
export function actionOf(collection: Collection, query: RouteRequest['query']): Action<StoredRecord> | undefined {
  const name = query['action'];
  if (name === undefined) return undefined;
  if (!Object.hasOwn(collection.actions ?? {}, name)) throw badRequest('Unknown action');
  return collection.actions![name];
}

async function run(collection: Collection, action: Action<never>, id: number | undefined, request: RouteRequest, work: Work, writes: boolean) {
  const named = id !== undefined && !action.foreignId;
  const record = named ? await work.records[writes ? 'hold' : 'get'](collection.core, id) : undefined;
  if (named && !record) throw notFound();
  if (!action.anonymous) {
    if (!work.caller.role) throw notSignedIn();
    if (isGuest(work.caller) && writes && !action.guests) throw notAllowed();
    const owner = record ? enterpriseIdOf(record) : work.caller.enterprise.enterprise_id;
    if (action.right && record) await checkWritable(collection, work, [action.right], owner, record);
    else if (action.right) await checkRight(collection, work, action.right, owner);
    else if (record) await checkReadable(collection, work, record);
  }
  return action.run(work, { ...request, id, record } as ActionRequest<never>);
}

export async function answerRead(collection: Collection, idText: string | undefined, request: RouteRequest, work: Work): Promise<unknown> {
  const { query } = request;
  const id = idOf(idText);
  const type = query['type'] ?? '';
  const read = Object.hasOwn(collection.reads ?? {}, type) ? collection.reads![type] : undefined;
  if (read) return run(collection, read as Action<never>, id, request, work, false);
  const picking = query['type'] === 'drop';
  if (id === undefined) return picking ? pickRecords(collection, query, work) : listRecords(collection, query, work);
  return picking ? pickRecord(collection, id, query, work) : readRecord(collection, id, query, work);
}

export async function answerWrite(
  method: string,
  collection: Collection,
  idText: string | undefined,
  request: RouteRequest,
  work: Work,
): Promise<unknown> {
  const { body, files, query } = request;
  const id = idOf(idText);
  const action = actionOf(collection, query);
  if (action) return run(collection, action as Action<never>, id, request, work, true);
  if (method === 'POST') return createRecord(collection, body, files, work);
  if (id === undefined) throw badRequest('Which record?');
  return method === 'DELETE' ? removeRecord(collection, id, work) : changeRecord(collection, id, body, files, work);
}
