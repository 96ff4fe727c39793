import type { FieldSpecs } from './fields.ts';
import type { AnyCore } from './record-core.ts';
import { copiesOf } from './reference-values.ts';

export interface ReferenceColumn {
  readonly name: string;
  readonly table: string;
  /** The columns of that table whose values a record carries itself. */
  readonly copies?: readonly string[];
  readonly lookup_type?: string;
}

export interface TableColumnsReply {
  readonly columns: string[];
  /** The columns that refer to another table. */
  readonly refColumns: ReferenceColumn[];
}

const OF_EVERY_RECORD = ['_id', 'createdAt', 'updatedAt'];

/** The fields of a line are named like "contacts.$.email". Secrets and what is not stored are no columns. */
const columnsIn = (fields: FieldSpecs, above = ''): (ReferenceColumn | { name: string })[] =>
  Object.entries(fields).flatMap(([path, spec]) => {
    if (!spec || spec.kind === 'secret' || 'unstored' in spec) return [];
    if (spec.kind === 'lines') return columnsIn(spec.fields, `${above}${path}.$.`);
    const name = above + path;
    if (spec.kind === 'reference') return [{ name, table: spec.to, copies: copiesOf(spec).map(([key]) => key) }];
    if (spec.kind === 'lookup')
      return [{ name, table: 'lookupcodes', copies: ['lookup_name'], lookup_type: spec.type }];
    return [spec.kind === 'list' && spec.of ? { name, table: spec.of, copies: spec.carries } : { name }];
  });

/** The columns that a core names, as far as their names hold the text. */
export function tableColumns(core: AnyCore, search = ''): TableColumnsReply {
  const declared = columnsIn(core.fields ?? {});
  const others = [core.display, ...(core.search ?? []), ...(core.indexed ?? []), ...OF_EVERY_RECORD];
  const isWanted = (name: string) => name.toLowerCase().includes(search.toLowerCase());
  return {
    columns: [...new Set([...declared.map(({ name }) => name), ...others])].filter(isWanted).sort(),
    refColumns: declared.flatMap((column) => ('table' in column && isWanted(column.name) ? column : [])),
  };
}
