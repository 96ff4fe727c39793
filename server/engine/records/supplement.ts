import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { Work } from '../work.ts';

/** Fields that one area adds to another area's record when it is read by its id. */
export interface Supplement {
  readonly provides: 'supplement';
  readonly path: string;
  fieldsOf(record: never, work: Work): Promise<object>;
}

/** The caller may read the record; what else they may learn is for `fieldsOf` to decide. */
export const supplement = <T extends object>(
  { path }: CoreOf<T>,
  fieldsOf: (record: T, work: Work) => Promise<object>,
): Supplement => ({ provides: 'supplement', path, fieldsOf });

export async function supplementsOf({ path }: CoreOf<object>, record: object, work: Work): Promise<object> {
  const all = work.server.areas.all('supplement').filter((one) => one.path === path);
  return Object.assign({}, ...(await Promise.all(all.map((one) => one.fieldsOf(record as never, work)))));
}
