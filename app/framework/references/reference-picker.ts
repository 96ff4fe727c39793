import { inject, Injectable } from '@angular/core';
import type { ReferenceSpec } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import { cascadeOf, copiesOf, idPathOf, referenceName, referenceTo } from '../../../domain/records/reference-values.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { type QueryPart, queryText } from '../../core/rest/query-text.ts';
import { isBlank } from '../controls/field-control.ts';
import type { Option } from '../controls/option.ts';
import type { FormContext } from '../forms/form-context.ts';
import type { FormField, Options, Values } from '../forms/form-field.ts';
import { ReferenceNames } from './reference-names.ts';

/** How many options come at once; typing finds the others. */
const PAGE = 50;

/** Under this name the form of a line holds the values of its record, which cascades read too. */
export const OUTER_VALUES = '$record';

/** What must be unique in the records of a collection, as lists of paths. Lines have plain paths here. */
export interface Keyed {
  readonly path?: string;
  readonly unique?: readonly (string | readonly string[])[];
}

/** Asks for what no other record of the core names yet, where its `unique` paths hold the reference. */
function unusedIn(core: Keyed | undefined, path: string, { values, enterprise }: FormContext): QueryPart[] {
  const unique = core?.unique?.find((paths) => typeof paths === 'object' && paths.includes(path));
  if (typeof unique !== 'object') return [];
  const others = unique.filter((one) => one !== path).map((one) => [one, valueAt(values, one)] as const);
  if (others.some(([, value]) => isBlank(value))) return [];
  return [
    ['unused_in', core!.path],
    ['unused_at', path],
    ['unused_of', enterprise.enterprise_id],
    ...others.map(([one, value]): QueryPart => [`unused_with.${one}`, String(value)]),
  ];
}

/** The options of `reference()` fields, searched on the server. */
@Injectable({ providedIn: 'root' })
export class ReferencePicker {
  readonly #rest = inject(AuthService);
  readonly #names = inject(ReferenceNames);

  /**
   * What makes a form field the picker of a reference. A control that can't be typed into gets all options. What only
   * one record of the `core` may name is not offered to a second one.
   */
  field(
    spec: ReferenceSpec,
    { control, query, options }: Partial<FormField>,
    core: Keyed | undefined,
    name: string,
  ): Partial<FormField> {
    const limit = control === 'select' || control === 'radio' ? undefined : PAGE;
    const find = (text: string, context: FormContext) => {
      const narrowed = [...(query?.(context) ?? []), ...unusedIn(core, idPathOf(spec, name), context)];
      return this.#find(spec, text, context, narrowed, limit);
    };
    const grounds = Object.values(spec.within ?? {}).flatMap((path) => [path, `${OUTER_VALUES}.${path}`]);
    return {
      options: options ? this.#offer(spec, options) : (context) => find('', context),
      // Options that the field declares itself are not searched for elsewhere.
      ...(!options && { find }),
      ...(grounds.length && { dependsOn: grounds }),
    };
  }

  /** What a field offers itself has the names that its references have elsewhere. */
  #offer(spec: ReferenceSpec, own: NonNullable<FormField['options']>): FormField['options'] {
    if (!spec.texts) return own;
    return async (context: FormContext) => {
      const options = await (typeof own === 'function' ? own(context) : own);
      return options && this.#names.sorted(spec, options);
    };
  }

  /** The chosen record with all that the reference copies; nothing when the option has that already. */
  complete(spec: ReferenceSpec, option: Option): Promise<Option | undefined> | undefined {
    const copies = copiesOf(spec);
    if (copies.every(([, path]) => valueAt(option, path) !== undefined)) return undefined;
    return this.#read(`${spec.view ?? spec.to}/${option.ID}?type=drop`).then(([record]) => {
      const [, name] = copies[0]!;
      // Whoever may choose the record, but not read it, gets no more than its name.
      if (record && !spec.shown && valueAt(record, name) === undefined) setAt(record, name, record.NAME);
      return record;
    });
  }

  async #find(
    spec: ReferenceSpec,
    text: string,
    { values, enterprise }: FormContext,
    query: readonly QueryPart[] = [],
    limit?: number,
  ): Promise<Options> {
    const known: Values = { ...(values[OUTER_VALUES] as Values), ...values };
    const cascade = cascadeOf(spec, known);
    if (cascade.length < Object.keys(spec.within ?? {}).length) return [];
    // The platform's staff also edit the records of enterprises, which name only people and things from there.
    const recordOwner = spec.anyEnterprise ? 0 : Number(valueAt(known, 'enterprise.enterprise_id') ?? 0);
    const owner = enterprise.enterprise_id || recordOwner;
    const parts: QueryPart[] = [['type', 'drop'], ['enterprise.enterprise_id', owner], ...cascade];
    // The platform's lists span all enterprises, but its own records may name only its own.
    if (owner === 0 && !spec.anyEnterprise) parts.push(['only_own', 'true']);
    const asked = queryText([...parts, ...query, ['search', text], ['limit', limit]]);
    const found = (await this.#read(`${spec.view ?? spec.to}?${asked}`)).map((option) => ({
      ...option,
      NAME: referenceName(spec, referenceTo(spec, option)) || option.NAME,
      foundBy: text,
    }));
    return this.#names.sorted(spec, found);
  }

  #read(path: string): Promise<Options> {
    return this.#rest.read<Options>(`api/v1/${path}`, { fresh: true });
  }
}
