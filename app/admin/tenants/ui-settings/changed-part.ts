import { isBlank } from '../../../framework/controls/field-control.ts';
import type { Values } from '../../../framework/forms/form-field.ts';

const isGroup = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isUnset = (value: unknown) => isBlank(value) || value === false || (Array.isArray(value) && !value.length);

/** The members of a body that differ from the stored record. Saving only these keeps what others changed meanwhile. */
export function changedPart(body: Values, stored: unknown): Values {
  const changes = Object.entries(body).flatMap(([name, value]): [string, unknown][] => {
    const before = isGroup(stored) ? stored[name] : undefined;
    // A coded value is taken whole.
    if (isGroup(value) && !('lookup_id' in value)) {
      const inner = changedPart(value, before);
      return Object.keys(inner).length ? [[name, inner]] : [];
    }
    const isSame = JSON.stringify(value) === JSON.stringify(before) || (isUnset(value) && isBlank(before));
    return isSame ? [] : [[name, value]];
  });
  return Object.fromEntries(changes);
}
