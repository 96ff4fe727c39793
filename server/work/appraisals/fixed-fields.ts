import type { Adapt } from '../../engine/records/hooks.ts';

/** A collection's `adapt` that ignores these fields once the record exists. */
export const fixedAfterCreation =
  <T>(...names: (keyof T & string)[]) =>
  ({ body, before }: Adapt<T>): Record<string, unknown> =>
    before ? Object.fromEntries(Object.entries(body).filter(([name]) => !names.includes(name as never))) : body;
