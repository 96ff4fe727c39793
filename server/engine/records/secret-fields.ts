import { SECRET_IS_SET } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { seal } from '../session/secrets.ts';

/** Encrypts new secrets. One that comes back blank or as "set" keeps its stored value. */
export function keepSecretFields(core: AnyCore, draft: object, key: string, before?: object): void {
  for (const [path, spec] of Object.entries(core.fields ?? {})) {
    if (spec?.kind !== 'secret' || !(path.split('.')[0]! in draft)) continue;
    const value = valueAt(draft, path);
    const isNew = typeof value === 'string' && value.trim() !== '' && value !== SECRET_IS_SET;
    setAt(draft, path, isNew ? seal(value, key) : (valueAt(before, path) ?? ''));
  }
}
