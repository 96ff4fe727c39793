import { richText, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** What an enterprise tells its people about one release of the app. */
export interface ReleaseNote extends TenantRecord {
  release_number: string;
  release_note: string;
}

export const releaseNote = core<ReleaseNote>({
  path: 'releasenotes',
  display: 'release_number',
  page: 'RELEASE_NOTES',
  fields: { release_number: text({ required: true, max: 40 }), release_note: richText({ required: true }) },
});
