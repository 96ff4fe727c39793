import type { AnyCore } from '../../../domain/records/record-core.ts';
import { notAllowed, Refusal } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import { actorOf } from './actor.ts';

/** Refuses what the record kind's own rules don't allow, on top of the collection's access. */
export async function checkRules(core: AnyCore, names: readonly string[], record: object, work: Work): Promise<void> {
  const { caller } = work;
  for (const name of names) {
    const rule = core.actions && Object.hasOwn(core.actions, name) ? core.actions[name] : undefined;
    if (rule?.right && !(core.page && (await work.server.rights.can(caller, core.page, rule.right))))
      throw notAllowed();
    if (rule?.when?.(record as never, await actorOf(work, core, record)) === false)
      throw new Refusal(409, `${name} is not possible for this record`, { code: 'NOT_POSSIBLE' });
  }
}
