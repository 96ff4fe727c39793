import type { FieldSpec, ReferenceSpec } from '../../../domain/records/fields.ts';
import { idKeyOf, referencesIn, referenceTo, storedAs } from '../../../domain/records/reference-values.ts';
import { sameId } from '../controls/option.ts';
import type { Options, Values } from '../forms/form-field.ts';

/** The values that store the chosen options. Those that were chosen before stay as they are. */
export function chosenValues(spec: ReferenceSpec, values: unknown, name: string, options: Options): Values {
  const before = spec.many ? referencesIn(spec, values, name) : [];
  const references = options.map(
    (option) =>
      before.find((one) => sameId(one[idKeyOf(spec)], option.ID)) ?? referenceTo(spec, { ...option, _id: option.ID }),
  );
  return Object.fromEntries(storedAs(spec, name, references));
}

/** The references whose choice no longer holds when the field of that name changes. */
export const cascadesFrom = (specs: { readonly [name: string]: FieldSpec | undefined }, name: string): string[] =>
  Object.entries(specs).flatMap(([other, spec]) =>
    spec?.kind === 'reference' &&
    spec.strict !== false &&
    Object.values(spec.within ?? {}).some((path) => `${path}.`.startsWith(`${name}.`))
      ? [other]
      : [],
  );
