import { SECRET_IS_SET } from '../engine/records/present-records.ts';
import { seal } from '../engine/session/secrets.ts';

/** Members of settings objects that only the server may read, wherever they stand. */
const SECRET = /(secret|private_?key|server_?key|password|signing_?key|merchant_key|access_token)/i;

/** The settings as clients may see them: a secret shows only that it is set. */
export function withoutSecrets<T>(settings: T): T {
  if (Array.isArray(settings)) return settings.map(withoutSecrets) as T;
  if (settings === null || typeof settings !== 'object') return settings;
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [
      name,
      SECRET.test(name) && typeof value !== 'object' ? (value ? SECRET_IS_SET : '') : withoutSecrets(value),
    ]),
  ) as T;
}

/** New settings with their secrets encrypted; one that came back blank or as "set" keeps its stored value. */
export function keepSecrets<T>(settings: T, stored: unknown, key: string): T {
  if (Array.isArray(settings)) {
    const before = Array.isArray(stored) ? stored : [];
    return settings.map((value, i) => keepSecrets(value, before[i], key)) as T;
  }
  if (settings === null || typeof settings !== 'object') return settings;
  const before = (stored ?? {}) as Record<string, unknown>;
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [
      name,
      SECRET.test(name) && typeof value !== 'object'
        ? value === '' || value === SECRET_IS_SET || value === undefined
          ? (before[name] ?? '')
          : seal(String(value), key)
        : keepSecrets(value, before[name], key),
    ]),
  ) as T;
}
