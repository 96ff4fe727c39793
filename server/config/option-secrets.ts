import { isDeepStrictEqual } from 'node:util';
import { SECRET_IS_SET } from '../engine/records/present-records.ts';
import { seal } from '../engine/session/secrets.ts';

/** Members of settings objects that only the server may read, wherever they stand; a switch of such a name is none. */
const SECRET = /(secret|private_?key|server_?key|password|signing_?key|merchant_key|access_token)/i;

const isSecret = (name: string, value: unknown) => SECRET.test(name) && typeof value !== 'object' && typeof value !== 'boolean';

/** The settings as clients may see them: a secret shows only that it is set. */
export function withoutSecrets<T>(settings: T): T {
  if (Array.isArray(settings)) return settings.map(withoutSecrets) as T;
  if (settings === null || typeof settings !== 'object') return settings;
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [
      name,
      isSecret(name, value) ? (value ? SECRET_IS_SET : '') : withoutSecrets(value),
    ]),
  ) as T;
}

/** Entries move up when one before them is removed: each must keep its own secrets, not its neighbour's. */
const sameEntry = (entry: unknown, before: readonly unknown[]) =>
  before.find((one) => isDeepStrictEqual(withoutSecrets(one), withoutSecrets(entry)));

/** New settings with their secrets encrypted; one that came back blank or as "set" keeps its stored value. */
export function keepSecrets<T>(settings: T, stored: unknown, key: string): T {
  if (Array.isArray(settings)) {
    const before = Array.isArray(stored) ? stored : [];
    return settings.map((value, i) => keepSecrets(value, sameEntry(value, before) ?? (settings.length < before.length ? undefined : before[i]), key)) as T;
  }
  if (settings === null || typeof settings !== 'object') return settings;
  const before = (stored ?? {}) as Record<string, unknown>;
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [
      name,
      isSecret(name, value)
        ? value === '' || value === SECRET_IS_SET
          ? (before[name] ?? '')
          : seal(String(value), key)
        : keepSecrets(value, before[name], key),
    ]),
  ) as T;
}
