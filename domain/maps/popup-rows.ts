import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc.js';

dayjs.extend(utc);

/** What a popup shows, by label. */
export type PopupRows = Record<string, unknown>;

const SEPARATORS = new Map([
  ['Fleet Address', ', '],
  ['Resource Address', ', '],
  ['Address', ', '],
  ['Resource Name', ' '],
  ['User Name', ' '],
  ['Work #', '-'],
  ['Mobile #', '-'],
]);

function withoutCode(phone: unknown): unknown {
  const parts = typeof phone === 'string' ? phone.split('-') : [];
  return parts.length === 2 ? parts[0]!.trim() : phone;
}

/** Fills `rows` with the named fields of a record, at any depth, under the labels at the same positions. */
export function updateOtherProperties(
  record: object,
  displayproperties: readonly string[],
  rows: PopupRows,
  displayColumns: readonly string[],
): void {
  for (const [name, found] of Object.entries(record) as [string, unknown][]) {
    const label = displayColumns[displayproperties.indexOf(name)];
    if (label === undefined) {
      if (found && typeof found === 'object') updateOtherProperties(found, displayproperties, rows, displayColumns);
      continue;
    }
    const separator = SEPARATORS.get(label);
    const value = separator === '-' ? withoutCode(found) : found;
    if (!rows[label]) rows[label] = value;
    else if (value && value !== 'null' && separator) rows[label] = [rows[label], value].join(separator);
  }
}

/** The rows in the order of the labels, then the others. Those that the labels name are taken out of `rows`. */
export function updateOrder(rows: PopupRows, labels: readonly string[]): PopupRows {
  const ordered: PopupRows = {};
  for (const label of new Set(labels)) {
    ordered[label] = rows[label];
    delete rows[label];
  }
  return { ...ordered, ...rows };
}

/** An instant at the fixed offset that a time zone's description begins with, such as "(UTC+05:30) Chennai". */
export function instantInZone(
  instant: string | number | Date | null | undefined,
  zone: string,
  pattern: string,
): string {
  if (!instant) return '';
  const [, sign, hours = 0, minutes = 0] = /\(UTC([+-])(\d+):(\d+)\)/.exec(zone) ?? [];
  const offset = (sign === '-' ? -1 : 1) * (Number(hours) * 60 + Number(minutes));
  return dayjs.utc(instant).add(offset, 'minute').format(`${pattern} HH:mm:ss`);
}

export type FileKind = 'image' | 'sound' | 'film' | 'other';

export function fileKindOf(address: string): FileKind {
  if (/\.(jpg|bmp|jpeg|png)$/.test(address)) return 'image';
  if (/\.(flac|wav|mp3)$/.test(address)) return 'sound';
  return /\.(webm|mp4|ogg)$/.test(address) ? 'film' : 'other';
}

export const isMapLink = (address: string): boolean => /^https?:\/\/(www\.)?google\.[a-z]+\/maps/.test(address);
