/*
 * Turns the address of a private file into its path in the private store, and checks the rights
 * anew each time. The pass leads to a session and the session to a caller, as whom the record is
 * then read. The name must belong to a file that this caller may see.
 */
import { notFound, notSignedIn } from '../http/refusal.ts';
import { hiddenOf } from '../records/access.ts';
import { findReadable } from '../records/read-records.ts';
import type { Server } from '../server.ts';
import { comingFrom, NOBODY } from '../session/caller.ts';
import { sessionOfPass } from './file-passes.ts';
import { filesIn, fileSpecs, isPrivate } from './stored-files.ts';

export interface FileAddress {
  readonly collection: string;
  readonly id: string;
  readonly pass: string;
  readonly name: string;
}

/** The path of a record's file among the private ones, while the session of the pass may read that record and field. */
export async function privateFile(
  server: Server,
  { collection: served, id, pass, name }: FileAddress,
  ip: string,
): Promise<string> {
  // Undefined ends in "not found", while any other falsy id goes on as NOBODY.
  const sessionId = sessionOfPass(server.signingKey, served, id, pass);
  const collection = server.collection(served);
  if (sessionId === undefined || !collection) throw notFound();
  const caller = sessionId ? await server.sessions.callerOf(server.database, sessionId, new Date()) : NOBODY;
  if (!caller) throw notSignedIn();
  return server.read(comingFrom(caller, ip), async (work) => {
    const record = await findReadable(collection, Number(id), work);
    const hidden = await hiddenOf(collection, work, record);
    // A field is hidden by the first part of its path: `icon_image.file_path` goes with
    // `icon_image`.
    const own = fileSpecs(collection.core)
      .filter(([path]) => !hidden.includes(path.split('.')[0]!))
      .flatMap(([path, spec]) => filesIn(record, path, spec))
      .find((place) => place.file === name && isPrivate(collection.core, place));
    // Only asked when no visible field of the record has the file.
    const found = own ?? (await collection.borrowedFiles?.({ record, work }))?.find((place) => place.file === name);
    if (!found) throw notFound();
    return `${found.folder}/${found.file}`;
  });
}
