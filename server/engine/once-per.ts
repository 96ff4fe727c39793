import type { AnyCore } from '../../domain/records/record-core.ts';

/** Works out once what follows from a declaration alone: lists ask for it with each of their rows. */
export function oncePerCore<T extends object>(find: (core: AnyCore) => T): (core: AnyCore) => T {
  const known = new WeakMap<AnyCore, T>();
  return (core) => {
    const found = known.get(core) ?? find(core);
    known.set(core, found);
    return found;
  };
}
