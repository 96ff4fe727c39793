import { createHmac, timingSafeEqual } from 'node:crypto';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { AnyCollection } from '../records/collection.ts';
import type { Work } from '../work.ts';
import { filesIn, fileSpecs, isPrivate } from './stored-files.ts';

export const PRIVATE_FILES = 'api/v1/files';

/**
 * Images and films can't send a token, so their address carries a pass: a signature that names one session and one
 * record. It grants nothing by itself; each request is judged as a read of the record by that session.
 */
const signature = (key: string, collection: string, id: number | string, sessionId: string) =>
  createHmac('sha256', key).update(`files ${collection} ${id} ${sessionId}`).digest('base64url').slice(0, 22);

/** The session that a pass was made for (empty for a visitor), or nothing when it was not made for this record. */
export function sessionOfPass(key: string, collection: string, id: string, pass: string): string | undefined {
  const [sent = '', sessionId = ''] = pass.split('.');
  const [found, wanted] = [Buffer.from(sent), Buffer.from(signature(key, collection, id, sessionId))];
  return found.length === wanted.length && timingSafeEqual(found, wanted) ? sessionId : undefined;
}

/** The folder below the server's address in which this caller finds a record's private files. */
export function passFolder(servedAs: string, id: number, { caller: { sessionId }, server }: Work): string {
  return `${PRIVATE_FILES}/${servedAs}/${id}/${signature(server.signingKey, servedAs, id, sessionId)}.${sessionId}`;
}

/** Gives a reply's private files their `passFolder`. */
export function addFilePasses({ core, servedAs = core.path }: AnyCollection, record: StoredRecord, work: Work): void {
  for (const [path, spec] of fileSpecs(core)) {
    if (!filesIn(record, path, spec).some((place) => isPrivate(core, place))) continue;
    // Nested values are still those of the stored record.
    const [top] = path.split('.') as [string];
    setAt(record, top, structuredClone(valueAt(record, top)));
    for (const place of filesIn(record, path, spec))
      if (isPrivate(core, place)) setAt(place.holder, place.at, passFolder(servedAs, record._id, work));
  }
}
