import { randomUUID } from 'node:crypto';
import { SECRET_IS_SET } from '../../../domain/records/fields.ts';
import { isDeepStrictEqual } from 'node:util';
import type { Option } from '../../engine/options/option.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { seal } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';

type Paths = readonly string[];
type Entry = Record<string, unknown>;

const below = (paths: Paths, name: string) =>
  paths.filter((path) => path.startsWith(`${name}.`)).map((path) => path.slice(name.length + 1));

export const optionNamed = ({ server }: Work, name: string | undefined): Option | undefined =>
  server.areas.all('option').find((option) => option.name === name);

/** A secret shows only that it is set. */
export function withoutSecrets<T>(settings: T, secrets: Paths = []): T {
  if (Array.isArray(settings)) return settings.map((entry) => withoutSecrets(entry, secrets)) as T;
  if (!isObject(settings)) return settings;
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [
      name,
      secrets.includes(name) ? (value ? SECRET_IS_SET : '') : withoutSecrets(value, below(secrets, name)),
    ]),
  ) as T;
}

function only(settings: unknown, shown: Paths): unknown {
  if (Array.isArray(settings)) return settings.map((entry) => only(entry, shown));
  return Object.fromEntries(
    Object.entries(isObject(settings) ? settings : {}).flatMap(([name, value]) => {
      if (shown.includes(name)) return [[name, value]];
      return below(shown, name).length ? [[name, only(value, below(shown, name))]] : [];
    }),
  );
}

/** An option's settings for those who only read it. */
export function openSettings<T>(work: Work, name: string, settings: T): T {
  const { shown, secrets } = optionNamed(work, name) ?? {};
  return withoutSecrets((shown ? only(settings, shown) : settings) as T, secrets);
}

/**
 * Entries move when others are removed, so each is known by the id that it got here. Those that were stored without
 * one are known by their content, else by their place.
 */
function storedEntry(entry: Entry, before: readonly Entry[], inPlace: Entry | undefined, secrets: Paths) {
  if (entry['entry_id']) return before.find((one) => one['entry_id'] === entry['entry_id']);
  const shown = withoutSecrets(entry, secrets);
  const same = before.find((one) => isDeepStrictEqual(withoutSecrets(one, secrets), shown)) ?? inPlace;
  return same?.['entry_id'] ? undefined : same;
}

/** New settings with their secrets encrypted; one that came back blank or as "set" keeps its stored value. */
export function keepSecrets<T>(settings: T, stored: unknown, secrets: Paths, key: string): T {
  if (!secrets.length) return settings;
  if (Array.isArray(settings)) {
    const before = (Array.isArray(stored) ? stored : []).filter(isObject);
    return settings.filter(isObject).map((entry, i) => {
      const same = storedEntry(entry, before, settings.length < before.length ? undefined : before[i], secrets);
      return keepSecrets({ ...entry, entry_id: same?.['entry_id'] ?? randomUUID() }, same, secrets, key);
    }) as T;
  }
  if (!isObject(settings)) return settings;
  const before = isObject(stored) ? stored : {};
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => {
      if (!secrets.includes(name)) return [name, keepSecrets(value, before[name], below(secrets, name), key)];
      const isNew = typeof value === 'string' && value !== '' && value !== SECRET_IS_SET;
      return [name, isNew ? seal(value, key) : (before[name] ?? '')];
    }),
  ) as T;
}
