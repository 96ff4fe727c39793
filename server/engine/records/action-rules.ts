import { refusalOf, ruleOf } from '../../../domain/records/action-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { notAllowed, notPossible } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import { actorOf } from './actor.ts';
import { enterpriseIdOf } from './records.ts';

/** The record with what its replies add for the rules of its actions, so that server and app ask them about the same. */
export async function forRules<T extends object>(core: AnyCore, record: T, work: Work): Promise<T> {
  const seen = { ...record };
  await work.server.collection(core.path)?.forRules?.({ records: [seen as unknown as StoredRecord], work });
  return seen;
}

/** Held, a rule that reads the parent's counters sees what a simultaneous change has left. */
export async function parentOf({ parent }: AnyCore, record: object, { records }: Work, how: 'get' | 'hold') {
  const id = Number(parent && valueAt(record, parent.by));
  return Number.isSafeInteger(id) ? records[how](parent!.core, id) : undefined;
}

/**
 * Refuses what the record kind's own rules don't allow, on top of the collection's access. The caller's rights in
 * `enterpriseId` count, which is the record's own unless an enterprise changes its settings of a shared one.
 */
export async function checkRules(
  core: AnyCore,
  names: readonly string[],
  record: object,
  work: Work,
  enterpriseId = enterpriseIdOf(record),
): Promise<void> {
  const { caller, server } = work;
  for (const name of names) {
    const { right, who, when } = ruleOf(core, name) ?? {};
    if (right && !(core.page && (await server.rights.can(caller, core.page, right, enterpriseId)))) throw notAllowed();
    if (!who && !when) continue;
    const [seen, actor] = [await forRules(core, record, work), await actorOf(work, core, record, enterpriseId)];
    const refusal = refusalOf(core, name, seen, actor, await parentOf(core, record, work, 'get'));
    if (refusal === 'who') throw notAllowed();
    if (refusal) throw notPossible(`${name} is not possible for this record`);
  }
}
