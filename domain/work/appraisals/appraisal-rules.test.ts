import { expect, it } from 'vitest';
import { levelScore, overallScore } from './appraisal-scores.ts';
import {
  advanced,
  lacksResponse,
  ownStep,
  type Progress,
  type Roles,
  shownLevels,
  statusOf,
  STEPS,
} from './appraisal-steps.ts';
import { type AppraisalTemplateElement, byElementOrder, LEVELS } from './appraisal-template.ts';
import type { AppraisalElementRating } from './appraisal.ts';
import { skillRolesOf } from './work-skill.ts';

const person = (work_resource_id: number) => ({ work_resource_id, work_resource_name: '' });
const code = (lookup_name: string, lookup_id = 0) => ({ lookup_id, lookup_name });
const scale = (...names: string[]) => names.map((name, place) => code(name, place + 1));
const after = (steps: number) => Object.fromEntries(LEVELS.slice(0, steps).map((level) => [STEPS[level].date, 'then']));
const roles = {
  work_resource: person(1),
  supervisor: person(2),
  department_head: person(3),
  apparaisal_committee: [person(4)],
  is_enabled: true,
};

it('shows raters the blocks up to their highest role, and opens each block at its step only', () => {
  const readers = [1, 2, 3, 4, 9, undefined];
  expect(readers.map((id) => shownLevels(roles, id, true).length)).toEqual([2, 3, 4, 5, 5, 5]);
  // Somebody who leads a project.
  expect(shownLevels(roles, 9, false)).toHaveLength(2);
  const open = (id: number | undefined, of = roles) =>
    [0, 1, 2, 3, 4, 5].filter((steps) => ownStep({ ...of, ...after(steps) }, id));
  expect(readers.map((id) => open(id))).toEqual([[0], [2], [3], [4], [], []]);

  const supervisorOnCommittee = { ...roles, apparaisal_committee: [person(2)] };
  expect([shownLevels(supervisorOnCommittee, 2, false).length, open(2, supervisorOnCommittee)]).toEqual([5, [2, 4]]);
  expect(open(1, { ...roles, is_enabled: false })).toEqual([]);
  // Whoever is named for their own appraisal takes its first step only.
  const own = {
    ...roles,
    supervisor: person(1),
    department_head: person(1),
    apparaisal_committee: [person(1), person(4)],
  };
  expect([open(1, own), open(4, own)]).toEqual([[0], [4]]);
});

it('passes over the steps that nobody can take, except the committee’s', () => {
  const alone: Roles & Progress = {
    ...roles,
    supervisor: undefined,
    department_head: undefined,
    apparaisal_committee: [],
  };
  const cases = [advanced(alone, false, 'now'), advanced({ ...alone, ...after(1) }, true, 'now')];
  cases.push(advanced({ ...alone, ...after(1) }, false, 'now'));
  expect(cases.map(statusOf)).toEqual(['ASSIGNED', 'SELF_DONE', 'DEPARTMENT_HEAD_DONE']);
});

it.each([
  [3, 0, '', true],
  [3, 2, undefined, true],
  [3, 0, ' ', false],
  [3, 1, '', false],
  [3, 5, '', false],
  [1, 0, '', true],
])('on a scale of %i, rating %i with the response %j lacks a response: %s', (length, place, element_value, lacks) => {
  const rating_options = scale('A', 'B', 'C').slice(0, length);
  expect(lacksResponse({ rating_options, rating_value: rating_options[place], element_value })).toBe(lacks);
});

it('orders elements by level, group and sequence', () => {
  const rows = (['BX1', 'AY2', 'AX10', 'AX3'] as const).map(
    (key) => ({ key, level: code(key[0]!), element_group: code(key[1]!), sequence: +key.slice(2) }) as unknown,
  ) as (AppraisalTemplateElement & { key: string })[];
  expect(rows.toSorted(byElementOrder).map(({ key }) => key)).toEqual(['AX3', 'AX10', 'AY2', 'BX1']);
});

it('scores points upwards and grades downwards, then adjusts and weighs the levels', () => {
  const [points, grades] = [scale('1', '2', '3', '4', '5'), scale('BEST', 'GOOD', 'FAIR', 'POOR')];
  const row = (level: string, rating_options: typeof points, place: number) =>
    ({ level: code(level), rating_options, rating_value: rating_options[place] }) as AppraisalElementRating;
  const rows = [row('SELF', points, 4), row('SELF', points, 2), row('SELF', points, -1), row('SUPERVISOR', grades, 2)];
  const factors = {
    rating_adjustment_factors: [{ level: code('SELF'), adjustment_factor: -10 }],
    rating_weightage_factors: [
      { level: code('SELF'), weightage_factor: 1 },
      { level: code('SUPERVISOR'), weightage_factor: 3 },
      { level: code('BU_HEAD'), weightage_factor: 5 },
    ],
  };
  expect(LEVELS.map((level) => levelScore(rows, level, factors))).toEqual([70, undefined, 50, undefined, undefined]);
  expect([overallScore(rows, factors), overallScore(rows, { ...factors, rating_weightage_factors: [] })]).toEqual([
    55, 60,
  ]);
});

it('takes the skill raters from the last enabled employment profile', () => {
  const employment_profile = [
    { is_enabled: true, supervisor: person(2), department_head: person(2) },
    { is_enabled: true, department_head: person(3) },
    { is_enabled: false, supervisor: person(4) },
  ];
  const rolesOf = (id?: number) => skillRolesOf({ _id: 1, employment_profile }, id);
  expect([1, 2, 3, 4, undefined].map(rolesOf)).toEqual([['self'], [], ['bu_head'], [], []]);
  expect(skillRolesOf({ _id: 3, employment_profile }, 3)).toEqual(['self']);
});
