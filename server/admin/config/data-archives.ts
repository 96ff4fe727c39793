import {
  type ArchivePage,
  archivePageOf,
  dataArchive,
  type DataArchiveRecord,
} from '../../../domain/admin/config/data-archive.ts';
import { lookups } from '../../engine/lookups/lookups.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';
import { isPlatform } from '../../engine/session/caller.ts';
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

function markRecords(work: Work, archive: DataArchiveRecord, isArchived: boolean): Promise<void> {
  const { collection: path, only } = archivePageOf(archive.page.lookup_name)!;
  const marked: Condition = { path: 'is_archive', is: true };
  const which = isArchived
    ? [
        { path: '_id', to: String(archive.archived_through) },
        { not: marked },
        ...(only ? [{ path: only, is: true }] : []),
      ]
    : [marked];
  const { core } = work.server.collection(path)!;
  return work.records.flagAll(core, archive.enterprise.enterprise_id, { all: which }, 'is_archive', isArchived);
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
    },
    afterWrite: ({ record: archive, work }) => markRecords(work, archive, true),
    actions: {
      unarchive: {
        async run({ work, record }) {
          await markRecords(work, record!, false);
          return work.records.update(dataArchive, record!._id, { archived_through: 0 });
        },
      },
    },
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
