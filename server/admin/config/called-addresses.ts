import { valueAt } from '../../../domain/records/paths.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { mayCall } from '../../engine/outside/post-outside.ts';

type Paths = readonly string[];

const addressesIn = (settings: unknown, paths: Paths): (readonly [path: string, address: unknown])[] =>
  Array.isArray(settings)
    ? settings.flatMap((entry) => addressesIn(entry, paths))
    : paths.map((path) => [path, valueAt(settings, path)] as const).filter(([, address]) => address);

/** Refuses addresses that the server would not call. One that is stored already may stay, so that the rest can be saved. */
export function checkCalled(settings: unknown, stored: unknown, called: Paths, trusted: Paths): void {
  const known = new Set(addressesIn(stored, called).map(([, address]) => address));
  for (const [path, address] of addressesIn(settings, called))
    if (!known.has(address) && !mayCall(String(address).trim(), trusted)) throw notValid(path);
}
