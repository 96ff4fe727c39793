import { lookupCode } from '../../../../domain/admin/config/lookup-code.ts';
import { list } from '../../../../domain/records/fields.ts';
import { availableOf } from '../../../../domain/work/workforce/absences/absence-setting.ts';
import {
  durationOf,
  mayAskFor,
  mayEditAbsence,
  needsNewAnswer,
  type WorkAbsence,
  workAbsence,
} from '../../../../domain/work/workforce/absences/work-absence.ts';
import { isApprover, matrixShows, rolesOn } from '../../../../domain/work/workforce/standing.ts';
import { dayOf, isIn, midnightOf, snapshotOf } from '../../../../domain/work/workforce/time-record.ts';
import { notAllowed } from '../../../engine/http/refusal.ts';
import { collection, type Draft, action } from '../../../engine/records/collection.ts';
import type { BeforeWrite, OtherWritten } from '../../../engine/records/hooks.ts';
import type { Query } from '../../../engine/records/list-request.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { closedRunOf, keepLateHours } from '../pay/late-hours.ts';
import { followAbsences, tellOfAbsence, tellOfAnswer } from '../answer-notices.ts';
import { approverChange } from '../approver-changes.ts';
import { concernsCaller, inEnterprise, standingOf } from '../standing.ts';
import {
  actorOf,
  answerIn,
  askedEnterprise,
  codeOf,
  employeeNamed,
  employeeOptions,
  refused,
  submission,
} from '../time-records.ts';
import { allowanceFor, allowancesOf, charge } from './allowances.ts';
import { effortDuring } from './worked-absences.ts';

const STATUSES = 'WORK_ABSENCE_STATUSES';

const standingOn = (work: Work, record: object) => standingOf(work, enterpriseIdOf(record), 'W-Absence');
const holdEmployee = (work: Work, { work_resource }: Draft<WorkAbsence>) =>
  employeeNamed(work, work_resource!.work_resource_id, 'hold');

const spanOf = (absence: WorkAbsence) => ({ ...absence, from: absence.from_date, to: absence.to_date });

/** What an approved absence has cost is given back: its days, and the hours of closed runs. */
async function withdraw(work: Work, absence: WorkAbsence): Promise<void> {
  await charge(work, absence, -1);
  if (!isIn(absence, 'APPROVED')) return;
  const status = await codeOf(work, STATUSES, 'SUBMITTED');
  await keepLateHours(work, spanOf(absence), () => work.records.updateQuietly(workAbsence, absence._id, { status }));
}

/** A day of absence must not be charged twice. */
async function refuseOverlap(work: Work, absence: WorkAbsence): Promise<void> {
  const others = await work.records.find(workAbsence, {
    all: [
      { path: 'work_resource.work_resource_id', is: absence.work_resource.work_resource_id },
      { path: 'status.lookup_name', is: ['SUBMITTED', 'APPROVED'] },
      { path: 'from_date', to: dayOf(midnightOf(absence.to_date, 1)) },
      { path: 'to_date', from: dayOf(absence.from_date) },
    ],
  });
  if (others.some(({ _id }) => _id !== absence._id)) throw refused('ABSENCE_OVERLAP');
}

async function beforeWrite({ draft, work, before }: BeforeWrite<WorkAbsence>): Promise<void> {
  const employee = await holdEmployee(work, before ?? draft);
  const standing = await standingOn(work, employee);
  if (!before) Object.assign(draft, snapshotOf(employee), { allowance_year: parseInt(standing.today) });
  for (const name of ['from_date', 'to_date'] as const) if (draft[name]) draft[name] = midnightOf(draft[name]);
  const absence = { ...before, ...draft } as WorkAbsence;
  if (!before && !mayAskFor(standing, absence))
    throw notAllowed('Only approvers ask for others', 'WORK_ABSENCES.NOT_THEIR_APPROVER');
  if (!before && !(employee.is_enabled && absence.business_entity_name)) throw refused('NOT_EMPLOYED');
  if (absence.replacement?.work_resource_id === employee._id) throw refused('OWN_REPLACEMENT');

  if (before && !needsNewAnswer(before, absence)) return;
  await refuseOverlap(work, absence);
  if (before) await withdraw(work, before);
  const allowance = await allowanceFor(work, absence);
  const [duration, available_pre] = [
    durationOf(absence.from_date, absence.to_date),
    availableOf(allowance?.is_enabled ? allowance : undefined),
  ];
  Object.assign(draft, {
    duration,
    available_pre,
    available_post: available_pre - duration,
    status: await codeOf(work, STATUSES, 'SUBMITTED'),
    approver: (absence.supervisor ?? absence.department_head)?.work_resource_name ?? '',
    absence_log_actions: [...(before?.absence_log_actions ?? []), await submission(work, standing)],
  });
}

/** This year's allowances of the person that the query names, for those who may see that person's absences. */
async function askedAllowances(work: Work, query: Query) {
  const employee = await employeeNamed(work, query['work_resource_id']);
  const [standing, person] = [await standingOn(work, employee), snapshotOf(employee)];
  const maySee = mayAskFor(standing, person) || rolesOn(standing, person).some((key) => matrixShows(standing, key));
  if (!maySee) throw notAllowed();
  const year = parseInt(query['year'] ?? '') || parseInt(standing.today);
  return (await allowancesOf(work, enterpriseIdOf(employee), person, year))
    .filter(({ is_enabled }) => is_enabled)
    .map(({ absence_type, maximum_permitted, used }) => ({
      ID: absence_type.lookup_id,
      absence_type,
      maximum_permitted,
      used,
    }));
}

const toldOf = (record: WorkAbsence) => ({
  record,
  page: 'WORK_ABSENCES' as const,
  id: record._id,
  day: record.from_date,
  route: `/workresourcetransactions/workabsences/${record._id}/view`,
});

/** Once a line manager has left, or is back, somebody else is asked to answer what is open. */
async function followApprovers(written: OtherWritten): Promise<void> {
  const [change, { work }] = [await approverChange(written), written];
  if (!change) return;
  const open = [inEnterprise(change.enterpriseId), { path: 'status.lookup_name', is: 'SUBMITTED' }];
  const concerned = await work.records.find(workAbsence, { all: [...open, change.concerned()] });
  await followAbsences(work, change.enterpriseId, concerned.map(toldOf));
}

export default collection(workAbsence, {
  sort: 'from_date$-1',
  visible: concernsCaller('W-Absence'),
  otherWritten: followApprovers,
  beforeWrite,
  async afterWrite({ record, work, before }) {
    const isSubmitted = record.absence_log_actions.length > (before?.absence_log_actions.length ?? 0);
    if (isSubmitted) await tellOfAbsence(work, toldOf(record));
  },
  async beforeRemove({ record: absence, work }) {
    await holdEmployee(work, absence);
    await withdraw(work, absence);
  },
  async forRules({ records: absences, work }) {
    for (const absence of absences) {
      const standing = await standingOn(work, absence);
      const [edit, approve] = [mayEditAbsence(standing, absence), isApprover(standing, absence)];
      absence.may = { approve, edit, remove: edit, respond: approve };
    }
  },
  async present({ records: absences, work, request }) {
    for (const absence of absences) {
      absence.answered_by = actorOf(work, await standingOn(work, absence));
      if (request || !absence.may!.respond) continue;
      absence.closed_run = await closedRunOf(work, spanOf(absence));
      absence.logged = await effortDuring(work, absence);
    }
  },
  actions: {
    respond: action({
      takes: { absence_log_actions: list() },
      async run({ work, record: asked, values }) {
        const record = asked!;
        const standing = await standingOn(work, record);
        const history = record.absence_log_actions;
        const { entry, status } = await answerIn(values.absence_log_actions, history, enterpriseIdOf(record), work);
        await holdEmployee(work, record);
        if (status === 'APPROVED') await refuseOverlap(work, record);
        const acted_by = actorOf(work, standing);
        const changes = {
          status: await codeOf(work, STATUSES, status),
          approver: acted_by.work_resource_name,
          absence_log_actions: [...history, { ...entry, acted_by }],
        };
        const answered = await keepLateHours(work, spanOf(record), () =>
          work.records.update(workAbsence, record._id, changes),
        );
        await charge(work, record, -1);
        await charge(work, answered, 1);
        const type = await work.records.get(lookupCode, answered.absence_type.lookup_id);
        await tellOfAnswer(work, `absence${status}`, { ...toldOf(answered), name: type?.lookup_display_name ?? '' });
        return answered;
      },
    }),
  },
  reads: {
    resources: {
      right: 'CREATE',
      async run({ work, query }) {
        const standing = await standingOf(work, askedEnterprise(work, query), 'W-Absence');
        return employeeOptions(work, query, standing, (person) => mayAskFor(standing, person));
      },
    },
    availablesettings: {
      right: 'VIEW',
      run: async ({ work, query }) =>
        (await askedAllowances(work, query)).filter(({ absence_type }) =>
          [undefined, absence_type.lookup_name].includes(query['absence_type']),
        ),
    },
  },
});
