import { join } from 'node:path';
import type { PageKind } from '../../domain/constants/pages.ts';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import { enterprise } from '../../domain/tenants/enterprise.ts';
import type { Areas } from './areas.ts';
import type { Database, Queryable } from './database/database.ts';
import type { Housekeeping } from './database/housekeeping.ts';
import { FileStore } from './files/file-store.ts';
import { startJobs } from './jobs/job-runner.ts';
import { Mailer } from './mail/mailer.ts';
import { PageChanges } from './publisher/page-changes.ts';
import { Publisher } from './publisher/publisher.ts';
import type { Collection } from './records/collection.ts';
import type { PhoneLines } from './records/phone-lines.ts';
import { Records } from './records/records.ts';
import type { Caller } from './session/caller.ts';
import { Rights, type RightsSource } from './session/rights.ts';
import { enterpriseRefOf, Sessions } from './session/sessions.ts';
import type { Settings } from './settings.ts';
import type { SocketHub } from './sockets/socket-hub.ts';
import type { Step, Work } from './work.ts';

const ITSELF: Caller = {
  sessionId: '',
  profileId: 0,
  userId: 0,
  person: { _id: 0, user_profile_id: 0, user_id: 0, f_name: '', l_name: '' },
  enterprise: { enterprise_id: 0, enterprise_name: '', short_name: '' },
  role: 'SUPER_ADMIN',
  userTypes: [],
  enterprises: new Set([0]),
};

const plainName = (name: string) => name.toLowerCase().replace(/[_\-\s]/g, '');

/** Collections whose changes can make what is known about callers and their rights out of date. */
const ABOUT_CALLERS = new Set(['users', 'userprofiles', 'usertypes', 'enterprises', 'rolerightsbypage', 'menusettingsbyrole']);

/** Everything that requests, events and jobs share. */
export class Server {
  readonly settings: Settings;
  readonly database: Database;
  readonly areas: Areas;
  /** Served to everyone: published files, and media under names that can't be guessed. */
  readonly publicFiles: FileStore;
  /** Served to those who may see what they belong to. */
  readonly privateFiles: FileStore;
  readonly mailer: Mailer;
  readonly sessions = new Sessions();
  readonly rights: Rights;
  readonly publisher: Publisher;
  readonly pageChanges: PageChanges;
  /** Signs tokens for calls and payments; made once per installation. */
  readonly signingKey: string;
  /** The server's own work, such as jobs and published files. */
  readonly itself = ITSELF;
  /** How the phone list shows a page's records, where the enterprise has said so. */
  phoneLines?: (page: PageKind, enterpriseId: number, work: Work) => Promise<PhoneLines | undefined>;
  /** Set as soon as the server listens. */
  sockets!: SocketHub;
  /** For the embedded database; a PostgreSQL server looks after itself. */
  housekeeping?: Housekeeping;
  readonly #collections = new Map<string, Collection>();
  #enterprises: { names?: Map<number, EnterpriseRef> } = {};
  #stopJobs?: () => Promise<void>;

  constructor(settings: Settings, database: Database, areas: Areas, signingKey: string, rights: RightsSource) {
    this.settings = settings;
    this.database = database;
    this.areas = areas;
    this.signingKey = signingKey;
    this.publicFiles = new FileStore(join(settings.dataFolder, 'public'));
    this.privateFiles = new FileStore(join(settings.dataFolder, 'private'));
    this.mailer = new Mailer(settings, new FileStore(join(settings.dataFolder, 'outbox')));
    this.rights = new Rights(rights);
    this.publisher = new Publisher(this, areas.all('publication'));
    this.pageChanges = new PageChanges(areas.all('page'), (owners) =>
      this.publisher.renew('module_manager', owners).catch((error: unknown) => this.log('telling page changes', error)),
    );
    for (const collection of areas.all('collection'))
      for (const name of [collection.core.path, ...(collection.aliases ?? [])]) {
        if (this.#collections.has(plainName(name))) throw new Error(`Two collections are called ${name}`);
        this.#collections.set(plainName(name), collection);
      }
  }

  /** Callers build paths from page names, so case, "_", "-" and blanks don't count. */
  collection(name: string): Collection | undefined {
    return this.#collections.get(plainName(name));
  }

  read<T>(caller: Caller, run: (work: Work) => Promise<T>): Promise<T> {
    const now = new Date();
    const refuse = () => {
      throw new Error('Writing needs a transaction');
    };
    return run(this.#work(caller, this.database, now, refuse, refuse, refuse));
  }

  /** Runs everything in one transaction. Published files are written before the result is handed out. */
  async write<T>(caller: Caller, run: (work: Work) => Promise<T>): Promise<T> {
    const written = new Map<string, Set<number>>();
    const steps: Step[] = [];
    const remember: Step[] = [];
    const note = (collection: string, enterpriseId: number) => {
      const owners = written.get(collection) ?? new Set();
      written.set(collection, owners.add(enterpriseId));
      this.housekeeping?.noted();
    };
    let stale = false;
    const result = await this.database
      .transaction(async (tx) => {
        const add = (list: Step[]) => (step: Step) => void list.push(step);
        const value = await run(this.#work(caller, tx, new Date(), note, add(steps), add(remember)));
        stale = await this.publisher.markStale(tx, written);
        return value;
      })
      .catch(async (error: unknown) => {
        this.#forgetCallers();
        await this.#finish(remember);
        throw error;
      });
    if ([...written.keys()].some((name) => ABOUT_CALLERS.has(name))) this.#forgetCallers();
    this.pageChanges.note(written);
    await this.#finish([...(stale ? [() => this.publisher.publishStale()] : []), ...steps]);
    this.housekeeping?.afterChanges().catch((error: unknown) => this.log('housekeeping', error));
    return result;
  }

  /** The names of all enterprises, by id. */
  async enterpriseNames(): Promise<Map<number, EnterpriseRef>> {
    // Only what has been read is shared: a read may wait for the transaction that asks here.
    const known = this.#enterprises;
    if (known.names) return known.names;
    const all = await new Records(this.database, new Date(), undefined, () => undefined).find(enterprise);
    return (known.names = new Map(all.map((one) => [one._id, enterpriseRefOf(one)])));
  }

  startJobs(): void {
    this.#stopJobs = startJobs(this, this.areas.all('job'));
  }

  /** Never logs what a request carried: it may hold passwords or personal data. */
  log(where: string, error: unknown): void {
    console.error(`${new Date().toISOString()} ${where}: ${error instanceof Error ? error.stack : String(error)}`);
  }

  /** Requests must have ended before. */
  async close(): Promise<void> {
    await this.#stopJobs?.();
    await this.pageChanges.stop();
    await this.database.close();
  }

  /** What is stored stays stored: a step that fails after it must not make the request look refused. */
  async #finish(steps: readonly Step[]): Promise<void> {
    for (const step of steps)
      try {
        await step();
      } catch (error) {
        this.log('after a write', error);
      }
  }

  #forgetCallers(): void {
    this.sessions.forget();
    this.rights.forget();
    this.#enterprises = {};
  }

  #work(
    caller: Caller,
    tx: Queryable,
    now: Date,
    written: (collection: string, enterpriseId: number) => void,
    afterCommit: Work['afterCommit'],
    afterRefusal: Work['afterRefusal'],
  ): Work {
    const author = caller.profileId ? caller.person : undefined;
    return { caller, now, tx, server: this, records: new Records(tx, now, author, written), afterCommit, afterRefusal };
  }
}
