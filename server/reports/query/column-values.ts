import { textIn } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { lookupType } from '../../../domain/admin/config/lookup-type.ts';
import { isLookupTable, LOOKUP_TABLES } from '../../../domain/reports/query/lookup-tables.ts';
import { parseMatch } from '../../../domain/reports/query/parse-query.ts';
import { searchedText } from '../../../domain/records/searched-text.ts';
import { idPathOf } from '../../../domain/records/reference-values.ts';
import type { ReportQuery } from '../../../domain/reports/query/report-query.ts';
import { servedCollections } from '../../engine/areas.ts';
import { notAllowed, Refusal } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { readable } from '../../engine/records/access.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { asSeenBy } from '../../engine/records/shared-settings.ts';
import { inCircle, mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { checkedQuery, refusingFaults } from './check-query.ts';
import { queryTable } from './query-table.ts';
import { queryRows } from './run-query.ts';

export interface ValueSource {
  readonly tablename: string;
  /** Of the two lookup tables: the lookup type. */
  readonly column: string;
  readonly displaycolumn?: string;
  /** A `match` as JSON text. */
  readonly where?: string;
  readonly search?: string;
  readonly enterpriseId?: number;
  readonly language?: string;
}

export interface ValueOption {
  readonly ID: string | number;
  readonly _id: string | number;
  readonly NAME: string;
}

const MOST_OPTIONS = 200;
const MOST_READ = 5000;

const option = (ID: string | number, NAME: string): ValueOption => ({ ID, _id: ID, NAME });
const holds = (name: string, search = '') => searchedText(name).includes(searchedText(search.trim()));

/** Lookup codes are published to everybody, so they need no right. */
async function lookupValues(work: Work, { column, enterpriseId, language = 'en' }: ValueSource) {
  const enterprise = await enterpriseOf(work, enterpriseId);
  if (!mayActIn(work.caller, enterprise.enterprise_id)) throw notAllowed();
  const codes = await work.records.find(lookupCode, {
    all: [
      { path: 'lookupType.lookup_type_name', is: column },
      { path: 'enterprise.enterprise_id', is: [0, enterprise.enterprise_id] },
    ],
  });
  return codes
    .map((code) => asSeenBy(lookupCode, code, enterprise))
    .filter((code) => code.is_enabled)
    .map((code) => option(code._id, textIn(code, 'lookup_display_name', language)));
}

/** The query that lists a column's different values, each with the text that shows it. */
export const valueQuery = (work: Work, { tablename, column, displaycolumn, where }: ValueSource) =>
  refusingFaults(async () => {
    const [id, name] = [column, displaycolumn || column].map((path) => path.replaceAll('.$.', '.')) as [string, string];
    const { spec } = (await queryTable(work, tablename)).column('column', id);
    const idPath = spec?.kind === 'reference' ? idPathOf(spec, id) : spec?.kind === 'lookup' ? `${id}.lookup_id` : id;
    const query: ReportQuery = {
      tablename,
      match: where?.trim() ? parseMatch(where) : { all: [] },
      columns: [
        { heading: 'column', path: idPath, raw: true },
        { heading: 'display column', path: name },
      ],
      grouped: true,
      sort: [{ column: 1, descending: false }],
    };
    return checkedQuery(work, query);
  });

async function tableValues(work: Work, source: ValueSource): Promise<ValueOption[]> {
  const rows = await queryRows(work, await valueQuery(work, source), {
    ...source,
    apart: true,
    most: source.search ? undefined : MOST_READ,
  });
  const names = new Map(rows.flatMap(([id, name]) => (id === null ? [] : [[id, String(name ?? id)] as const])));
  return [...names].map(([id, name]) => option(typeof id === 'number' ? id : String(id), name));
}

/** The options of a list parameter, from the records that the caller could list. */
export async function columnValues(work: Work, source: ValueSource): Promise<ValueOption[]> {
  const all = await (isLookupTable(source.tablename) ? lookupValues : tableValues)(work, source);
  return all.filter(({ NAME }) => holds(NAME, source.search)).slice(0, MOST_OPTIONS);
}

async function listableTables(work: Work): Promise<string[]> {
  const names: string[] = [...LOOKUP_TABLES];
  for (const collection of servedCollections(work.server.areas).filter(({ inside }) => !inside))
    try {
      await readable(collection, work, undefined, false, {});
      names.push(collection.servedAs ?? collection.core.path);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  return names.sort();
}

export default [
  route('GET', 'api/v1/queryvalues', {
    handle(work, { query }) {
      const { tablename = '', column = '', displaycolumn, where, search, language } = query;
      const enterprise = query['enterprise.enterprise_id'];
      const enterpriseId = enterprise === undefined ? undefined : Number(enterprise);
      return columnValues(work, { tablename, column, displaycolumn, where, search, language, enterpriseId });
    },
  }),
  route('GET', 'api/v1/querylookups', {
    async handle(work, { query }) {
      const { enterprise_id } = await enterpriseOf(work, query['enterprise.enterprise_id']);
      if (!mayActIn(work.caller, enterprise_id)) throw notAllowed();
      const types = await work.records.find(lookupType, { path: 'enterprise.enterprise_id', is: [0, enterprise_id] });
      const names = types.map((type) => type.lookup_type_name).filter((name) => holds(name, query['search']));
      return names.sort().map((name) => option(name, name));
    },
  }),
  route('GET', 'api/v1/querytables', {
    async handle(work, { query }) {
      if (!inCircle(work.caller, 'members', work.caller.enterprise.enterprise_id)) throw notAllowed();
      return (await listableTables(work))
        .filter((name) => holds(name, query['search']))
        .map((name) => option(name, name));
    },
  }),
];
