import { appraisalElement } from '../../../domain/work/appraisals/appraisal-element.ts';
import { type Sheets, sheetsFor } from '../../../domain/work/appraisals/appraisal-sheets.ts';
import { statusOf, STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import {
  appraisalScore,
  appraisalTemplate,
  isAt,
  type Level,
  LEVELS,
} from '../../../domain/work/appraisals/appraisal-template.ts';
import {
  type AppraisalElementRating,
  appraisalPart,
  workAppraisal,
} from '../../../domain/work/appraisals/appraisal.ts';
import { skillElement } from '../../../domain/work/appraisals/skill-element.ts';
import { SKILL_RATERS, skillTemplate } from '../../../domain/work/appraisals/skill-template.ts';
import { SKILL_SCALE, weighed, workSkill } from '../../../domain/work/appraisals/work-skill.ts';
import { refOf, type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { ledProjectsOf } from './led-projects.ts';
import { SAMPLE_REVIEWS, type SampleReview } from './sample-appraisals.ts';
import { skillSheetFor } from './skill-sheets.ts';
import { lastChangeOf, scoresFor } from './templates.ts';

const RATINGS = { POINTS: ['4', '3', '5'], GRADES: ['VERY_GOOD', 'GOOD'], MET_OR_NOT: ['MET', 'PARTLY_MET'] };
const WEIGHTS = [10, 20, 30, 20, 20];
/** Her parts are left open, so that one sample waits for a project leader. */
const STILL_RATING = 'Nadia Brandt';

const named = (staff: readonly WorkResource[], names: readonly string[]) =>
  names.map((name) => staff.find((one) => one.work_resource_name === name)!);

const templateOf = ({ enterprise, daysFromNow }: SeedWork, sample: SampleReview) => ({
  enterprise: enterprise(sample.enterprise),
  applicable_year: parseInt(daysFromNow(-150, 0)),
  effective_start_date: daysFromNow(-334, 0),
  effective_end_date: daysFromNow(30, 0),
  is_enabled: true,
});

function fillIn({ lookup, daysFromNow }: SeedWork, sample: SampleReview, { appraisal, parts }: Sheets, steps: number) {
  function rate(rows: readonly AppraisalElementRating[], level: Level) {
    for (const [place, row] of rows.filter(isAt(level)).entries()) {
      const { scale, asked } = sample.elements.find(({ name }) => name === row.appraisal_element.element_name)!;
      row.rating_value = lookup(scale, RATINGS[scale][(place + steps + level.length) % RATINGS[scale].length]);
      row.element_value = asked[level];
    }
  }
  for (const [step, level] of LEVELS.slice(0, steps).entries()) {
    rate(appraisal.appraisal_elements, level);
    appraisal[STEPS[level].date] = daysFromNow(3 * step - 16, 10);
  }
  for (const part of steps ? parts : []) {
    if (steps === 1 && part.project_leaders.some((one) => one.work_resource_name === STILL_RATING)) continue;
    rate(part.appraisal_elements, 'PROJECT_LEADER');
    part.completed_date = daysFromNow(-13, 10);
  }
}

async function addAppraisals(seeding: SeedWork, sample: SampleReview, staff: readonly WorkResource[]) {
  const { add, addAll, lookup, daysFromNow, work } = seeding;
  const common = templateOf(seeding, sample);
  const [{ enterprise }, business_entity_name] = [common, lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE')];
  const levelOf = (level: Level) => lookup('WORK_APPRAISAL_LEVELS', level);
  const people = named(staff, Object.keys(sample.people));
  const elements = await addAll(
    appraisalElement,
    sample.elements.map(({ name, group, description }, place) => ({
      enterprise,
      business_entity_name,
      element_num: `AE-${101 + place}`,
      element_name: name,
      element_group: lookup('WORK_APPRAISAL_ELEMENT_GROUPS', group),
      description,
      is_enabled: true,
    })),
  );
  const rowsAt = (level: Level) =>
    elements.flatMap(({ _id, element_num, element_name, element_group }, place) => {
      const { asked, scale } = sample.elements[place]!;
      const appraisal_element = { element_id: _id, element_num, element_name };
      const rating_type = lookup('WORK_APPRAISAL_RATING_TYPES', scale);
      return asked[level] ? { appraisal_element, element_group, level: levelOf(level), rating_type } : [];
    });
  const template = await add(appraisalTemplate, {
    ...common,
    business_entity_name,
    template_num: `AT-${common.applicable_year}`,
    template_name: sample.name,
    description: 'The yearly review. Please confirm your step within two weeks.',
    apparaisal_committee: named(staff, sample.committee).map(refOf),
    appraisal_elements: LEVELS.flatMap((level) =>
      rowsAt(level).map((row, place) => ({ ...row, sequence: place + 1, is_mandatory: !place })),
    ),
    rating_adjustment_factors: [{ level: levelOf('SELF'), adjustment_factor: -5 }],
    rating_weightage_factors: LEVELS.map((level, step) => ({
      level: levelOf(level),
      weightage_factor: WEIGHTS[step]!,
    })),
    assigned_resources: people.map((one) => ({ ...refOf(one), assigned_date: daysFromNow(-20, 9), is_enabled: true })),
  });
  await addAll(appraisalScore, scoresFor(template));
  const projectsOf = await ledProjectsOf(
    work,
    template,
    people.map(({ _id }) => _id),
  );
  for (const employee of people) {
    const sheets = sheetsFor(template, employee, projectsOf(employee._id), daysFromNow(0, 0));
    fillIn(seeding, sample, sheets, sample.people[employee.work_resource_name]!);
    const status = lookup('WORK_APPRAISAL_STATUSES', statusOf(sheets.appraisal));
    const { _id } = await add(workAppraisal, { ...sheets.appraisal, status });
    await addAll(
      appraisalPart,
      sheets.parts.map((part) => ({ ...part, work_appraisals_core_id: _id })),
    );
  }
}

async function addSkills(seeding: SeedWork, sample: SampleReview, staff: readonly WorkResource[]) {
  const { add, addAll, lookup, daysFromNow } = seeding;
  const common = templateOf(seeding, sample);
  const business_entity = lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE');
  const people = named(staff, Object.keys(sample.people));
  const scale = ['1', '2', '3', '4', '5'].map((points) => lookup(SKILL_SCALE, points));
  const skills = await addAll(
    skillElement,
    sample.skills.map(([skill_name, group], place) => ({
      enterprise: common.enterprise,
      business_entity_name: business_entity,
      skill_num: String(201 + place),
      skill_name,
      skill_group: lookup('WORK_SKILL_GROUPS', group),
      is_enabled: true,
    })),
  );
  const template = await add(skillTemplate, {
    ...common,
    business_entity,
    department: lookup('WORK_DEPARTMENTS', sample.department),
    template_num: `ST-${common.applicable_year}`,
    template_name: sample.skillsName,
    description: 'The basis for next year’s training plan.',
    weight_for_self: 20,
    weight_for_supervisor: 50,
    weight_for_bu_head: 30,
    skill_elements: skills.map(({ _id, skill_num, skill_name, skill_group }, place) => ({
      skill_element: { element_id: _id, element_num: skill_num, element_name: skill_name },
      element_group: skill_group,
      sequence: place + 1,
      weight: sample.skills[place]![2],
      is_mandatory: place < 2,
    })),
    assigned_resources: people.map((one, place) => ({
      _id: place + 1,
      ...refOf(one),
      ...lastChangeOf(one),
      assigned_date: daysFromNow(-20, 9),
      is_enabled: true,
    })),
  });
  const sheet = skillSheetFor(template, scale);
  for (const [turn, employee] of people.entries()) {
    const raters = SKILL_RATERS.slice(0, turn);
    const skill_elements = sheet.skill_elements.map((row, place) => {
      const ratings = raters.map((rater, shift) => [`rating_${rater}`, scale[2 + ((place + turn + (shift >> 1)) % 3)]]);
      const response = raters.length > 1 ? { response_supervisor: sample.skills[place]![3] } : {};
      return weighed({ ...row, ...Object.fromEntries(ratings), ...response }, template, scale);
    });
    const status = lookup('WORK_SKILL_STATUSES', turn > 2 ? 'COMPLETED' : turn ? 'IN_PROGRESS' : 'OPEN');
    const logged_date = daysFromNow(3 * turn - 20, 9);
    await add(workSkill, { ...sheet, work_resource: refOf(employee), skill_elements, status, logged_date });
  }
}

export default seed('appraisals', 39, async (seeding) => {
  const everybody = await seeding.work.records.find(workResource);
  for (const sample of SAMPLE_REVIEWS) {
    const staff = everybody.filter(({ enterprise }) => enterprise.enterprise_id === sample.enterprise);
    await addAppraisals(seeding, sample, staff);
    await addSkills(seeding, sample, staff);
  }
});
