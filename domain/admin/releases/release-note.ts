import { richText, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import { isEmpty } from '../../records/rules.ts';

/** What an enterprise tells its people about one release of the app. */
export interface ReleaseNote extends TenantRecord {
  release_number: string;
  release_note: string;
}

export const releaseNote = core<ReleaseNote>({
  path: 'releasenotes',
  display: 'release_number',
  page: 'RELEASE_NOTES',
  fields: { release_number: text({ required: true, max: 40 }), release_note: richText() },
  rules: [
    ({ release_note }) =>
      isEmpty(release_note) ? { text: 'RELEASES.NOTE_MISSING', field: 'release_note' } : undefined,
  ],
});
