import { notAllowed } from '../engine/http/refusal.ts';
import type { Query } from '../engine/records/list-request.ts';
import { mayActIn } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';

/** The enterprise that a special read names, or the caller's own. Refuses one that is out of their reach. */
export function askedEnterprise({ caller }: Work, query: Query): number {
  const id = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(id) || !mayActIn(caller, id)) throw notAllowed();
  return id;
}
