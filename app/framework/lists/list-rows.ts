import { inject, Injectable, Injector, runInInjectionContext } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { textIn } from '../../../domain/admin/config/languages.ts';
import { specAt } from '../../../domain/records/field-specs.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { referencesIn } from '../../../domain/records/reference-values.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import { PublishedPages } from '../header/published-pages.ts';
import type { PageContext } from '../kinds/kind.ts';
import { ReferenceNames } from '../references/reference-names.ts';
import { CellTexts } from '../table/cell-texts.ts';
import { linkCell } from '../table/link-cell.ts';
import type { ListRow, ShownCell } from '../table/list-row.ts';
import { isOutOfUse, stateIn } from '../table/record-state.ts';
import { cellTypeOf, columnsOf } from './list-columns.ts';

type Context = PageContext<StoredRecord>;

const BETWEEN = ' · ';
/** Phone lines leave these columns out, or say them in another way. */
const NOT_IN_LINES = ['COMMON_FIELDS.ACTIONS', 'COMMON_PAGE_TITLES.ENTERPRISE', 'COMMON_FIELDS.ENABLED'];

const endOf = (field: string) => field.replace('start', 'end').replace('from', 'to');

/** The texts of a line, in which the two ends of a period are one. */
function textsOf(fields: readonly string[], textAt: (field: string) => string): string[] {
  const texts = fields.map(textAt);
  const end = fields.findIndex((field, at) => at > 0 && field !== fields[at - 1] && field === endOf(fields[at - 1]!));
  if (end > 0) texts.splice(end - 1, 2, [...new Set(texts.slice(end - 1, end + 1))].filter(Boolean).join(' – '));
  return texts;
}

/** For a list that declares no phone lines: the record's name, then its next four columns. */
function linesFrom(columns: readonly ColumnDefinition[], display: string): string[][] {
  const others = columns.filter(({ field, header }) => field && field !== display && !NOT_IN_LINES.includes(header));
  const paths = others.map(({ field }) => field);
  return [[display], paths.slice(0, 2), paths.slice(2, 4)];
}

/** Makes rows of records. A row keeps the record's values as they are; what is shown instead stands beside them. */
@Injectable()
export class ListRows {
  readonly #injector = inject(Injector);
  readonly #cells = inject(CellTexts);
  readonly #texts = inject(TranslateService);
  readonly #catalogue = inject(ColumnHeader);
  readonly #pages = inject(PublishedPages);
  readonly #references = inject(ReferenceNames);

  async of(
    record: StoredRecord,
    columns: readonly ColumnDefinition[],
    context: Context,
    canView: boolean,
  ): Promise<ListRow> {
    const { list, page } = context.kind;
    const { cells = {}, lines, links = [], linkTo = () => context.pathTo('view', record), picture, rowPage } = list!;
    const shown: Record<string, ShownCell> = {};
    const row = { ...record, shown, listedAs: rowPage ?? page } as ListRow;
    row.isEnabled = row.is_enabled === true;
    for (const [path, write] of Object.entries(cells)) {
      const cell = await runInInjectionContext(this.#injector, () => write(record, context));
      if (cell !== undefined) shown[path] = typeof cell === 'string' ? { text: cell } : cell;
    }
    for (const field of new Set([...columns.map((column) => column.field), ...(lines ?? []).flat()])) {
      const text = shown[field] ? '' : await this.#ownWords(record, field, columns, context);
      if (text) shown[field] = { text };
    }
    const linked = async (field: string): Promise<ShownCell> => {
      const { text } = this.#cells.of(row, { field, type: cellTypeOf(field, context.kind.core) });
      const route = await runInInjectionContext(this.#injector, () => linkTo(record, context));
      return text ? { text, markup: linkCell(text, `${field}${row._id}`, route, context.menuQuery) } : { text };
    };
    const { own } = list!;
    const isOwn = own && (await runInInjectionContext(this.#injector, () => own.when(record)));
    if (isOwn) {
      const named = this.#cells.of(row, { field: own.name });
      const telling = (lines ?? [])
        .flat()
        .find((path) => path !== own.name && columns.some(({ field }) => field === path));
      row.own = {
        name: own.name,
        shown: { [own.name]: named, ...(canView && telling && { [telling]: await linked(telling) }) },
      };
    }
    for (const field of canView ? links : []) {
      const cell = await linked(field);
      if (cell.text) shown[field] = cell;
    }
    if (isOutOfUse(row)) row.badge = { text: this.#texts.instant('LISTS.INACTIVE') as string, tone: 'over' };
    const { mobile_display_data: laidOut = [], mobile_lines_above: above = laidOut.length ? 0 : Infinity } = row;
    const ownLines = above ? this.#lines(row, columns, context, isOwn ? own.name : '') : [];
    if (picture) {
      row.imageDisplay = picture(record) || null;
      row.imageName = shown['imageName']?.text ?? this.#references.nameOf(context.kind.core, record);
    }
    row.mobile_display_data = [...ownLines.slice(0, above), ...laidOut];
    return row;
  }

  /** What the head of a record's page shows of its row: the picture, and how the record stands. */
  async faceOf(record: StoredRecord, context: Context): Promise<ListRow | undefined> {
    const { list, core } = context.kind;
    if (!list) return undefined;
    const [columns = []] = columnsOf(list.columns, core, this.#catalogue);
    const row = await this.of({ ...record, mobile_display_data: undefined } as StoredRecord, columns, context, false);
    // A list whose tabs say how its records stand has no column for it.
    const { statusField: status = 'status' } = core;
    const isWorded = !!row.shown?.[status] || !!valueAt(row, `${status}.lookup_id`);
    // "Yes" beside a name says nothing. Whatever is out of use has its badge already.
    const standing = [...columns, ...(isWorded ? [{ field: status }] : [])].find(
      ({ field }) => field !== 'is_enabled' && stateIn(row, field),
    );
    if (!row.badge && standing) row.badge = { ...this.#cells.of(row, standing), tone: stateIn(row, standing.field) };
    return row;
  }

  /** A text's translation, or what the enterprise calls the page or another record whose stored name a field holds. */
  async #ownWords(
    record: StoredRecord,
    field: string,
    columns: readonly ColumnDefinition[],
    { kind }: Context,
  ): Promise<string | undefined> {
    const page = field.endsWith('.page_display_name') && valueAt(record, field.replace(/display_name$/, 'name'));
    if (page) return this.#pages.nameOf(String(page));
    const named = this.#references.shown(kind.core.fields, field, record);
    if (named && named !== valueAt(record, field)) return named;
    const type = columns.find((column) => column.field === field)?.type ?? cellTypeOf(field, kind.core);
    if (type !== 'text' || !('language_translations' in record)) return undefined;
    const text = textIn(record as object, field, this.#texts.getCurrentLang() ?? '');
    return text === valueAt(record, field) ? undefined : text;
  }

  #lines(row: ListRow, columns: readonly ColumnDefinition[], { kind, enterprise }: Context, leftOut: string): string[] {
    const textAt = (field: string): string => {
      if (field === leftOut) return '';
      const tone = stateIn(row, field);
      // The row's badge says so.
      if (tone === 'over' && isOutOfUse(row)) return '';
      const named = specAt(kind.core.fields, field);
      // The id of a record says nothing; its name stands beside it.
      if (named?.kind === 'reference' && named.flat && !row.shown?.[field])
        return referencesIn(named, row, field)
          .map((one) => this.#references.of(named, one))
          .join(', ');
      const column = columns.find((one) => one.field === field);
      // Tables leave zeros empty; a line would lack them.
      const isNumber = named?.kind === 'number' || typeof valueAt(row, field) === 'number';
      const type = column?.type ?? cellTypeOf(field, kind.core) ?? (isNumber ? 'number' : undefined);
      if (type === 'flag' && column && !row.shown?.[field])
        return valueAt(row, field) ? (this.#texts.instant(column.header) as string) : '';
      const { text } = this.#cells.of(row, { field, type });
      if (!tone || row.badge || row.mobile_display_data) return text;
      row.badge = { text, tone };
      return '';
    };
    const declared = kind.list!.lines;
    const lines = (declared ?? linesFrom(columns, kind.core.display)).map((line) => textsOf([line].flat(), textAt));
    const owner = row['enterprise'] as Context['enterprise'] | undefined;
    if (!declared && owner && owner.enterprise_id !== enterprise.enterprise_id) lines.at(-1)!.push(owner.short_name);
    return lines.map((texts) => texts.filter(Boolean).join(BETWEEN)).filter(Boolean);
  }
}
