import { Readable } from 'node:stream';
import type { Queryable } from '../database/database.ts';
import { listText } from '../http/list-text.ts';
import { badRequest } from '../http/refusal.ts';
import { withoutPeople } from '../records/without-people.ts';
import type { Server } from '../server.ts';
import { SharedRuns } from '../shared-runs.ts';
import type { Work } from '../work.ts';
import type { Publication, PublishedFiles } from './publication.ts';
import { isPublishable, PublishedPaths, publishedFolder } from './published-paths.ts';

/** The records that a transaction has written: collection and owner of each. */
export type Written = ReadonlyMap<string, ReadonlySet<number>>;

/** The files of one publication for one enterprise. */
export interface FileSet {
  readonly publication: string;
  readonly enterprise_id: number;
}

/** Stands for all enterprises in place of an owner: the platform has changed what they share. */
export const EVERY_ENTERPRISE = -1;

/** Stale files, and how many changes have made them so. */
interface Mark extends FileSet {
  readonly changes: number;
}

const keyOf = (set: FileSet) => `${set.publication}/${set.enterprise_id}`;

/** Everybody would wait while a long list is written in one go. */
const publishedText = async (content: unknown) =>
  Array.isArray(content)
    ? Buffer.concat((await Readable.from(listText(content, withoutPeople)).toArray()) as Buffer[])
    : JSON.stringify(withoutPeople(content));

/**
 * Keeps the published files in step with the records, also when the server dies between the two. A change only marks
 * files as stale. They are written for the caller's own enterprise before the reply, and for any other before they are
 * read next, so the cost of a write does not grow with the number of enterprises.
 */
export class Publisher {
  readonly #server: Server;
  readonly #publications: ReadonlyMap<string, Publication>;
  readonly #paths: PublishedPaths;
  /** Mirrors the table `stale_files`, but for what is being written and what has failed. */
  readonly #stale = new Set<string>();
  readonly #writing = new SharedRuns();
  readonly #failed = new Set<string>();
  #running = false;

  constructor(server: Server, publications: readonly Publication[]) {
    this.#server = server;
    this.#publications = new Map(publications.map((one) => [one.name, one]));
    this.#paths = new PublishedPaths(server.database, server.publicFiles);
  }

  /** Marks, in the transaction itself, the files that it makes out of date. Call `expire` with them after the commit. */
  markStale(tx: Queryable, written: Written): Promise<FileSet[]> {
    const enterprises = [...(written.get('enterprises') ?? [])];
    const sets = [...this.#publications.values()].flatMap(({ name, from }) => {
      const changed = from.flatMap((collection) => [...(written.get(collection) ?? [])]);
      const added = enterprises.filter((id) => !this.#paths.of({ publication: name, enterprise_id: id }));
      return [...changed, ...added].map((enterprise_id) => ({ publication: name, enterprise_id }));
    });
    return this.#mark(tx, sets);
  }

  /** Refuses a change from which the owner's files can't be made: stored, it would stop them for good. */
  async checkPublishable(work: Work, written: Written): Promise<void> {
    for (const { name, from, files } of this.#publications.values()) {
      const owners = from.flatMap((collection) => [...(written.get(collection) ?? [])]);
      for (const enterprise_id of new Set(owners.map((id) => (id === EVERY_ENTERPRISE ? 0 : id)))) {
        // What was broken before may take several changes to mend.
        if (this.#failed.has(keyOf({ publication: name, enterprise_id }))) continue;
        await files({ ...work, caller: this.#server.itself }, enterprise_id).catch((error: unknown) => {
          throw error instanceof TypeError ? badRequest(`A value has not the shape that ${name} needs`) : error;
        });
      }
    }
  }

  expire(sets: readonly FileSet[]): void {
    for (const set of sets) this.#stale.add(keyOf(set));
  }

  /** Marks a publication as stale for a reason other than a change of its records. */
  async renew(publication: string, owners: readonly number[]): Promise<void> {
    const sets = owners.map((enterprise_id) => ({ publication, enterprise_id }));
    this.expire(await this.#mark(this.#server.database, sets));
  }

  /** Resolves when these files are current. Until the start changes are only marked, so that a first start writes once. */
  async publish(sets: readonly FileSet[]): Promise<void> {
    for (const set of sets) if (this.#running) await this.#inTurn(set);
  }

  /** Resolves when a file, or all files, of an enterprise can be read as current. */
  beforeReading(enterprise_id: number, path?: string): Promise<void> {
    const sets = [...this.#publications.keys()].map((publication) => ({ publication, enterprise_id }));
    const known = sets.filter((set) => path !== undefined && this.#paths.of(set)?.includes(path));
    return this.publish(known.length ? known : sets);
  }

  /** Writes the files of an enterprise's folder from the records again, also when these have not changed. */
  async rewrite(enterprise_id: number, folder: string): Promise<void> {
    const sets = this.#setsIn(enterprise_id, folder);
    this.expire(await this.#mark(this.#server.database, sets));
    await this.beforeReading(enterprise_id);
    if (sets.some((set) => this.#failed.has(keyOf(set)))) throw new Error(`Could not write ${folder}`);
  }

  /**
   * Lets others be put in the place of a folder's files. They are marked as stale until the transaction that calls `done`
   * is stored: when it is refused, or the server ends or a record changes meanwhile, they are written from the records again.
   */
  async replace(enterprise_id: number, folder: string, change: (done: (work: Work) => Promise<void>) => Promise<void>) {
    const sets = this.#setsIn(enterprise_id, folder);
    const marks = await this.#mark(this.#server.database, sets);
    await change(async ({ tx }) => {
      for (const { publication, changes } of marks)
        await tx.query('delete from stale_files where publication = $1 and enterprise_id = $2 and changes = $3', [
          publication,
          enterprise_id,
          changes,
        ]);
    }).catch((error: unknown) => {
      this.expire(sets);
      throw error;
    });
  }

  /** Begins to write the files that were never made or are gone from the disk. Only who reads them has to wait. */
  async start(): Promise<void> {
    await this.#paths.load(new Set(this.#publications.keys()));
    const all = [...(await this.#server.enterpriseNames()).keys()].flatMap((enterprise_id) =>
      [...this.#publications.keys()].map((publication) => ({ publication, enterprise_id })),
    );
    const missing = all.filter((set) => !this.#paths.areOnDisk(set));
    await this.#mark(this.#server.database, missing);
    this.expire(await this.#marked());
    this.#running = true;
    void this.publish(missing);
  }

  /** Writes what nobody has read since its change, and tries again what has failed. */
  async publishStale(): Promise<void> {
    const sets = await this.#marked();
    this.expire(sets);
    await this.publish(sets);
  }

  /** What is still stale stays marked for the next start. */
  async stop(): Promise<void> {
    this.#running = false;
    await this.#writing.ended();
  }

  #setsIn(enterprise_id: number, folder: string): FileSet[] {
    return [...this.#publications.keys()]
      .map((publication) => ({ publication, enterprise_id }))
      .filter((set) => this.#paths.of(set)?.some((path) => path.startsWith(`${folder}/`)));
  }

  #marked(): Promise<FileSet[]> {
    return this.#server.database.query('select publication, enterprise_id::int as enterprise_id from stale_files');
  }

  /** Rows are locked in one order, so that two transactions can't deadlock here. */
  async #mark(tx: Queryable, sets: readonly FileSet[]): Promise<Mark[]> {
    if (!sets.length) return [];
    return tx.query<Mark>(
      `insert into stale_files
       select distinct wanted.publication, records.id
       from jsonb_to_recordset($1::jsonb) as wanted(publication text, enterprise_id bigint)
       join records on collection = 'enterprises' and wanted.enterprise_id in (records.id, ${EVERY_ENTERPRISE})
       order by 1, 2
       on conflict (publication, enterprise_id) do update set changes = stale_files.changes + 1
       returning publication, enterprise_id::int as enterprise_id, changes`,
      [JSON.stringify(sets)],
    );
  }

  #inTurn(set: FileSet): Promise<void> {
    const key = keyOf(set);
    return this.#writing.run(key, async () => {
      try {
        if (!this.#stale.delete(key)) return;
        await this.#write(set);
        this.#failed.delete(key);
      } catch (error) {
        this.#failed.add(key);
        this.#server.log(`publishing ${set.publication} of ${set.enterprise_id}`, error);
      }
    });
  }

  async #filesOf({ files, pages = [] }: Publication, enterpriseId: number): Promise<PublishedFiles> {
    const { itself, rights } = this.#server;
    const made = await this.#server.read(itself, (work) => files(work, enterpriseId));
    const off = await rights.offIn(enterpriseId);
    if (!pages.some((page) => off.has(page))) return made;
    return Object.fromEntries(Object.entries(made).map(([path, content]) => [path, Array.isArray(content) ? [] : {}]));
  }

  async #write(set: FileSet): Promise<void> {
    const { database, publicFiles } = this.#server;
    const { publication: name, enterprise_id } = set;
    const row = 'from stale_files where publication = $1 and enterprise_id = $2';
    const [mark] = await database.query<{ changes: number }>(`select changes ${row}`, [name, enterprise_id]);
    if (!mark) return;
    // A publication of an older version has no files any more.
    const publication = this.#publications.get(name);
    const files = publication ? await this.#filesOf(publication, enterprise_id) : {};
    const paths: string[] = [];
    for (const [path, content] of Object.entries(files)) {
      const target = `${publishedFolder(enterprise_id)}/${path}`;
      if (!isPublishable(path)) this.#server.log(`publishing ${name}`, `skipped the path ${JSON.stringify(path)}`);
      else if (content === undefined) await publicFiles.remove(target);
      else {
        await publicFiles.write(target, await publishedText(content));
        paths.push(path);
      }
    }
    const gone = publication?.removesOthers ? this.#paths.of(set)?.filter((path) => !paths.includes(path)) : [];
    for (const path of gone ?? []) await publicFiles.remove(`${publishedFolder(enterprise_id)}/${path}`);
    await this.#paths.keep(set, paths);
    // A change that came meanwhile keeps its mark.
    await database.query(`delete ${row} and changes = $3`, [name, enterprise_id, mark.changes]);
  }
}
