import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { Stored } from '../records/records.ts';
import type { Work } from '../work.ts';

export interface SeedWork {
  readonly work: Work;
  /** Adds a record with an id below those of people's own records. Inserts are batched until the seed next reads. */
  add<T extends object>(core: CoreOf<T>, record: Partial<T> & { _id?: number }): Promise<Stored<T>>;
  addAll<T extends object>(core: CoreOf<T>, records: readonly (Partial<T> & { _id?: number })[]): Promise<Stored<T>[]>;
  /** The code of a lookup type that is already there. */
  lookup(type: string, name?: string): LookupRef;
  enterprise(id: number): EnterpriseRef;
  /** An instant relative to the first start, so that some things lie in the past and others are still to come. */
  daysFromNow(days: number, hour?: number): string;
}

/** Records that an installation starts with. */
export interface Seed {
  readonly provides: 'seed';
  readonly name: string;
  /**
   * Lower ones come first, those below 10 before the pages. Below 19 the platform is the only enterprise. From 20 on a
   * seed is demo content: the demo accounts are 20, what they made is 21 and more.
   */
  readonly order: number;
  /** Left out when demo content is switched off. */
  readonly demo: boolean;
  run(seed: SeedWork): Promise<void>;
}

export const seed = (name: string, order: number, run: Seed['run'], demo = order >= 20): Seed => ({
  provides: 'seed',
  name,
  order,
  demo,
  run,
});
