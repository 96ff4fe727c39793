import { datetime, flag, number, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** A snapshot of a page's published folder in one enterprise. */
export interface DataVersion extends TenantRecord {
  page: { page_id: number; page_name: string };
  /** Counts from 1 for each page and enterprise. */
  version: number;
  /** Made by a master publish, together with a version in each enterprise below this one. */
  is_master: boolean;
  /** In those enterprises: the master version that this one was made with. */
  master_id?: number;
  /** The version that was published or restored last. */
  is_current: boolean;
  restored_at?: string;
}

export interface PublishRequest {
  /** The id of the page's entry in the module manager. */
  readonly syncId: number;
  readonly selectedEnterpriseId: number;
  readonly application: LookupRef;
  readonly languageCode: string;
  readonly isMasterPublish: boolean;
}

export const dataVersion = core<DataVersion>({
  path: 'dataversions',
  display: 'page.page_name',
  page: 'DATA_PUBLISH',
  fields: {
    'page.page_id': number(),
    'page.page_name': text(),
    version: number(),
    is_master: flag(false),
    master_id: number(),
    is_current: flag(false),
    restored_at: datetime(),
  },
  indexed: ['page.page_id', 'is_current', 'master_id'],
});

export const isPublishablePage = (sync: Readonly<Record<string, boolean>> | undefined): boolean =>
  sync?.['is_enabled'] === true && sync['is_publishable'] === true;
