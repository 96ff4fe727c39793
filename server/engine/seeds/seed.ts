import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { Stored } from '../records/records.ts';
import type { Work } from '../work.ts';

export interface SeedWork {
  readonly work: Work;
  /** Adds a record with an id below those of people's own records. */
  add<T extends object>(core: CoreOf<T>, record: Partial<T> & { _id?: number }): Promise<Stored<T>>;
  /** Adds many at once, which takes far less time. */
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
  /** Lower ones come first. Those below 10 come before the pages, which need the lookups; people are 10, what they made 20 and more. */
  readonly order: number;
  /** Left out when demo content is switched off. */
  readonly demo: boolean;
  sow(seed: SeedWork): Promise<void>;
}

export const seed = (name: string, order: number, sow: Seed['sow'], demo = order >= 20): Seed => ({
  provides: 'seed',
  name,
  order,
  demo,
  sow,
});
