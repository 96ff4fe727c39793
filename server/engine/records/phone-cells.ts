import type { ListViewField } from '../../../domain/admin/config/list-view.ts';
import { languageTag } from '../../../domain/admin/config/languages.ts';
import { dateLocale } from '../../../domain/dates/date-locale.ts';
import { showDate } from '../../../domain/dates/date-text.ts';
import { moved } from '../../../domain/dates/utc-offset.ts';
import { formatOf, specAt } from '../../../domain/records/field-specs.ts';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { valuesAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { keyOf, referenceName } from '../../../domain/records/reference-values.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { valueText } from '../../../domain/records/value-text.ts';
import { withoutMarkup } from '../../../domain/records/without-markup.ts';
import { noOrYes } from './no-or-yes.ts';
import { isLookup } from './lookup-names.ts';

/** What the cells of one reply are written with. */
export interface CellWords {
  readonly language: string;
  /** The minutes that the reader's time zone is ahead of UTC. */
  readonly offset: number;
  /** The pattern of the reader's preferences. */
  readonly dateFormat: string;
  readonly amountSample?: string;
  readonly labels: ReadonlyMap<number, string>;
  nameOf(lookup: LookupRef): string;
}

const ENCLOSINGS: Readonly<Record<string, readonly [string, string]>> = {
  PARENTHESES: ['(', ')'],
  BRACKETS: ['[', ']'],
  QUOTES: ['"', '"'],
};
const DAY = /^\d{4}-\d\d-\d\d(T|$)/;

/** Of a referenced record, a row has what it has copied. A lookup is taken whole, to be translated. */
function pathOf({ module_view: { ref_field, field } }: ListViewField, { fields }: AnyCore): string {
  const [name = '', reference = ''] = [field, ref_field?.name].map((path) => path?.replaceAll('.$', ''));
  const spec = specAt(fields, reference);
  const path =
    spec?.kind === 'reference' && spec.flat ? keyOf(reference, name) : [reference, name].filter(Boolean).join('.');
  return path.replace(/\.lookup_(name|id)$/, '');
}

export const cellValues = (field: ListViewField, core: AnyCore, record: object): unknown[] =>
  valuesAt(record, pathOf(field, core));

function textOf(value: unknown, spec: FieldSpec | undefined, { date_type }: ListViewField, words: CellWords): string {
  if (spec?.kind === 'reference' && typeof value === 'object' && !isLookup(value))
    return referenceName(spec, value as Record<string, unknown>);
  const text = typeof value === 'string' ? value : '';
  if (spec?.kind === 'richtext') return withoutMarkup(text);
  const isDate = DAY.test(text) && !Number.isNaN(Date.parse(text));
  const dateFormat = spec?.kind === 'date' || !text.includes('T') ? 'date' : 'datetime';
  const chosen = date_type && date_type.lookup_name !== 'NONE' && (date_type.description || date_type.lookup_name);
  return valueText(value, isDate ? dateFormat : formatOf(spec), {
    locale: languageTag(words.language),
    amountSample: words.amountSample,
    code: (lookup) => words.nameOf(lookup as LookupRef),
    flag: (on) => noOrYes(on, words.language),
    date: (day, withTime) =>
      showDate(
        moved(new Date(day), withTime ? words.offset : 0),
        chosen || (withTime ? `${words.dateFormat} HH:mm` : words.dateFormat),
        dateLocale(words.language),
      ),
  });
}

/** One value of a phone line with its label, prefix, suffix and enclosing; nothing for a record without the value. */
export function cellText(field: ListViewField, core: AnyCore, record: object, words: CellWords): string {
  const spec = specAt(core.fields, pathOf(field, core));
  const texts = cellValues(field, core, record).map((value) => textOf(value, spec, field, words));
  const text = texts.filter(Boolean).join(', ');
  if (!text) return '';
  const label = words.labels.get(Number(field.label_lang_translation_id));
  const [open = '', close = ''] = ENCLOSINGS[field.enclosed?.lookup_name ?? ''] ?? [];
  return `${open}${label ? `${label}: ` : ''}${field.prefix ?? ''}${text}${field.suffix ?? ''}${close}`;
}
