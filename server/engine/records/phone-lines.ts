import { valueAt } from '../../../domain/records/paths.ts';
import { codeInWords } from '../../../domain/records/phone-list-lines.ts';
import type { Work } from '../work.ts';
import type { Collection } from './collection.ts';

/** Stands between the cells of a phone line. */
export const CELL_SEPARATOR = '(~)';

/** Composes the lines that a phone list shows of a record. */
export type PhoneLines = (record: object) => string[];

/** Of what all enterprises share, the one that sees it, like the tables. */
const ownerOf = (record: object) => valueAt(record, 'enterpriseObj.enterprise.short_name') ?? valueAt(record, 'enterprise.short_name');

/** What is shown until an enterprise has said otherwise: its name, whose record it is and its status. */
const standardLines =
  (collection: Collection): PhoneLines =>
  (record) =>
    [valueAt(record, collection.core.display), collection.scope !== 'platform' && ownerOf(record), codeInWords(valueAt(record, 'status.lookup_name'))]
      .filter((value) => value !== undefined && value !== null && value !== '' && value !== false)
      .map(String);

export async function addPhoneLines(collection: Collection, rows: object[], enterpriseId: number, work: Work): Promise<void> {
  const { page } = collection.core;
  const lines = (page && (await work.server.phoneLines?.(page, enterpriseId, work))) || standardLines(collection);
  for (const row of rows)
    Object.assign(row, { mobile_display_data: lines(row), listViewAlignmentSeperator: CELL_SEPARATOR });
}
