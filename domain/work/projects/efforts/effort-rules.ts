import { type Concerned, isApprover, isOwn, rolesOn, type Standing } from '../../workforce/standing.ts';
import { daysBetween, isIn } from '../../workforce/time-record.ts';
import { DEFAULT_RULES, type EffortLogRules } from './effort-log-settings.ts';
import type { EffortLog } from './effort-log.ts';

const isWithin = (limit: number | null | undefined, since: string, today: string): boolean =>
  typeof limit !== 'number' || daysBetween(since, today) <= limit;

export const approves = (standing: Standing, log: Concerned, rules: EffortLogRules): boolean =>
  isApprover(standing, log, rules.effort_log_approver?.lookup_name);

/** The days in which an answered log stays editable count from the answer. */
const answeredOn = (log: EffortLog): string => log.effort_log_actions.at(-1)?.action_date ?? log.effort_log_date;

/** Whether the person may enter hours in this employee's name. */
export function mayLogFor(standing: Standing, log: Concerned, rules: EffortLogRules): boolean {
  const roles = rolesOn(standing, log);
  return (
    standing.isPlatform ||
    standing.role === 'ENTERPRISE_ADMIN' ||
    roles.includes('self') ||
    (roles.includes('supervisor') && rules.can_supervisor_create_effort_log) ||
    (roles.includes('pl') && rules.can_PL_create_effort_log) ||
    (roles.includes('buhead') && rules.can_BU_head_create_effort_log)
  );
}

/** Why nothing new can be logged on a day. */
export function dayFault(
  day: string,
  today: string,
  rules: EffortLogRules,
): 'DAY_IN_FUTURE' | 'DAY_TOO_LONG_AGO' | undefined {
  if (daysBetween(today, day) > 0) return 'DAY_IN_FUTURE';
  return isWithin(rules.days_past_to_create_effort_log, day, today) ? undefined : 'DAY_TOO_LONG_AGO';
}

const isApprovalOpen = ({ today }: Standing, log: EffortLog, rules: EffortLogRules): boolean =>
  rules.can_approved_effort_log_be_modified && isWithin(rules.days_past_to_edit_approved_log, answeredOn(log), today);

/** Until it is answered, its owner can take a submitted log back; what the approver may do is a setting. */
const mayTouchSubmitted = (standing: Standing, log: EffortLog, rules: EffortLogRules, approverMay: boolean) =>
  isOwn(standing, log) || (approves(standing, log, rules) ? approverMay : mayLogFor(standing, log, rules));

export function mayEditLog(standing: Standing, log: EffortLog, rules: EffortLogRules): boolean {
  if (isIn(log, 'SUBMITTED'))
    return mayTouchSubmitted(standing, log, rules, rules.can_approver_edit_submitted_effort_log);
  if (!mayLogFor(standing, log, rules)) return false;
  if (isIn(log, 'APPROVED')) return isApprovalOpen(standing, log, rules);
  return (
    !isIn(log, 'REJECTED') || isWithin(rules.days_past_to_edit_rejected_effort_log, answeredOn(log), standing.today)
  );
}

export function mayRemoveLog(standing: Standing, log: EffortLog, rules: EffortLogRules): boolean {
  if (isIn(log, 'SUBMITTED'))
    return mayTouchSubmitted(standing, log, rules, rules.can_approver_delete_submitted_effort_log);
  return !isIn(log, 'APPROVED') && mayLogFor(standing, log, rules);
}

/** An answer can be changed later; where there are settings, an approval only while they let the log change. */
export function mayAnswerLog(standing: Standing, log: EffortLog, rules: EffortLogRules): boolean {
  if (!approves(standing, log, rules)) return false;
  if (isIn(log, 'APPROVED'))
    return standing.isPlatform || rules === DEFAULT_RULES || isApprovalOpen(standing, log, rules);
  return isIn(log, 'SUBMITTED', 'REJECTED');
}
