import { valuesAt } from './paths.ts';
import type { AnyCore } from './record-core.ts';

/** The paths that hold the profile ids of those whose own a record is. */
export const ownerPaths = (core: Pick<AnyCore, 'owners'>): readonly string[] => core.owners ?? ['created_by._id'];

/** Replies may carry the whole profile where the store has its id. */
const idOf = (value: unknown) => Number(typeof value === 'object' ? (value as { _id?: unknown })._id : value);

export const isOwner = (core: Pick<AnyCore, 'owners'>, record: object, profileId: number): boolean =>
  ownerPaths(core).some((path) => valuesAt(record, path).some((value) => idOf(value) === profileId));
