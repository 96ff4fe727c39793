import type { FieldSpecs } from './fields.ts';
import type { AnyCore } from './record-core.ts';

export interface TableColumnsReply {
  readonly columns: string[];
  /** The columns that refer to another table. */
  readonly refColumns: { readonly name: string; readonly table: string }[];
}

const OF_EVERY_RECORD = ['_id', 'createdAt', 'updatedAt'];

/** The fields of a line are named like "contacts.$.email". Secrets are no columns. */
const columnsIn = (fields: FieldSpecs, above = ''): { name: string; table?: string }[] =>
  Object.entries(fields).flatMap(([path, spec]) => {
    if (!spec || spec.kind === 'secret') return [];
    if (spec.kind === 'lines') return columnsIn(spec.fields, `${above}${path}.$.`);
    const table = spec.kind === 'reference' ? spec.to : spec.kind === 'lookup' ? 'lookupcodes' : undefined;
    return [{ name: above + path, table }];
  });

/** The columns that a core names, as far as their names hold the text. */
export function tableColumns(core: AnyCore, search = ''): TableColumnsReply {
  const declared = columnsIn(core.fields ?? {});
  const others = [core.display, ...(core.search ?? []), ...(core.indexed ?? []), ...OF_EVERY_RECORD];
  const isWanted = (name: string) => name.toLowerCase().includes(search.toLowerCase());
  return {
    columns: [...new Set([...declared.map(({ name }) => name), ...others])].filter(isWanted).sort(),
    refColumns: declared.flatMap(({ name, table }) => (table && isWanted(name) ? { name, table } : [])),
  };
}
