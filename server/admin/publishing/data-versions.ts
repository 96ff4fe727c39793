import { number, flag } from '../../../domain/records/fields.ts';
import { type ModuleSettings, moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { type DataVersion, dataVersion, isPublishablePage } from '../../../domain/admin/publishing/data-version.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { badRequest, notAllowed, notFound, Refusal } from '../../engine/http/refusal.ts';
import { pageFolder } from '../../engine/pages/page-folder.ts';
import { job } from '../../engine/jobs/job.ts';
import { oncePer } from '../../engine/once-per.ts';
import { Queues } from '../../engine/queues.ts';
import { type Action, collection, action } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import type { Server } from '../../engine/server.ts';
import type { Work } from '../../engine/work.ts';
import { dropSnapshot, keepSnapshot, restoreSnapshot, snapshotsOf } from './snapshots.ts';

const KEPT_VERSIONS = 20;

async function publishablePage(work: Work, pageId: number, enterpriseId: number): Promise<ModuleSettings | undefined> {
  const [page] = await sharedRecords(work.records, moduleSettings, enterpriseId, [{ path: '_id', is: pageId }]);
  const sync = Object.fromEntries((page?.sync_settings ?? []).map(({ field, is_enabled }) => [field, is_enabled]));
  return isPublishablePage(sync) ? page : undefined;
}

const notPublishable = () => new Refusal(409, 'The page is not publishable', { text: 'REFUSALS.NOT_PUBLISHABLE' });

/** The page's versions, newest first, with none of them current any more. The lock lasts until the commit. */
async function retireVersions(work: Work, pageId: number, enterpriseId: number): Promise<DataVersion[]> {
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`versions of ${pageId} in ${enterpriseId}`]);
  const versions = await work.records.find(
    dataVersion,
    {
      all: [
        { path: 'enterprise.enterprise_id', is: enterpriseId },
        { path: 'page.page_id', is: pageId },
      ],
    },
    { sort: 'version$-1' },
  );
  for (const { _id, is_current } of versions)
    if (is_current) await work.records.update(dataVersion, _id, { is_current: false });
  return versions;
}

const copiesOf = oncePer((_server: Server) => new Queues());

/** A version of a page that is made while another one is brought back would hold files of both. */
const alone = <T>({ server }: Work, enterpriseId: number, pageName: string, copy: () => Promise<T>): Promise<T> =>
  copiesOf(server).run(`${enterpriseId}/${pageFolder(pageName, server.areas)}`, 1, copy);

/** The versions whose files are being copied, or of which nobody knows whether they are stored. */
const underWayOf = oncePer((_server: Server) => new Set<number>());

async function publishIn(
  { server, caller, records }: Work,
  { _id: page_id, module: { page_name, underlying_tables = [] } }: ModuleSettings,
  enterpriseId: number,
  master: Pick<DataVersion, 'is_master' | 'master_id'>,
): Promise<DataVersion> {
  // After a rollback the files are older than the records.
  await server.publisher.rewrite(enterpriseId, pageFolder(page_name, server.areas));
  const named = {
    _id: await records.nextId(),
    enterprise: (await server.enterpriseNames()).get(enterpriseId)!,
    page: { page_id, page_name },
  };
  const underWay = underWayOf(server);
  underWay.add(named._id);
  // Whether nothing refers to the files: while a commit is unsure, something may.
  let isUnused = true;
  const store = async (work: Work) => {
    isUnused = false;
    work.afterRefusal(() => void (isUnused = true));
    const earlier = await retireVersions(work, page_id, enterpriseId);
    const version = await work.records.insert(dataVersion, {
      ...named,
      version: (earlier[0]?.version ?? 0) + 1,
      is_current: true,
      ...master,
    });
    for (const old of earlier.slice(KEPT_VERSIONS - 1)) {
      await work.records.remove(dataVersion, old._id);
      work.afterCommit(() => dropSnapshot(server, old));
    }
    return version;
  };
  try {
    // Copied before the transaction, for whose end everybody waits.
    await keepSnapshot(
      server,
      named,
      underlying_tables.map(({ name }) => name),
    );
    const version = await server.write(caller, store);
    underWay.delete(named._id);
    return version;
  } catch (error) {
    if (isUnused) {
      await dropSnapshot(server, named);
      underWay.delete(named._id);
    }
    throw error;
  }
}

async function restore({ server, caller }: Work, version: DataVersion): Promise<void> {
  const enterpriseId = version.enterprise.enterprise_id;
  // A pending rewrite would replace the restored files at the next read.
  await server.publisher.beforeReading(enterpriseId);
  const replace = async (done: (work: Work) => Promise<void>) => {
    await restoreSnapshot(server, version);
    await server.write(caller, async (work) => {
      const versions = await retireVersions(work, version.page.page_id, enterpriseId);
      if (!versions.some(({ _id }) => _id === version._id)) throw notFound();
      await work.records.update(dataVersion, version._id, { is_current: true, restored_at: work.now.toISOString() });
      await done(work);
    });
  };
  await server.publisher.replace(enterpriseId, pageFolder(version.page.page_name, server.areas), replace);
}

/** Whether the caller has the right in an active enterprise: a master version reaches others, where they may lack it. */
const mayIn = async ({ caller, server }: Work, right: RightsField, id: number) =>
  !(await server.isInactive(id)) && server.rights.can(caller, dataVersion.page!, right, id);

/** An enterprise's children; for the platform, all enterprises. */
async function enterprisesBelow(work: Work, parentId: number): Promise<number[]> {
  const all = await work.records.find(
    enterprise,
    parentId ? { path: 'parent_enterprise_id._id', is: parentId } : undefined,
  );
  return all.map(({ _id }) => _id).filter((id) => id !== parentId);
}

const publishing = (isMaster: boolean): Action<DataVersion> =>
  action({
    right: isMaster ? 'MASTER_PUBLISH' : 'PUBLISH',
    ownTransactions: true,
    concerns: ({ body }) => body['selectedEnterpriseId'],
    takes: {
      syncId: number({ required: true }),
      selectedEnterpriseId: number({ required: true }),
      isMasterPublish: flag(false),
    },
    async run({ work, enterpriseId, values }) {
      const pageId = values.syncId!;
      if (values.isMasterPublish !== isMaster) throw badRequest('Another kind of publish');
      if (!(await work.server.enterpriseNames()).has(enterpriseId) || (await work.server.isInactive(enterpriseId)))
        throw notAllowed();
      const page = await publishablePage(work, pageId, enterpriseId);
      if (!page) throw notPublishable();
      const publish = (id: number, master: Parameters<typeof publishIn>[3]) =>
        alone(work, id, page.module.page_name, () => publishIn(work, page, id, master));
      const version = await publish(enterpriseId, { is_master: isMaster });
      for (const id of isMaster ? await enterprisesBelow(work, enterpriseId) : [])
        if ((await mayIn(work, 'MASTER_PUBLISH', id)) && (await publishablePage(work, pageId, id)))
          await publish(id, { is_master: false, master_id: version._id });
      return { _id: version._id, version: version.version };
    },
  });

const rollingBack = (isMaster: boolean, right: RightsField): Action<DataVersion> => ({
  right,
  ownTransactions: true,
  async run({ work, record }) {
    if (!record || (isMaster && !record.is_master)) throw badRequest('Which version?');
    const isRestorable = async ({ page, enterprise: { enterprise_id } }: DataVersion) =>
      (await mayIn(work, right, enterprise_id)) && !!(await publishablePage(work, page.page_id, enterprise_id));
    // The module files announce the rollback itself, so they are always written anew.
    if (record.page.page_name === 'MODULE_MANAGER' || !(await isRestorable(record))) throw notPublishable();
    const rollBack = (version: DataVersion) =>
      alone(work, version.enterprise.enterprise_id, version.page.page_name, () => restore(work, version));
    await rollBack(record);
    for (const below of isMaster ? await work.records.find(dataVersion, { path: 'master_id', is: record._id }) : [])
      if (await isRestorable(below)) await rollBack(below);
    return { _id: record._id, version: record.version };
  },
});

/** Removes the files of versions that were never stored, because the server ended meanwhile. */
async function dropLeftSnapshots(server: Server): Promise<void> {
  for (const [id, enterprise] of await server.enterpriseNames()) {
    const left = (await snapshotsOf(server, id)).filter((_id) => !underWayOf(server).has(_id));
    if (!left.length) continue;
    const versions: Condition = { path: '_id', is: left };
    const stored = await server.read(server.itself, ({ records }) => records.ids(dataVersion, versions));
    for (const _id of left) if (!stored.includes(_id)) await dropSnapshot(server, { _id, enterprise });
  }
}

export default [
  job('files of interrupted versions', 3600, dropLeftSnapshots),
  collection(dataVersion, {
    scope: 'settings',
    access: { write: 'nobody' },
    sort: 'version$-1',
    actions: {
      publish: publishing(false),
      masterpublish: publishing(true),
      rollback: rollingBack(false, 'ROLEBACK'),
      masterrollback: rollingBack(true, 'MASTER_ROLEBACK'),
    },
  }),
];
