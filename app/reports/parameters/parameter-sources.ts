/*
 * Reads from the server what a list parameter can be built on: tables, pages with their tables,
 * columns and finally the values themselves. Each method returns options for a select control, and
 * their requests go through one private reader that builds the query string. Columns need a table,
 * and values need both a table and a column; until these are chosen, the answer is an empty list
 * without a request.
 */
import { inject, Injectable } from '@angular/core';
import type { TableColumnsReply } from '../../../domain/records/table-columns.ts';
import { isLookupTable } from '../../../domain/reports/query/lookup-tables.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { session } from '../../core/session/session.ts';
import type { Option } from '../../framework/controls/option.ts';

export interface ValueSource {
  readonly tablename?: string | null;
  readonly column?: string | null;
  readonly displaycolumn?: string | null;
  readonly where?: string | null;
}

/**
 * For sources that know only a name: a column "city" gets "city" as both ID and NAME.
 */
export const namedOption = (name: string): Option => ({ ID: name, NAME: name });

/** The tables, columns and values that list parameters choose from. */
@Injectable({ providedIn: 'root' })
export class ParameterSources {
  readonly #rest = inject(AuthService);
  readonly #lookups = inject(RecordLookups);

  tables(): Promise<Option[]> {
    return this.#read('querytables', {});
  }

  /** The enterprise's pages, each with its first table, as far as the person could list that. */
  async pages(enterpriseId: number): Promise<(Option & { table: string })[]> {
    // The two reads don't depend on each other, so they run side by side.
    const [entries, tables] = await Promise.all([this.#lookups.getApplicationNames(enterpriseId), this.tables()]);
    // A lookup page is its own table. A page without underlying tables gets an empty name, which
    // the filter drops unless the server lists such a table.
    return entries
      .map(({ module: { page_name: ID, page_display_name: NAME, underlying_tables } }) => ({
        ID,
        NAME,
        table: isLookupTable(ID) ? ID : (underlying_tables?.[0]?.name ?? ''),
      }))
      .filter(({ table }) => tables.some(({ ID }) => ID === table))
      .sort((a, b) => a.NAME.localeCompare(b.NAME));
  }

  /** Of the two lookup tables: the lookup types. */
  async columns(tablename: string | null | undefined, enterpriseId: number): Promise<Option[]> {
    if (!tablename) return [];
    if (isLookupTable(tablename)) return this.#read('querylookups', { 'enterprise.enterprise_id': enterpriseId });
    return (await this.#read<TableColumnsReply>('tablecolumnsapi', { tablename })).columns.map(namedOption);
  }

  async values(source: ValueSource, enterpriseId: number, search = ''): Promise<Option[]> {
    if (!source.tablename || !source.column) return [];
    const language = session.language;
    return this.#read('queryvalues', { ...source, 'enterprise.enterprise_id': enterpriseId, search, language });
  }

  #read<Reply>(path: string, query: Readonly<Record<string, string | number | null | undefined>>): Promise<Reply> {
    // Null and undefined are sent as empty text; String() alone would send the words "null" or
    // "undefined".
    const parts = Object.entries(query).map(([key, value]) => [key, String(value ?? '')]);
    return this.#rest.read<Reply>(`api/v1/${path}?${new URLSearchParams(parts)}`, { fresh: true });
  }
}
