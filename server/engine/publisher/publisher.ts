import type { Queryable } from '../database/database.ts';
import { withoutPeople } from '../records/without-people.ts';
import type { Server } from '../server.ts';
import type { Publication } from './publication.ts';

/** The records that a transaction has written: collection and owner of each. */
export type Written = ReadonlyMap<string, ReadonlySet<number>>;

const folderOf = (enterpriseId: number) => `assets/enterprises/${enterpriseId}`;

/** Keeps the published files in step with the records, also when the server dies between the two. */
export class Publisher {
  readonly #server: Server;
  readonly #publications: readonly Publication[];
  #turn: Promise<unknown> = Promise.resolve();
  #started = false;

  constructor(server: Server, publications: readonly Publication[]) {
    this.#server = server;
    this.#publications = publications;
  }

  /** Notes in the transaction itself which files it makes out of date. */
  async markStale(tx: Queryable, written: Written): Promise<boolean> {
    let stale = false;
    for (const { name, from } of this.#publications) {
      const owners = [...new Set(from.flatMap((collection) => [...(written.get(collection) ?? [])]))];
      if (!owners.length) continue;
      stale = true;
      await this.#mark(tx, name, owners);
    }
    return stale;
  }

  /** Writes a publication anew for these enterprises. */
  async renew(name: string, owners: readonly number[]): Promise<void> {
    await this.#mark(this.#server.database, name, owners);
    await this.publishStale();
  }

  /** What the platform owns shows in all enterprises. */
  async #mark(tx: Queryable, name: string, owners: readonly number[]): Promise<void> {
    const ofAll = owners.includes(0);
    await tx.query(
      `insert into stale_files select $1, id from records where collection = 'enterprises'${ofAll ? '' : ' and id = any($2::bigint[])'} on conflict (publication, enterprise_id) do update set changes = stale_files.changes + 1`,
      ofAll ? [name] : [name, [...owners]],
    );
  }

  /** Writes what earlier changes have left to do. Until then changes are only noted, so that a first start writes once. */
  start(): Promise<void> {
    this.#started = true;
    return this.publishStale();
  }

  /** Writes all files that are out of date. One that changes again meanwhile stays out of date. */
  publishStale(): Promise<void> {
    if (!this.#started) return Promise.resolve();
    const run = this.#turn.then(async () => {
      const stale = await this.#server.database.query<{ publication: string; enterprise_id: number; changes: number }>(
        'select publication, enterprise_id::int as enterprise_id, changes from stale_files',
      );
      for (const { publication, enterprise_id, changes } of stale)
        try {
          await this.#publish(publication, enterprise_id);
          await this.#server.database.query(
            'delete from stale_files where publication = $1 and enterprise_id = $2 and changes = $3',
            [publication, enterprise_id, changes],
          );
        } catch (error) {
          // The change itself is stored: the files follow with the next one.
          this.#server.log(`publishing ${publication} of ${enterprise_id}`, error);
        }
    });
    this.#turn = run.catch(() => undefined);
    return run;
  }

  async publishAll(): Promise<void> {
    for (const { name } of this.#publications)
      await this.#server.database.query(
        `insert into stale_files select $1, id from records where collection = 'enterprises' on conflict do nothing`,
        [name],
      );
    await this.publishStale();
  }

  async #publish(name: string, enterpriseId: number): Promise<void> {
    const publication = this.#publications.find((known) => known.name === name);
    if (!publication) return;
    const files = await this.#server.read(this.#server.itself, (work) => publication.files(work, enterpriseId));
    for (const [path, content] of Object.entries(files)) {
      const target = `${folderOf(enterpriseId)}/${path}`;
      if (content === undefined) await this.#server.publicFiles.remove(target);
      else await this.#server.publicFiles.write(target, JSON.stringify(withoutPeople(content)));
    }
  }
}
