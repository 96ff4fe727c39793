import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Values } from './form-field.ts';
import { withValue } from './form-store.ts';

/** The values of a new record: its flags as they start, or those of a model, whose files stay its own. */
export function asNewRecord(core: Pick<AnyCore, 'fields'>, model: object = {}): Values {
  const { _id, ...copied } = model as Values;
  let values: Values = {};
  const specs = Object.entries(core.fields ?? {});
  for (const [name, spec] of specs) if (spec?.kind === 'flag') values = withValue(values, name, spec.start === true);
  values = { ...values, ...copied };
  if (_id === undefined) return values;
  for (const [name, spec] of specs) if (spec && 'part' in spec) values = withValue(values, name, undefined);
  return values;
}
