import { allSpecs, specAt } from '../../../domain/records/field-specs.ts';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { copiesOf, idKeyOf, keyOf } from '../../../domain/records/reference-values.ts';
import { tableColumns } from '../../../domain/records/table-columns.ts';
import { QueryFault } from '../../../domain/reports/query/report-query.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import { askedFields } from '../../engine/records/asked-fields.ts';
import type { AnyCollection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';

export interface TableColumn {
  readonly path: string;
  readonly spec?: FieldSpec;
}

/** A collection as queries name it. */
export interface QueryTable {
  readonly collection: AnyCollection;
  /** Refuses what is no column, and what the caller's lists can't be asked about. */
  column(place: string, path: string): TableColumn;
}

const AUTHOR: FieldSpec = {
  kind: 'reference',
  to: 'userprofiles',
  copy: ['f_name', 'l_name'],
  shown: ['f_name', 'l_name'],
};
const OF_EVERY_RECORD: Readonly<Record<string, FieldSpec>> = {
  _id: { kind: 'number' },
  createdAt: { kind: 'datetime' },
  updatedAt: { kind: 'datetime' },
  created_by: AUTHOR,
  updated_by: AUTHOR,
  is_enabled: { kind: 'flag' },
  enterprise: { kind: 'reference', to: 'enterprises', id: 'enterprise_id', copy: ['enterprise_name', 'short_name'] },
};

/** What the declarations name besides the core's fields: what the server keeps by itself. */
function keptPaths({ core, report, pick }: AnyCollection, { server }: Work): string[] {
  const { numbered = {}, workflow, owners = [] } = core;
  const counted = server.areas
    .all('collection')
    .flatMap((other) => other.core.counters ?? [])
    .flatMap(({ on, count }) => (on.path === core.path ? Object.keys(count) : []));
  const copies = allSpecs(core.fields).flatMap(([path, spec]) =>
    spec.kind === 'reference' && spec.flat ? copiesOf(spec).map(([key]) => keyOf(path, key)) : [],
  );
  const named = [numbered, report?.columns ?? {}].flatMap((holder) => Object.keys(holder));
  return [...owners, ...counted, ...copies, ...named, ...(pick?.fields ?? []), workflow?.field ?? '_id'];
}

/** The members of a stored lookup or reference; nothing for a value that may have any. */
function membersOf(spec: FieldSpec | undefined): string[] | undefined {
  if (spec?.kind === 'lookup') return ['lookup_id', 'lookup_name'];
  if (spec?.kind === 'reference') return spec.flat ? [] : [idKeyOf(spec), ...copiesOf(spec).map(([key]) => key)];
  return !spec || ['object', 'list', 'translations'].includes(spec.kind) ? undefined : [];
}

const tables = oncePerWork<QueryTable>();

export const queryTable = (work: Work, tablename: string): Promise<QueryTable> =>
  tables(work, tablename, () => readTable(work, tablename));

async function readTable(work: Work, tablename: string): Promise<QueryTable> {
  const collection = work.server.collection(tablename);
  if (!collection) throw new QueryFault('tablename', `there is no table "${tablename.slice(0, 60)}"`);
  // A list that names no such record is empty, which would look like a result.
  if (collection.inside) throw new QueryFault('tablename', `queries can't read ${tablename}`);
  const { core } = collection;
  const specs = { ...OF_EVERY_RECORD, ...core.fields };
  const named = [...tableColumns(core).columns, ...Object.keys(OF_EVERY_RECORD), ...keptPaths(collection, work)].map(
    (name) => name.replaceAll('.$.', '.'),
  );
  const isKnown = (path: string) =>
    named.some((name) => {
      if (name === path || name.startsWith(`${path}.`)) return true;
      return (
        path.startsWith(`${name}.`) && (membersOf(specAt(specs, name))?.includes(path.slice(name.length + 1)) ?? true)
      );
    });
  // A private file's place carries a pass of the caller's session.
  const closed = allSpecs(core.fields).flatMap(([path, spec]) =>
    spec.kind === 'secret' || ((spec.kind === 'file' || spec.kind === 'image') && !spec.public) ? [path] : [],
  );
  const asked = await askedFields(collection, work, false);
  const isShown = (path: string) => {
    try {
      return asked(path) === path && !closed.some((one) => `${path}.`.startsWith(`${one}.`));
    } catch (error) {
      if (error instanceof Refusal) return false;
      throw error;
    }
  };
  return {
    collection,
    column(place, path) {
      if (!isKnown(path) || !isShown(path)) throw new QueryFault(place, `${tablename} has no column "${path}"`);
      return { path, spec: specAt(specs, path) };
    },
  };
}
