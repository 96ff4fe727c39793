import { labelTranslation } from '../../../domain/admin/config/label-translation.ts';
import { textIn } from '../../../domain/admin/config/languages.ts';
import { listView, type ListViewField } from '../../../domain/admin/config/list-view.ts';
import { STANDARD_DATE_PATTERN } from '../../../domain/dates/date-text.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { CELL_SEPARATOR } from '../../../domain/records/phone-list-lines.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { AnyCollection } from './collection.ts';
import type { ListRequest } from './list-request.ts';
import { lookupNames } from './lookup-names.ts';
import { eachPiece } from './pieces.ts';
import { cellText, cellValues, type CellWords } from './phone-cells.ts';
import { sharedRecords } from './shared-records.ts';

/** More than a phone's row can show. Each is written for each record of a list. */
const MOST_CELLS = 50;

async function labelsOf(fields: readonly ListViewField[], enterpriseId: number, language: string, work: Work) {
  const ids = fields.flatMap(({ label_lang_translation_id: id }) => id || []);
  const labels = ids.length
    ? await sharedRecords(work.records, labelTranslation, enterpriseId, [{ path: '_id', is: ids }])
    : [];
  return new Map(labels.map((label) => [label._id, textIn(label, 'label_key_display_name', language)]));
}

/** Adds the phone lines that the enterprise has laid out for the page. Without any, the app shows the kind's own. */
export async function addPhoneLines(
  { core, servedAs }: AnyCollection,
  records: readonly object[],
  enterprise: EnterpriseRef,
  { language, query }: ListRequest,
  work: Work,
): Promise<void> {
  const page = query['listed_page'] ?? core.page;
  if (!page || !records.length) return;
  const laidOut = await work.records.find(listView, {
    all: [
      { path: 'module_view.page.page_name', is: page },
      { path: 'module_view.table.name', is: servedAs ?? core.path },
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    ],
  });
  if (!laidOut.length) return;
  const fields = laidOut
    .sort((a, b) => Number(a.row_number) - Number(b.row_number) || Number(a.seq_number) - Number(b.seq_number))
    .slice(0, MOST_CELLS);
  const lines = [...Map.groupBy(fields, (field) => Number(field.row_number)).values()];
  const labels = await labelsOf(fields, enterprise.enterprise_id, language, work);
  const wordsFor = async (rows: readonly object[]): Promise<CellWords> => ({
    language,
    offset: work.caller.utcOffset ?? 0,
    dateFormat: work.caller.dateFormat || STANDARD_DATE_PATTERN,
    amountSample: work.caller.amountSample,
    labels,
    nameOf: await lookupNames(
      rows.flatMap((row) => fields.flatMap((field) => cellValues(field, core, row))),
      enterprise,
      language,
      work,
    ),
  });
  const textOf = (line: ListViewField[], record: object, words: CellWords) =>
    [
      ...line.map((field) => cellText(field, core, record, words)),
      line.some((field) => field.display_enterprise) ? String(valueAt(record, 'enterprise.short_name') ?? '') : '',
    ]
      .filter(Boolean)
      .join(line.some((field) => field.is_alignment_enabled) ? CELL_SEPARATOR : ' ');
  await eachPiece(records, async (rows) => {
    const words = await wordsFor(rows);
    for (const row of rows)
      Object.assign(row, {
        mobile_display_data: lines.map((line) => textOf(line, row, words)).filter(Boolean),
        mobile_lines_above: Math.max(0, Number(fields[0]!.row_number) - 1),
        listViewAlignmentSeperator: CELL_SEPARATOR,
      });
  });
}
