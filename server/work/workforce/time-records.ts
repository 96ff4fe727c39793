import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import {
  isRejection,
  isSubmission,
  type LogAction,
  LONGEST_ACTION_COMMENT,
} from '../../../domain/records/action-history.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { asEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import type { Standing } from '../../../domain/work/workforce/standing.ts';
import { snapshotOf, type EmploymentSnapshot } from '../../../domain/work/workforce/time-record.ts';
import { employmentOf, type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { badRequest, missing, notAllowed, notValid, Refusal, tooLong } from '../../engine/http/refusal.ts';
import type { Query } from '../../engine/records/list-request.ts';
import { NamedRecords } from '../../engine/records/named-records.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { inEnterprise } from './standing.ts';

const ANSWERS = 'WORK_ABSENCE_ACTIONS';
const MOST_OPTIONS = 50;

/** A refusal for which the pages have a text under this code. */
export const refused = (code: string) => new Refusal(409, `Refused: ${code}`, { code });

export async function codeOf(work: Work, type: string, name: string): Promise<LookupRef> {
  const code = await work.records.first(lookupCode, {
    all: [inEnterprise(0), { path: 'lookupType.lookup_type_name', is: type }, { path: 'lookup_name', is: name }],
  });
  if (!code) throw new Error(`No lookup code ${name} of ${type}`);
  return { lookup_id: code._id, lookup_name: code.lookup_name };
}

/** With `hold` it is locked, which serialises all writes about this person's time. */
export async function employeeNamed(work: Work, id: unknown, how: 'get' | 'hold' = 'get'): Promise<WorkResource> {
  const found = Number.isSafeInteger(Number(id)) ? await work.records[how](workResource, Number(id)) : undefined;
  if (!found || !mayActIn(work.caller, enterpriseIdOf(found))) throw notValid('work_resource');
  return asEmployed(found, dayIn(work.now, work.caller.utcOffset));
}

export const askedEnterprise = ({ caller }: Work, query: Query): number => {
  const id = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(id) || !mayActIn(caller, id)) throw notAllowed();
  return id;
};

/** The picker's options for a new record: those for whom the caller may make one, the caller first. An id asks for one. */
export async function employeeOptions(
  work: Work,
  query: Query,
  { resourceId }: Standing,
  isOffered: (person: EmploymentSnapshot) => boolean,
): Promise<object[]> {
  const [search, id] = [query['search']?.trim(), query['work_resource_id']];
  const all = [
    inEnterprise(askedEnterprise(work, query)),
    { path: 'is_enabled', is: true },
    ...(id ? [{ path: '_id', is: id }] : []),
  ];
  const found = await work.records.find(
    workResource,
    { all: search ? [...all, { path: 'work_resource_name', contains: search }] : all },
    { sort: 'work_resource_name$1' },
  );
  const today = dayIn(work.now, work.caller.utcOffset);
  return found
    .map((one) => asEmployed(one, today))
    .filter((one) => isOffered(snapshotOf(one)))
    .toSorted((a, b) => Number(b._id === resourceId) - Number(a._id === resourceId))
    .slice(0, MOST_OPTIONS)
    .map((one) => ({
      ID: one._id,
      NAME: one.work_resource_name,
      work_resource_name: one.work_resource_name,
      employment_profiles: employmentOf(one),
      is_own: one._id === resourceId,
    }));
}

/** The caller, as a history names people. */
export const actorOf = (
  { caller: { person } }: Work,
  { resourceId }: Standing,
): NonNullable<LogAction['acted_by']> => ({
  work_resource_id: resourceId,
  work_resource_name: `${person.f_name} ${person.l_name}`,
});

export const submission = async (work: Work, standing: Standing): Promise<LogAction> => ({
  action_date: work.now.toISOString(),
  action_taken: await codeOf(work, ANSWERS, 'SUBMITTED'),
  acted_by: actorOf(work, standing),
});

/**
 * The entry that a respond adds to the stored history. Of all that was sent, only the answer and the comment of the last
 * line count. A history that has grown since the sender read it was answered or submitted anew meanwhile.
 */
export async function answerIn(
  sent: unknown,
  stored: readonly LogAction[],
  enterpriseId: number,
  work: Work,
): Promise<{ entry: LogAction; status: 'APPROVED' | 'REJECTED' }> {
  if (!Array.isArray(sent) || !sent.length) throw badRequest('Missing: the answer');
  if (sent.length !== stored.length) throw refused('CHANGED_MEANWHILE');
  const line: unknown = sent.at(-1);
  const lookup_id = Number(valueAt(line, 'action_taken.lookup_id'));
  const action_taken = Number.isSafeInteger(lookup_id)
    ? await new NamedRecords(work, enterpriseId).code(ANSWERS, { lookup_id, lookup_name: '' })
    : undefined;
  if (!action_taken || isSubmission(action_taken)) throw notValid('action_taken');
  const comment = valueAt(line, 'block_comment_display') ?? valueAt(line, 'action_comment') ?? '';
  if (typeof comment !== 'string') throw notValid('action_comment');
  if (comment.length > LONGEST_ACTION_COMMENT) throw tooLong(LONGEST_ACTION_COMMENT, 'action_comment');
  if (isRejection(action_taken) && !comment.trim()) throw missing('action_comment');
  return {
    entry: { action_date: work.now.toISOString(), action_taken, action_comment: comment.trim() },
    status: isRejection(action_taken) ? 'REJECTED' : 'APPROVED',
  };
}
