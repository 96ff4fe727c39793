import { lookup, object, datetime, number } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, PersonRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';

/** The pages whose records can come back from the archive, by their codes in ARCHIVE_PAGES. */
export const ARCHIVE_PAGES = {
  posts: { application: 'COLLABORATION', collection: 'posts', only: 'is_published' },
  conversation_messages: { application: 'MESSAGING', collection: 'conversationmessages', only: undefined },
} as const;
export type ArchivePage = keyof typeof ARCHIVE_PAGES;

export const archivePageOf = (name = '') =>
  Object.hasOwn(ARCHIVE_PAGES, name) ? ARCHIVE_PAGES[name as ArchivePage] : undefined;

export const hasArchivePages = (applicationName: unknown): boolean =>
  Object.values(ARCHIVE_PAGES).some(({ application }) => application === applicationName);

/** When, and by whom, a page of an enterprise was archived last. */
export interface DataArchiveRecord extends TenantRecord {
  application: LookupRef;
  page: LookupRef;
  last_archived_date: string;
  last_archived_by?: PersonRef;
  /** The records with lower ids are archived; 0 once they have been brought back. */
  archived_through: number;
  /** While the records are being marked: the last one that has been. */
  marked_through?: number;
}

export const dataArchive = core<DataArchiveRecord>({
  path: 'dataarchives',
  display: 'enterprise.short_name',
  page: 'GENERAL_SETTINGS',
  fields: {
    application: lookup('APPLICATION_NAMES', { required: true }),
    page: lookup('ARCHIVE_PAGES', { required: true }),
    last_archived_date: datetime({ owned: true }),
    last_archived_by: object({ owned: true }),
    archived_through: number({ owned: true }),
    marked_through: number({ owned: true }),
  },
  rules: [
    ({ application }) =>
      application && !hasArchivePages(application.lookup_name)
        ? { text: 'CONFIG_OPTIONS.NOTHING_TO_ARCHIVE', field: 'application' }
        : undefined,
    ({ application, page }, { before }) => {
      const isTheirs = archivePageOf(page?.lookup_name)?.application === application?.lookup_name;
      const isMoved = !!before && before.page.lookup_name !== page?.lookup_name;
      return page && (isMoved || !isTheirs) ? { text: NOT_VALID, field: 'page' } : undefined;
    },
  ],
  actions: { unarchive: { right: 'EDIT', when: ({ archived_through }) => archived_through > 0 } },
  unique: [['page.lookup_name']],
});
