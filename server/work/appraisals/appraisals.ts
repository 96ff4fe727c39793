import { text, json } from '../../../domain/records/fields.ts';
import { mayRatePart, ownStep, ratersAt, isAmong, STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { isAt, type Level, LEVELS } from '../../../domain/work/appraisals/appraisal-template.ts';
import {
  appraisalPart,
  type WorkAppraisal,
  workAppraisal,
  type WorkAppraisalPL,
} from '../../../domain/work/appraisals/appraisal.ts';
import { badRequest, given, notAllowed } from '../../engine/http/refusal.ts';
import { type Collection, collection, action } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { concernsCaller, ofApprovedEntities } from '../workforce/standing.ts';
import { refused } from '../workforce/time-records.ts';
import { answered, confirmed } from './appraisal-answers.ts';
import { levelsFor, readerOf } from './appraisal-reader.ts';
import { appraisalReport } from './appraisal-reports.ts';
import { moveOn } from './appraisal-sheets.ts';
import { summariesOf } from './appraisal-summaries.ts';
import { followRaters } from './changed-raters.ts';
import { withScales } from './rating-scales.ts';

/** Refuses all but the holder of the role, while its step is open. */
async function checkStep(work: Work, appraisal: WorkAppraisal | undefined, level: Level | undefined) {
  if (!appraisal || !level) throw badRequest('Which appraisal, and which step?');
  const { raterId } = await readerOf(work, appraisal);
  if (!isAmong(ratersAt(appraisal, level), raterId)) throw notAllowed();
  if (ownStep(appraisal, raterId) !== level) throw refused('APPRAISAL_STEP_CLOSED');
  return { appraisal, level };
}

async function checkPart(work: Work, part: WorkAppraisalPL, how: 'get' | 'hold'): Promise<WorkAppraisal> {
  const { raterId } = await readerOf(work, part);
  if (!isAmong(part.project_leaders, raterId)) throw notAllowed();
  const appraisal = (await work.records[how](workAppraisal, part.work_appraisals_core_id))!;
  if (!mayRatePart(appraisal, part, raterId)) throw refused('APPRAISAL_STEP_CLOSED');
  return appraisal;
}

const appraisals: Collection<WorkAppraisal> = collection(workAppraisal, {
  access: { write: 'nobody' },
  sort: 'coverage_end_date$-1',
  visible: concernsCaller('W-Appraisal', (standing) => [
    ...(standing.resourceId ? [{ path: 'work_resource.work_resource_id', is: standing.resourceId }] : []),
    ...(standing.managerId ? [{ path: 'raters.work_resource_id', is: standing.managerId }] : []),
    ...ofApprovedEntities(standing),
  ]),
  unsearchable: ['appraisal_elements'],
  otherWritten: followRaters,
  async present({ records, work, request }) {
    for (const appraisal of records) {
      const { resourceId, raterId } = await readerOf(work, appraisal);
      const see = await levelsFor(work, appraisal);
      const isOwn = appraisal.work_resource.work_resource_id === resourceId;
      const rows = request ? [] : appraisal.appraisal_elements.filter((row) => see.some((level) => isAt(level)(row)));
      Object.assign(appraisal, {
        may: { see, rate: ownStep(appraisal, raterId) },
        appraisal_elements: await withScales(work, appraisal.enterprise, rows),
        work_resource: {
          ...appraisal.work_resource,
          supervisor_id: appraisal.supervisor?.work_resource_id,
          department_head_id: appraisal.department_head?.work_resource_id,
        },
        ...(!request && (await summariesOf(work, appraisal))),
        // Whoever only leads a project may not see why somebody was away.
        ...(!isOwn && !see.includes('SUPERVISOR') && { absence_log_details: undefined }),
      });
    }
  },
  actions: {
    rate: action({
      right: 'EDIT',
      takes: { level: text(), appraisal_elements: json() },
      async run({ work, record, values }) {
        const asked = LEVELS.find((one) => one === values.level);
        const { appraisal, level } = await checkStep(work, record, asked);
        const appraisal_elements = await answered(work, appraisal, level, values.appraisal_elements);
        return work.records.update(workAppraisal, appraisal._id, { appraisal_elements });
      },
    }),
    confirm: action({
      right: 'VIEW',
      takes: { step: text() },
      async run({ work, record, values }) {
        const asked = LEVELS.find((one) => STEPS[one].done === values.step);
        const { appraisal, level } = await checkStep(work, record, asked);
        const appraisal_elements = await confirmed(work, appraisal, level);
        const changes = { [STEPS[level].date]: work.now.toISOString(), appraisal_elements };
        return moveOn(work, await work.records.update(workAppraisal, appraisal._id, changes));
      },
    }),
  },
  reads: {
    appraisalreport: { right: 'VIEW', run: ({ work, query }) => appraisalReport(appraisals, query, work) },
  },
});

const parts = collection(appraisalPart, {
  access: { create: 'nobody', remove: 'nobody' },
  inside: { collection: workAppraisal.path, by: 'work_appraisals_core_id' },
  sort: '_id$1',
  adapt: ({ body: { appraisal_elements } }) => ({ appraisal_elements }),
  async beforeWrite({ draft, work, before: part }) {
    await checkPart(work, part!, 'get');
    draft.appraisal_elements = await answered(work, part!, 'PROJECT_LEADER', draft.appraisal_elements);
  },
  async present({ records, work }) {
    const ids = records.map((part) => part.work_appraisals_core_id);
    const owners = await work.records.find(workAppraisal, { path: '_id', is: ids });
    for (const part of records) {
      const appraisal = owners.find(({ _id }) => _id === part.work_appraisals_core_id)!;
      part.disablePLAppraisal = !mayRatePart(appraisal, part, (await readerOf(work, part)).raterId);
      part.appraisal_elements = await withScales(work, part.enterprise, part.appraisal_elements);
    }
  },
  actions: {
    confirm: {
      right: 'VIEW',
      async run({ work, record }) {
        const ownPart = given(record);
        const appraisal = await checkPart(work, ownPart, 'hold');
        const part = await work.records.update(appraisalPart, ownPart._id, {
          completed_date: work.now.toISOString(),
          appraisal_elements: await confirmed(work, ownPart, 'PROJECT_LEADER'),
        });
        await moveOn(work, appraisal);
        return part;
      },
    },
  },
});

export default [appraisals, parts];
