import { workflowFields } from '../../../domain/records/workflow.ts';
import type { Work } from '../work.ts';
import type { AnyCollection } from './collection.ts';
import { inState } from './transitions.ts';

/** The counters that other collections keep on this one's records. */
const countersOn = ({ core }: AnyCollection, work: Work): string[] =>
  work.server.areas
    .all('collection')
    .flatMap((other) => other.core.counters ?? [])
    .flatMap(({ on, count }) => (on.path === core.path ? Object.keys(count) : []));

/** What no request body writes. */
export const ownedFields = (collection: AnyCollection, work: Work): string[] => [
  ...Object.keys(collection.core.numbered ?? {}),
  ...(collection.core.workflow ? workflowFields(collection.core.workflow) : []),
  ...countersOn(collection, work),
];

/** A new record's first state and its counters. */
export const startingFields = async (collection: AnyCollection, work: Work): Promise<object> => ({
  ...Object.fromEntries(countersOn(collection, work).map((field) => [field, 0])),
  ...(collection.core.workflow && (await inState(work, collection.core, collection.core.workflow.start))),
});
