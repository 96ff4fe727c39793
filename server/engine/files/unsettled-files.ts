import { readdir } from 'node:fs/promises';
import { basename } from 'node:path';
import type { Queryable } from '../database/database.ts';
import type { Server } from '../server.ts';
import type { Work } from '../work.ts';
import { FileStore } from './file-store.ts';
import type { IncomingFile } from './incoming-files.ts';

/** The names that stored files get. */
export const OWN_NAME = /^[0-9a-f]{24}\.[a-z0-9]{1,5}$/;
export const storedNamesIn = (text: string): readonly string[] => text.match(/\b[0-9a-f]{24}\.[a-z0-9]{1,5}\b/g) ?? [];

const MOST_AT_ONCE = 100;
/** Others wait for each statement. */
const RECORDS_AT_ONCE = 1000;
const BYTES_AT_ONCE = 2_000_000;

/** Which of the files any record names. */
async function namedAmong(database: Queryable, names: readonly string[]): Promise<ReadonlySet<string>> {
  const named = new Set<string>();
  for (let last = { collection: '', id: 0 }; ;) {
    const records = await database.query<{ collection: string; id: number; text: string | null }>(
      `select collection, id::int as id, case when text like any($3::text[]) then text end as text
       from (select collection, id, data::text as text from (
               select *, sum(pg_column_size(data)) over (order by collection, id) - pg_column_size(data) as before from (
                 select collection, id, data from records where (collection, id) > ($1, $2::bigint)
                 order by collection, id limit ${RECORDS_AT_ONCE}) as found) as sized
             where before < ${BYTES_AT_ONCE} offset 0) as piece
       order by collection, id`,
      [last.collection, last.id, names.map((name) => `%${name}%`)],
    );
    if (!records.length) return named;
    for (const { text } of records) for (const name of names) if (text?.includes(name)) named.add(name);
    last = records.at(-1)!;
  }
}

/**
 * The files that a transaction adds or removes. Each has a note on the disk until it is known how the transaction has ended,
 * so that those of a server that was killed meanwhile are found again.
 */
export class UnsettledFiles {
  readonly #notes: FileStore;
  /** Those of this process, some of which belong to transactions that are under way, or whose end nobody knows. */
  readonly #own = new Set<string>();

  constructor(folder: string) {
    this.#notes = new FileStore(folder);
  }

  /** Writes a file that goes again unless the transaction is stored. */
  async keep(work: Work, store: FileStore, path: string, data: Buffer | IncomingFile): Promise<void> {
    const { noted, settle } = this.#note(work, store, path);
    const written = noted.then(() => store.write(path, data));
    work.afterCommit(settle);
    work.afterRefusal(async () => {
      // Something else may have refused the change while the file was being written.
      await written.catch(() => undefined);
      await store.remove(path);
      await settle();
    });
    await written;
  }

  /** Removes a file once the transaction is stored. */
  drop(work: Work, store: FileStore, path: string): void {
    const { settle } = this.#note(work, store, path);
    work.afterCommit(async () => {
      await store.remove(path);
      await settle();
    });
    work.afterRefusal(settle);
  }

  #note({ server }: Work, store: FileStore, path: string) {
    const name = basename(path);
    this.#own.add(name);
    const noted = this.#notes.write(name, `${store === server.publicFiles ? 'public' : 'private'}/${path}`);
    // Without its note, a file only outlasts a server that is killed at this moment.
    const ended = noted.catch(() => undefined);
    const settle = async () => {
      await ended;
      await this.#notes.remove(name);
      this.#own.delete(name);
    };
    return { noted, settle };
  }

  /** Removes what earlier processes have left and no record names. Call it once their last transactions must have ended. */
  async removeLeft({ database, publicFiles, privateFiles }: Server): Promise<void> {
    const all = await readdir(this.#notes.folder).catch(() => []);
    const left = all.filter((name) => OWN_NAME.test(name) && !this.#own.has(name)).slice(0, MOST_AT_ONCE);
    const named = left.length ? await namedAmong(database, left) : new Set();
    for (const name of left) {
      const [, kind, path] = /^(public|private)\/(.*)$/s.exec(String(await this.#notes.read(name))) ?? [];
      if (path && basename(path) === name && !named.has(name)) {
        const store = kind === 'public' ? publicFiles : privateFiles;
        await store.remove(path);
        await store.removeDrafts(path);
      }
      await this.#notes.remove(name);
    }
  }
}
