import { tellOthers } from './tell-others.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { judge, stateOf, type HistoryEntry } from '../../../domain/records/workflow.ts';
import {
  Refusal,
  badRequest,
  changedMeanwhile,
  notAllowed,
  notPossible,
  notSignedIn,
  notValid,
  ruleBroken,
  tooLong,
} from '../http/refusal.ts';
import { isGuest } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { forRules, parentOf } from './action-rules.ts';
import { actorOf } from './actor.ts';
import { checkRecord } from './check-record.ts';
import { cleanBody } from './clean-body.ts';
import type { AnyCollection } from './collection.ts';
import { present } from './present-records.ts';
import { enterpriseOf, findReadable } from './read-records.ts';
import { enterpriseIdOf } from './records.ts';
import { resolveRelations } from './relations.ts';
import { refreshCopies } from './uses.ts';

type Fields = Record<string, unknown>;

const LONGEST_COMMENT = 2000;

/** The fields of a record in this state; for code that makes one in another state than the first. */
export async function inState(work: Work, core: AnyCore, state: string): Promise<Fields> {
  const { field, lookup, flags = {} } = core.workflow!;
  const fields: Fields = Object.fromEntries(Object.entries(flags).map(([name, flag]) => [flag, name === state]));
  if (!field) return fields;
  if (!lookup) return { ...fields, [field]: state };
  const code = await work.records.first(lookupCode, {
    all: [
      { path: 'lookupType.lookup_type_name', is: lookup },
      { path: 'lookup_name', is: state },
    ],
  });
  if (!code) throw new Error(`No lookup code ${state} of ${lookup}`);
  return { ...fields, [field]: { lookup_id: code._id, lookup_name: code.lookup_name } };
}

/** The transitions that a change asks for, by its `?action=` or else by its body. */
export function transitionsAsked({ workflow }: AnyCore, action: string | undefined, body: Fields): string[] {
  if (!workflow) return [];
  if (action !== undefined) return workflow.transitions.has(action) ? [action] : [];
  const asked = [...workflow.transitions].flatMap(([name, rows]) =>
    rows
      .filter((row) => row.body && Object.entries(row.body).every(([path, value]) => valueAt(body, path) === value))
      .map(({ to }) => ({ name, to })),
  );
  if (asked.some(({ to }) => to !== asked[0]!.to)) throw badRequest('The record can go one way only');
  return asked.map(({ name }) => name);
}

function commentOf({ action_comment }: Fields): Pick<HistoryEntry, 'action_comment'> {
  if (action_comment === undefined || action_comment === null || action_comment === '') return {};
  if (typeof action_comment !== 'string') throw notValid('action_comment');
  if (action_comment.length > LONGEST_COMMENT) throw tooLong(LONGEST_COMMENT, 'action_comment');
  return { action_comment };
}

/** The named fields of a request's body, checked as the record declares them. */
export async function takenFields(
  core: AnyCore,
  takes: readonly string[],
  body: Fields,
  before: StoredRecord,
  work: Work,
): Promise<Fields> {
  if (!takes.length) return {};
  const fields = Object.fromEntries(
    Object.entries(core.fields ?? {}).filter(([path]) => takes.includes(path.split('.')[0]!)),
  );
  const sent = Object.fromEntries(takes.filter((name) => name in body).map((name) => [name, body[name]]));
  const changes = await cleanBody({ ...core, fields }, sent, [], true);
  // What a new record would start with is no change.
  for (const name of Object.keys(changes)) if (!(name in sent)) delete changes[name];
  await resolveRelations({ ...core, fields }, changes, enterpriseIdOf(before), work, before);
  await checkRecord({ ...core, fields }, { ...before, ...changes }, work, before);
  return changes;
}

/** Takes the first of the named transitions that the caller may take, and gives the reply. */
export async function takeTransition(
  collection: AnyCollection,
  id: number,
  names: readonly string[],
  body: Fields,
  work: Work,
  lastSeen?: string,
): Promise<object> {
  if (!work.caller.role) throw notSignedIn();
  if (isGuest(work.caller)) throw notAllowed();
  const { core } = collection;
  const workflow = core.workflow!;
  // Of two who decide at once, the second waits here and then reads what the first has stored.
  await work.records.hold(core, id);
  const before = await findReadable(collection, id, work);
  const parent = await parentOf(core, before, work, 'hold');
  const actor = await actorOf(work, core, before);
  const seen = await forRules(core, before, work);
  const verdicts = names.map((name) => ({ name, ...judge(core, name, seen, actor, parent) }));
  const allowed = verdicts.find((verdict) => 'transition' in verdict);
  if (!allowed)
    throw verdicts.some((verdict) => 'refused' in verdict && verdict.refused === 'state')
      ? notPossible('The state of the record does not allow this')
      : notAllowed();
  if (lastSeen !== undefined && lastSeen !== before.updatedAt) throw changedMeanwhile();
  const { to, stamp, takes = [], refuse } = allowed.transition;
  const refused = refuse?.(seen as unknown as Fields, actor, parent);
  if (typeof refused === 'string') throw new Refusal(409, `Refused: ${allowed.name}`, { text: refused });
  if (refused) throw ruleBroken(refused, `Refused: ${allowed.name}`);

  const changes = { ...(await takenFields(core, takes, body, before, work)), ...(await inState(work, core, to)) };
  const now = work.now.toISOString();
  if (stamp) changes[stamp] = now;
  if (workflow.history) {
    const entry: HistoryEntry = {
      action: allowed.name,
      from: stateOf(workflow, before),
      to,
      action_date: now,
      acted_by: work.caller.person,
      ...commentOf(body),
    };
    changes[workflow.history] = [...((valueAt(before, workflow.history) as HistoryEntry[] | undefined) ?? []), entry];
  }
  await collection.onTransition?.[allowed.name]?.({ draft: changes, work, before });
  const stored = await work.records.update<StoredRecord>(core, id, changes);
  await refreshCopies(core, stored, before, work);
  await collection.afterWrite?.({ record: stored, work, before });
  await tellOthers({ record: stored, before, core, work });
  return (await present(collection, [stored], work, await enterpriseOf(work, enterpriseIdOf(stored))))[0]!;
}
