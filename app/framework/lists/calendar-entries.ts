import { valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { CalendarEntry } from '../calendar/calendar-entry.ts';
import type { PageContext } from '../kinds/kind.ts';
import type { ListRow } from '../table/list-row.ts';

/** The rows that have a start, placed by the core's period. */
export function calendarEntriesOf(rows: readonly ListRow[], context: PageContext<StoredRecord>): CalendarEntry[] {
  const { list, core } = context.kind;
  const { period, fields, display } = core;
  if (!period) return [];
  return rows.flatMap((row) => {
    const start = valueAt(row, period.start) as string | undefined;
    if (!start) return [];
    return {
      id: row._id,
      title: list?.calendar?.title?.(row as ListRow & StoredRecord, context) ?? String(valueAt(row, display) ?? ''),
      tone: list?.calendar?.tone?.(row as ListRow & StoredRecord),
      start,
      end: period.end && (valueAt(row, period.end) as string | undefined),
      endsDue: list?.calendar?.endsDue,
      isAllDay: fields?.[period.start]?.kind === 'date',
    };
  });
}
