import type { PopupColumns } from './display-to-map-setting.ts';
import { updateOrder, updateOtherProperties, type PopupRows } from './popup-rows.ts';

export type PopupLine = readonly [label: string, text: string];

const MOVED_TO_END = { 'Start Date Time': 'Start Datetime', 'End Date Time': 'End Datetime' };
const SHORTENED = new Map([
  ['Work Number', 'Work#'],
  ['Mobile Number', 'Mobile#'],
  ['Enterprise Name', 'Enterprise'],
]);
const DATES = new Set([
  ...['Start', 'End'].flatMap((edge) => [
    `Reserve ${edge} Date Time`,
    `${edge} Date Time`,
    `${edge} Datetime`,
    `Reserve ${edge}Datetime`,
    `Call ${edge} Date`,
    `Reservation ${edge} Date`,
  ]),
  'Check In Date Time',
  'Check Out Date Time',
  'Event Registration Close Date',
  'Message Date',
  'Credit Card Expiry Date',
]);
const INSTANT = /^\d{4}-\d\d-\d\dT[\d:.]+Z$/;

/** The chosen fields of a record by label, in the popup's order. */
export function popupFields(record: object, { columns, labels }: PopupColumns): PopupRows {
  const fields: PopupRows = {};
  updateOtherProperties(record, columns, fields, labels);
  for (const [label, moved] of Object.entries(MOVED_TO_END))
    if (label in fields) {
      fields[moved] = fields[label];
      delete fields[label];
    }
  return updateOrder(fields, labels);
}

function phoneText(value: string): string {
  if (value.startsWith('+')) return value;
  const plain = value.replaceAll('%2B', '+');
  const [number, code] = plain.split('-+');
  return value.startsWith('%') || code === undefined ? plain : `+${code}-${number}`;
}

const textOf = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value as string));

/** Numbers and flags give no line, and neither does an empty text. */
export function popupLines(fields: PopupRows, dateText: (instant: string) => string): PopupLine[] {
  let firstName = '';
  return Object.entries(fields).flatMap(([label, value]): PopupLine[] => {
    if (!label || !value) return [];
    if (typeof value === 'object') return Object.values(value).map((member) => [label, textOf(member)]);
    if (typeof value !== 'string') return [];
    if (label === 'First Name') {
      firstName = value;
      return [];
    }
    if (label === 'Last Name') return [['Name', `${firstName} ${value}`.trim()]];
    if (SHORTENED.has(label)) return value === 'null' ? [] : [[SHORTENED.get(label)!, value]];
    if (DATES.has(label) || INSTANT.test(value)) return [[label, dateText(value)]];
    return [[label, label === 'Mobile #' || label === 'Work #' ? phoneText(value) : value]];
  });
}
