import { list } from '../../../../domain/records/fields.ts';
import type { CoreOf } from '../../../../domain/records/record-core.ts';
import { rulesOn } from '../../../../domain/work/projects/efforts/effort-log-settings.ts';
import { type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import {
  approves,
  mayAnswerLog,
  mayEditLog,
  mayLogFor,
  mayRemoveLog,
} from '../../../../domain/work/projects/efforts/effort-rules.ts';
import { type WorkItem, workTask, workTicket } from '../../../../domain/work/projects/work-item.ts';
import { workProject } from '../../../../domain/work/projects/work-project.ts';
import { type Concerned, isApprover, type Standing } from '../../../../domain/work/workforce/standing.ts';
import { snapshotOf } from '../../../../domain/work/workforce/time-record.ts';
import { type Action, collection, action } from '../../../engine/records/collection.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { absenceOn } from '../../workforce/absences/worked-absences.ts';
import { closedRunOf, keepLateHours } from '../../workforce/pay/late-hours.ts';
import { concernsCaller, standingOf } from '../../workforce/standing.ts';
import {
  actorOf,
  answerIn,
  askedEnterprise,
  codeOf,
  employeeNamed,
  employeeOptions,
} from '../../workforce/time-records.ts';
import { bookHours } from '../booked-hours.ts';
import { assignedItems } from '../work-items.ts';
import { effortSettingsOf } from './effort-log-settings.ts';
import { bookingsOf, keepDayTotals, logsOfDay } from './log-totals.ts';
import { followHours, tellOfHours, tellOfWaitingHours } from './hours-notices.ts';
import { saveDay, spanOf, STATUSES, SENT_DAY } from './save-day.ts';

/** The caller and the rules, for a record of this enterprise and day. */
async function judging(work: Work, enterpriseId: number, record: Concerned, day?: string) {
  const standing = await standingOf(work, enterpriseId, 'W-Effort Logs');
  const settings = await effortSettingsOf(work, enterpriseId);
  return { standing, rules: rulesOn(settings, record.business_entity_name, day ?? standing.today) };
}
const judgingLog = (work: Work, log: EffortLog) => judging(work, enterpriseIdOf(log), log, log.effort_log_date);

/** An answer stands in the supervisor's name, whoever gives it. */
const answererOf = (work: Work, standing: Standing, log: EffortLog) => log.supervisor ?? actorOf(work, standing);

/** The tasks, or tickets, of the person that the query names, as far as the caller may put hours on them. */
const loggable = <T extends WorkItem>(core: CoreOf<T>, fields: readonly (keyof T)[]): Action<EffortLog> => ({
  right: 'VIEW',
  async run({ work, query }) {
    const employee = await employeeNamed(work, query['work_resource_id']);
    const person = snapshotOf(employee);
    const { standing, rules } = await judging(work, enterpriseIdOf(employee), person, query['day']);
    const items = await assignedItems(
      work,
      core,
      enterpriseIdOf(employee),
      employee._id,
      query['day'] ?? standing.today,
    );
    const rows = items
      .filter(({ project }) => {
        const log = { ...person, work_project: { work_project_id: project.project_id } };
        return mayLogFor(standing, log, rules) || isApprover(standing, log);
      })
      .map((item) => Object.fromEntries([...fields, '_id', 'project'].map((name) => [name, item[name as keyof T]])));
    return { rows };
  },
});

export default collection(effortLog, {
  // A day is written as a whole, by its action.
  access: { create: 'nobody', change: 'nobody' },
  sort: 'effort_log_date$-1',
  visible: concernsCaller('W-Effort Logs'),
  filters: {
    client_id: async ({ value: id, work }) => ({
      path: 'work_project.work_project_id',
      is: (await work.records.find(workProject, { path: 'client.client_id', is: id })).map(({ _id }) => _id),
    }),
  },
  otherWritten: followHours,
  async beforeRemove({ record: log, work }) {
    const logs = await logsOfDay(work, log.work_resource.work_resource_id, log.effort_log_date);
    const others = logs.filter(({ _id }) => _id !== log._id);
    const status = await codeOf(work, STATUSES, 'CANCELLED');
    await keepLateHours(work, spanOf(log), () => work.records.updateQuietly(effortLog, log._id, { status }));
    await keepDayTotals(work, others);
    await bookHours(work, bookingsOf([log]), []);
    await tellOfWaitingHours(work, log);
  },
  async forRules({ records: logs, work }) {
    for (const log of logs) {
      const { standing, rules } = await judgingLog(work, log);
      log.may = {
        approve: approves(standing, log, rules),
        edit: mayEditLog(standing, log, rules),
        remove: mayRemoveLog(standing, log, rules),
        respond: mayAnswerLog(standing, log, rules),
      };
    }
  },
  async present({ records: logs, work, request }) {
    for (const log of logs) {
      log.answered_by = answererOf(work, (await judgingLog(work, log)).standing, log);
      if (request || !log.may!.respond) continue;
      log.closed_run = await closedRunOf(work, spanOf(log));
      log.absent = await absenceOn(work, log);
    }
  },
  actions: {
    // The rights are those to create, edit or delete each log that it touches.
    saveday: action({
      right: 'VIEW',
      takes: SENT_DAY,
      run: ({ work, values }) => saveDay(work, values).then(() => ({})),
    }),
    respond: action({
      takes: { effort_log_actions: list() },
      async run({ work, record, values }) {
        const log = record!;
        const { standing } = await judgingLog(work, log);
        const history = log.effort_log_actions;
        const { entry, status } = await answerIn(values.effort_log_actions, history, enterpriseIdOf(log), work);
        const { user_profile_id, f_name, l_name } = work.caller.person;
        const acted_by = answererOf(work, standing, log);
        const deputy = acted_by.work_resource_id !== standing.resourceId && {
          recorded_by: { user_profile_id, f_name, l_name },
        };
        const changes = {
          status: await codeOf(work, STATUSES, status),
          effort_log_actions: [...history, { ...entry, acted_by, ...deputy }],
        };
        const answered = await keepLateHours(work, spanOf(log), () => work.records.update(effortLog, log._id, changes));
        await bookHours(work, bookingsOf([log]), bookingsOf([answered]));
        await tellOfHours(work, answered);
        return answered;
      },
    }),
  },
  reads: {
    tasks: loggable(workTask, ['task_number', 'task_name', 'task_short_name']),
    tickets: loggable(workTicket, [
      'ticket_number',
      'ticket_name',
      'ticket_short_name',
      'budgeted_hours',
      'total_logged_hours',
    ]),
    resources: {
      right: 'CREATE',
      async run({ work, query }) {
        const enterpriseId = askedEnterprise(work, query);
        const standing = await standingOf(work, enterpriseId, 'W-Effort Logs');
        const settings = await effortSettingsOf(work, enterpriseId);
        // A project leader is offered everybody, and then the tasks of the projects that they lead.
        const work_project = { work_project_id: standing.ledProjects[0] ?? 0 };
        return employeeOptions(work, query, standing, (person) =>
          mayLogFor(
            standing,
            { ...person, work_project },
            rulesOn(settings, person.business_entity_name, standing.today),
          ),
        );
      },
    },
  },
});
