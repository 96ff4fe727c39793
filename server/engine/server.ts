import { join } from 'node:path';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import { enterprise, isInactive } from '../../domain/admin/tenants/enterprise.ts';
import { servedCollections, type Areas } from './areas.ts';
import { workFor } from './current-sender.ts';
import { isInTransaction } from './database/current-transaction.ts';
import { isCollision, MOST_COLLISIONS, UnsureCommit, type Database, type Queryable } from './database/database.ts';
import type { Housekeeping } from './database/housekeeping.ts';
import { FileStore } from './files/file-store.ts';
import { UnsettledFiles } from './files/unsettled-files.ts';
import { Gate } from './gate.ts';
import { inactive, maybeSaved } from './http/refusal.ts';
import { startJobs } from './jobs/job-runner.ts';
import { Mailer } from './mail/mailer.ts';
import { PageChanges } from './publisher/page-changes.ts';
import { EVERY_ENTERPRISE, Publisher, type FileSet, type Written } from './publisher/publisher.ts';
import { MarkupOfTransaction } from './records/clean-markup.ts';
import type { AnyCollection } from './records/collection.ts';
import { OwnChanges } from './records/own-changes.ts';
import { ReadCache } from './records/read-cache.ts';
import { Records, type WriteListener } from './records/records.ts';
import { senderOf, type Caller } from './session/caller.ts';
import { Rights, type RightsSource } from './session/rights.ts';
import { enterpriseRefOf, Sessions } from './session/sessions.ts';
import type { Settings } from './settings.ts';
import type { SocketHub } from './sockets/socket-hub.ts';
import type { Step, Work } from './work.ts';

const ITSELF: Caller = {
  sessionId: '',
  profileId: 0,
  ownProfileIds: [],
  userId: 0,
  person: { _id: 0, user_profile_id: 0, user_id: 0, f_name: '', l_name: '' },
  enterprise: { enterprise_id: 0, enterprise_name: '', short_name: '' },
  role: 'SUPER_ADMIN',
  userTypes: [],
  enterprises: new Set([0]),
};

const plainName = (name: string) => name.toLowerCase().replace(/[_\-\s]/g, '');

/** The collections whose changes empty each cache. */
const ABOUT_CALLERS = ['users', 'userprofiles', 'usertypes', 'enterprises', 'defaultuisettings'];
const ABOUT_RIGHTS = ['usertypes', 'rolerightsbypage', 'menusettingsbyrole', 'modulesettings'];

interface KnownEnterprises {
  readonly names: Map<number, EnterpriseRef>;
  readonly inactive: ReadonlySet<number>;
}

/** Everything that requests, events and jobs share. */
export class Server {
  readonly settings: Settings;
  readonly database: Database;
  readonly areas: Areas;
  readonly gate: Gate;
  /** Served to everyone: published files, and media under names that can't be guessed. */
  readonly publicFiles: FileStore;
  /** Served to those who may see what they belong to. */
  readonly privateFiles: FileStore;
  readonly unsettledFiles: UnsettledFiles;
  readonly mailer: Mailer;
  readonly sessions: Sessions;
  readonly rights: Rights;
  readonly publisher: Publisher;
  readonly pageChanges: PageChanges;
  /** Signs tokens for calls and payments; made once per installation. */
  readonly signingKey: string;
  /** The server's own work, such as jobs and published files. */
  readonly itself = ITSELF;
  /** Set as soon as the server listens. */
  sockets!: SocketHub;
  /** For the embedded database; a PostgreSQL server looks after itself. */
  housekeeping?: Housekeeping;
  /** Tells long jobs to stop where they can take up their work again. */
  isClosing = false;
  readonly #collections = new Map<string, AnyCollection>();
  readonly #reads = new ReadCache();
  #enterprises: { known?: KnownEnterprises } = {};
  #stopJobs?: () => Promise<void>;
  readonly #lastSteps: Step[] = [];

  constructor(settings: Settings, database: Database, areas: Areas, signingKey: string, rights: RightsSource) {
    this.settings = settings;
    this.database = database;
    this.areas = areas;
    this.gate = new Gate(database.mostTransactions);
    this.signingKey = signingKey;
    this.publicFiles = new FileStore(join(settings.dataFolder, 'public'));
    this.privateFiles = new FileStore(join(settings.dataFolder, 'private'));
    this.unsettledFiles = new UnsettledFiles(join(settings.dataFolder, 'unsettled'));
    this.mailer = new Mailer(settings, new FileStore(join(settings.dataFolder, 'outbox')), this.log.bind(this));
    this.sessions = new Sessions((collection, owner) => this.#reads.forget(collection, new Set([owner])));
    this.rights = new Rights(rights);
    this.publisher = new Publisher(this, areas.all('publication'));
    this.pageChanges = new PageChanges(areas.all('page'), servedCollections(areas), (owners) =>
      this.publisher.renew('module_manager', owners).catch((error: unknown) => this.log('telling page changes', error)),
    );
    for (const collection of servedCollections(areas))
      for (const name of [collection.servedAs ?? collection.core.path, ...(collection.aliases ?? [])]) {
        if (this.#collections.has(plainName(name))) throw new Error(`Two collections are called ${name}`);
        this.#collections.set(plainName(name), collection);
      }
  }

  /** Callers build paths from page names, so case, "_", "-" and blanks don't count. */
  collection(name: string): AnyCollection | undefined {
    return this.#collections.get(plainName(name));
  }

  read<T>(caller: Caller, run: (work: Work) => Promise<T>): Promise<T> {
    return this.gate.run('read', caller, () => run(this.#reading(caller)));
  }

  /** For what makes transactions of its own, and may wait for other things in between. */
  run<T>(caller: Caller, run: (work: Work) => Promise<T>): Promise<T> {
    return this.gate.run('run', caller, () => run(this.#reading(caller)));
  }

  /**
   * Runs everything in one transaction. The caller's own published files are written before the result is handed out.
   * A run that meets markup is rolled back and repeated with the clean text, and one that collides with another person's
   * is repeated, too. So it must leave nothing behind by itself.
   */
  async write<T>(caller: Caller, run: (work: Work) => Promise<T>): Promise<T> {
    const markup = new MarkupOfTransaction();
    for (let collisions = 0; ;)
      try {
        return await this.#writeOnce(caller, (work) => markup.within(() => run(work)));
      } catch (error) {
        if (
          !(await workFor(senderOf(caller), () => markup.clean())) &&
          !(isCollision(error) && collisions++ < MOST_COLLISIONS)
        )
          throw error;
      }
  }

  /** Whoever has waited long for an unsure commit is told so. What follows it is still done, once that is known. */
  #writeOnce<T>(caller: Caller, run: (work: Work) => Promise<T>): Promise<T> {
    const unsure = Promise.withResolvers<never>();
    return Promise.race([this.#store(caller, run, () => unsure.reject(maybeSaved())), unsure.promise]);
  }

  async #store<T>(caller: Caller, run: (work: Work) => Promise<T>, unsure: () => void): Promise<T> {
    const written = new Map<string, Set<number>>();
    const steps: Step[] = [];
    const remember: Step[] = [];
    const quiet = new Map<string, Set<number>>();
    const note = (collection: string, enterpriseId: number, quietly = false) => {
      this.housekeeping?.noted();
      if (quietly) return void quiet.set(collection, (quiet.get(collection) ?? new Set()).add(enterpriseId));
      const owners = written.get(collection) ?? new Set();
      written.set(
        collection,
        owners.add(enterpriseId === 0 && this.#isSeenByAll(collection) ? EVERY_ENTERPRISE : enterpriseId),
      );
    };
    let stale: FileSet[] = [];
    const change = async (tx: Queryable) => {
      const add = (list: Step[]) => (step: Step) => void list.push(step);
      const work = this.#work(caller, tx, new Date(), note, add(steps), add(remember));
      const value = await run(work);
      if (caller !== ITSELF) {
        await this.#refuseInactive(written);
        await this.publisher.checkPublishable(work, written);
      }
      stale = await this.publisher.markStale(tx, written);
      return value;
    };
    // What follows the commit may need another place, so this one is held for the transaction only.
    const transact = () => this.database.transaction(change, unsure);
    const result = await this.gate.run('write', caller, transact).catch(async (error: unknown) => {
      this.#forget(written, quiet);
      if (error instanceof UnsureCommit) {
        this.log('commit', error);
        throw maybeSaved(error);
      }
      await this.#finish(remember);
      throw error;
    });
    this.#forget(written, quiet);
    this.publisher.expire(stale);
    this.pageChanges.note(written);
    const own = stale.filter((set) => set.enterprise_id === caller.enterprise.enterprise_id);
    await this.#finish([() => this.publisher.publish(own), ...steps]);
    this.housekeeping?.afterChanges().catch((error: unknown) => this.log('housekeeping', error));
    return result;
  }

  /** The names of all enterprises, by id. */
  async enterpriseNames(): Promise<Map<number, EnterpriseRef>> {
    return (await this.#knownEnterprises()).names;
  }

  /** Nobody signs in to an inactive enterprise, and requests write there only what says `whileInactive`. */
  async isInactive(enterpriseId: number): Promise<boolean> {
    return (await this.#knownEnterprises()).inactive.has(enterpriseId);
  }

  startJobs(): void {
    this.#stopJobs = startJobs(this, this.areas.all('job'));
  }

  /** For what is kept in memory for a while: runs when the server closes, before the database does. */
  beforeClose(step: Step): void {
    this.#lastSteps.push(step);
  }

  /** Never logs what a request carried: it may hold passwords or personal data. */
  log(where: string, error: unknown): void {
    console.error(`${new Date().toISOString()} ${where}: ${error instanceof Error ? error.stack : String(error)}`);
  }

  /** Requests must have ended before. */
  async close(): Promise<void> {
    this.isClosing = true;
    await this.#finish(this.#lastSteps);
    await this.publisher.stop();
    await this.#stopJobs?.();
    await this.pageChanges.stop();
    await this.database.close();
    this.mailer.close();
  }

  /** Errors after the commit are only logged: the write has succeeded. */
  async #finish(steps: readonly Step[]): Promise<void> {
    for (const step of steps)
      try {
        await step();
      } catch (error) {
        this.log('after a write', error);
      }
  }

  async #knownEnterprises(): Promise<KnownEnterprises> {
    // Only results are cached, not promises: a pending read may be waiting for the caller's own transaction.
    const cache = this.#enterprises;
    if (cache.known) return cache.known;
    const all = await new Records(this.database, new Date(), undefined, () => undefined).find(enterprise);
    return (cache.known = {
      names: new Map(all.map((one) => [one._id, enterpriseRefOf(one)])),
      inactive: new Set(all.filter(isInactive).map((one) => one._id)),
    });
  }

  /**
   * The first record written is what the request is about; what follows from it, such as copies of a name, may reach
   * inactive enterprises. An enterprise's own entry stays open, or it could not be activated again.
   */
  async #refuseInactive(written: Written): Promise<void> {
    const [first] = written;
    if (!first || first[0] === enterprise.path || this.collection(first[0])?.whileInactive) return;
    const [owner] = first[1];
    if (await this.isInactive(owner!)) throw inactive();
  }

  /** Whether the platform's records of a collection show in all enterprises. The platform's own entry does not. */
  #isSeenByAll(path: string): boolean {
    const collection = this.collection(path);
    return (
      path !== enterprise.path && (!collection || collection.scope === 'shared' || collection.scope === 'platform')
    );
  }

  /** Also after a rollback: the caches may hold what the transaction had written. */
  #forget(written: Written, quiet: Written): void {
    for (const [collection, owners] of [...written, ...quiet])
      this.#reads.forget(collection, new Set([...owners].map((id) => (id === EVERY_ENTERPRISE ? 0 : id))));
    if (ABOUT_CALLERS.some((path) => written.has(path))) this.sessions.forget();
    if (ABOUT_RIGHTS.some((path) => written.has(path))) this.rights.forget();
    if (written.has(enterprise.path)) this.#enterprises = {};
  }

  #reading(caller: Caller): Work {
    const refuse = () => {
      throw new Error('Writing needs a transaction');
    };
    return this.#work(caller, this.database, new Date(), refuse, refuse, refuse);
  }

  #work(
    caller: Caller,
    tx: Queryable,
    now: Date,
    written: WriteListener,
    afterCommit: Work['afterCommit'],
    afterRefusal: Work['afterRefusal'],
  ): Work {
    const author = caller.profileId ? caller.person : undefined;
    // What only reads in the middle of a transaction joins it, and can't know what that has written.
    const isJoining = tx === this.database && isInTransaction();
    const own = tx === this.database ? undefined : new OwnChanges();
    const watched = own?.watch(tx) ?? tx;
    const records = new Records(watched, now, author, written, isJoining ? undefined : this.#reads, own);
    return { caller, now, tx: watched, server: this, records, afterCommit, afterRefusal };
  }
}
