import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc.js';
import { listView, type ListViewField } from '../../../domain/admin/config/list-view.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { CELL_SEPARATOR } from '../../../domain/records/phone-list-lines.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { Collection } from './collection.ts';
import { isLookup, lookupNames } from './lookup-names.ts';

dayjs.extend(utc);

const ENCLOSINGS: Readonly<Record<string, readonly [string, string]>> = {
  PARENTHESES: ['(', ')'],
  BRACKETS: ['[', ']'],
  QUOTES: ['"', '"'],
};

function valueOf({ module_view: { ref_field, field } }: ListViewField, record: object): unknown {
  const path = (ref_field?.name ? `${ref_field.name}.${field}` : field).replaceAll('.$', '');
  const owner = valueAt(record, path.replace(/\.lookup_(name|id)$/, ''));
  return isLookup(owner) ? owner : valueAt(record, path);
}

function cell(field: ListViewField, record: object, nameOf: (lookup: LookupRef) => string): string {
  const found = valueOf(field, record);
  const value = isLookup(found) ? nameOf(found) : found;
  if (value === undefined || value === null || value === '' || typeof value === 'object') return '';
  const pattern = field.date_type?.lookup_name;
  const text =
    pattern && pattern !== 'NONE'
      ? dayjs.utc(String(value)).format(field.date_type!.description || pattern)
      : String(value);
  const [open = '', close = ''] = ENCLOSINGS[field.enclosed?.lookup_name ?? ''] ?? [];
  return `${open}${field.prefix ?? ''}${text}${field.suffix ?? ''}${close}`;
}

/** Adds the phone lines that the enterprise has laid out for the page. Without any, the app shows the kind's own. */
export async function addPhoneLines(
  { core: { page } }: Collection,
  records: readonly object[],
  enterprise: EnterpriseRef,
  language: string,
  work: Work,
): Promise<void> {
  if (!page || !records.length) return;
  const fields = await work.records.find(listView, {
    all: [
      { path: 'module_view.page.page_name', is: page },
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    ],
  });
  if (!fields.length) return;
  fields.sort((a, b) => Number(a.row_number) - Number(b.row_number) || Number(a.seq_number) - Number(b.seq_number));
  const lines = [...Map.groupBy(fields, (field) => Number(field.row_number)).values()];
  const values = records.flatMap((record) => fields.map((field) => valueOf(field, record)));
  const nameOf = await lookupNames(values, enterprise, language, work);
  const textOf = (line: ListViewField[], record: object) =>
    [
      ...line.map((field) => cell(field, record, nameOf)),
      line.some((field) => field.display_enterprise) ? String(valueAt(record, 'enterprise.short_name') ?? '') : '',
    ]
      .filter(Boolean)
      .join(line.some((field) => field.is_alignment_enabled) ? CELL_SEPARATOR : ' ');
  for (const record of records)
    Object.assign(record, {
      mobile_display_data: lines.map((line) => textOf(line, record)).filter(Boolean),
      listViewAlignmentSeperator: CELL_SEPARATOR,
    });
}
