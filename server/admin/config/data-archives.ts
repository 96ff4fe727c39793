import {
  type ArchivePage,
  archivePageOf,
  dataArchive,
  type DataArchiveRecord,
} from '../../../domain/admin/config/data-archive.ts';
import { job } from '../../engine/jobs/job.ts';
import { lookups } from '../../engine/lookups/lookups.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';
import type { Server } from '../../engine/server.ts';
import { type Caller, isPlatform } from '../../engine/session/caller.ts';
import { PIECE } from '../../engine/records/pieces.ts';
import type { Work } from '../../engine/work.ts';

/** Conditions that leave archived records out of a list. `covered` says which records an enterprise's archive holds. */
export async function outsideArchives(
  { caller, records }: Work,
  page: ArchivePage,
  covered: (archive: DataArchiveRecord) => Condition[],
): Promise<Condition[]> {
  const reach = isPlatform(caller) ? [] : [{ path: 'enterprise.enterprise_id', is: [...caller.enterprises] }];
  const archives = await records.find(dataArchive, { all: [...reach, { path: 'page.lookup_name', is: page }] });
  return archives
    .filter(({ archived_through }) => archived_through > 0)
    .map((archive) => ({
      not: { all: [{ path: 'enterprise.enterprise_id', is: archive.enterprise.enterprise_id }, ...covered(archive)] },
    }));
}

/** Whether older records are kept out of the enterprise's list of this page. */
export async function hasArchive({ records }: Work, page: ArchivePage, enterpriseId: number): Promise<boolean> {
  const archive = await records.first(dataArchive, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'page.lookup_name', is: page },
    ],
  });
  return !!archive && archive.archived_through > 0;
}

/**
 * Marks what an archive holds, or holds no longer. It may be all that an enterprise has ever written, so it takes one short
 * transaction after the other; the archive keeps how far it has come, in case the server ends meanwhile.
 */
async function markRecords(server: Server, caller: Caller, id: number): Promise<void> {
  const markSome = async ({ records }: Work) => {
    const archive = await records.hold(dataArchive, id);
    if (archive?.marked_through === undefined) return false;
    const { archived_through: through, marked_through, enterprise } = archive;
    const { collection: path, only } = archivePageOf(archive.page.lookup_name)!;
    const { core } = server.collection(path)!;
    const marked: Condition = { path: 'is_archive', is: true };
    const next: Condition[] = [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: '_id', from: String(marked_through + 1), to: through ? String(through) : undefined },
      ...(through ? [{ not: marked }, ...(only ? [{ path: only, is: true }] : [])] : [marked]),
    ];
    const ids = await records.ids(core, { all: next }, { limit: PIECE });
    if (ids.length)
      await records.flagAll(core, enterprise.enterprise_id, { path: '_id', is: ids }, 'is_archive', through > 0);
    await records.updateQuietly(dataArchive, id, { marked_through: ids.at(-1) });
    return ids.length > 0;
  };
  while (await server.write(caller, markSome));
}

const mayArchive = ({ work: { server, caller }, enterpriseId }: WriteRequest<DataArchiveRecord>) =>
  server.rights.can(caller, 'GENERAL_SETTINGS', 'EDIT', enterpriseId);

export default [
  collection(dataArchive, {
    scope: 'settings',
    upsertBy: ['page.lookup_name'],
    access: { create: mayArchive, change: mayArchive, remove: 'nobody', fields: ['application', 'page'] },
    async beforeWrite({ draft, work }) {
      draft.last_archived_by = work.caller.person;
      draft.last_archived_date = work.now.toISOString();
      draft.archived_through = await work.records.nextId();
      draft.marked_through = 0;
    },
    afterWrite: ({ record, work }) => work.afterCommit(() => markRecords(work.server, work.caller, record._id)),
    actions: {
      unarchive: {
        async run({ work, record }) {
          work.afterCommit(() => markRecords(work.server, work.caller, record!._id));
          return work.records.update(dataArchive, record!._id, { archived_through: 0, marked_through: 0 });
        },
      },
    },
  }),
  job('interrupted archives', 60, async (server) => {
    const interrupted = { path: 'marked_through', from: '0' };
    const archives = await server.read(server.itself, ({ records }) => records.find(dataArchive, interrupted));
    for (const { _id } of archives) await markRecords(server, server.itself, _id);
  }),
  ...lookups(
    'CORE_FEATURES_MANAGER',
    { Posts: ['पोस्ट', 'Publicaciones', 'పోస్ట్‌లు'], 'Chat messages': ['चैट संदेश', 'Mensajes de chat', 'చాట్ సందేశాలు'] },
    {
      ARCHIVE_PAGES: [
        { key: 'posts', text: 'Posts' },
        { key: 'conversation_messages', text: 'Chat messages' },
      ],
    },
  ),
];
