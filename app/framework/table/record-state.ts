import { valueAt } from '../../../domain/records/paths.ts';
import type { ListRow } from './list-row.ts';

const STATES: Readonly<Record<string, 'on' | 'off' | undefined>> = { ACTIVE: 'on', INACTIVE: 'off', DEACTIVATE: 'off' };

/** Whether the column says that the record is in use or out of use; nothing for other columns. */
export function stateIn(row: ListRow, field: string): 'on' | 'off' | undefined {
  if (field === 'is_enabled') return row.is_enabled ? 'on' : 'off';
  const status = /^(\w*status)(\.lookup_id)?$/.exec(field)?.[1];
  return status ? STATES[String(valueAt(row, `${status}.lookup_name`))] : undefined;
}

export const isOutOfUse = (row: ListRow): boolean => row.is_enabled === false || stateIn(row, 'status') === 'off';
