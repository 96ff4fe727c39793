import { SECRET_IS_SET } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { oncePer } from '../once-per.ts';
import { seal } from '../session/secrets.ts';

export const secretPaths = oncePer(({ fields }: AnyCore): readonly string[] =>
  Object.entries(fields ?? {}).flatMap(([path, spec]) => (spec?.kind === 'secret' ? [path] : [])),
);

/** Replies only say whether there is one. */
export function hideSecrets(core: AnyCore, record: object): void {
  for (const path of secretPaths(core)) setAt(record, path, valueAt(record, path) ? SECRET_IS_SET : '');
}

/** Encrypts new secrets. One that comes back blank or as "set" keeps its stored value. */
export function keepSecretFields(core: AnyCore, draft: object, key: string, before?: object): void {
  for (const path of secretPaths(core)) {
    if (!(path.split('.')[0]! in draft)) continue;
    const value = valueAt(draft, path);
    const isNew = typeof value === 'string' && value.trim() !== '' && value !== SECRET_IS_SET;
    setAt(draft, path, isNew ? seal(value, key) : (valueAt(before, path) ?? ''));
  }
}
