import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc.js';
import { listView, type ListViewField } from '../../../domain/config/list-view.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Server } from '../server.ts';
import { CELL_SEPARATOR, type PhoneLines } from './phone-lines.ts';

dayjs.extend(utc);

const ENCLOSINGS: Readonly<Record<string, readonly [string, string]>> = {
  PARENTHESES: ['(', ')'],
  BRACKETS: ['[', ']'],
  QUOTES: ['"', '"'],
};

function cell(field: ListViewField, record: object): string {
  const path = field.module_view.ref_field?.name
    ? `${field.module_view.ref_field.name}.${field.module_view.field}`
    : field.module_view.field;
  const value = valueAt(record, path.replaceAll('.$', ''));
  if (value === undefined || value === null || value === '' || typeof value === 'object') return '';
  const pattern = field.date_type?.lookup_name;
  const text = pattern && pattern !== 'NONE' ? dayjs.utc(String(value)).format(field.date_type!.description || pattern) : String(value);
  const [open = '', close = ''] = ENCLOSINGS[field.enclosed?.lookup_name ?? ''] ?? [];
  return `${open}${field.prefix ?? ''}${text}${field.suffix ?? ''}${close}`;
}

/** The lines that an enterprise has laid out for a page, from its list view settings. */
export const phoneLinesFrom =
  (_server: Server): Server['phoneLines'] =>
  async (page, enterpriseId, work): Promise<PhoneLines | undefined> => {
    const fields = await work.records.find(listView, {
      all: [
        { path: 'module_view.page.page_name', is: page },
        { path: 'enterprise.enterprise_id', is: enterpriseId },
      ],
    });
    if (!fields.length) return undefined;
    const rows = [...Map.groupBy(fields, (field) => Number(field.row_number)).entries()].sort(([a], [b]) => a - b);
    return (record) =>
      rows
        .map(([, row]) => {
          const inOrder = [...row].sort((a, b) => Number(a.seq_number) - Number(b.seq_number));
          const cells = inOrder.map((field) => cell(field, record));
          const owner = row.some((field) => field.display_enterprise) ? String(valueAt(record, 'enterprise.short_name') ?? '') : '';
          return [...cells, owner]
            .filter(Boolean)
            .join(row.some((field) => field.is_alignment_enabled) ? CELL_SEPARATOR : ' ');
        })
        .filter(Boolean);
  };
