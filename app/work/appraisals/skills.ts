import { SKILL_RATERS } from '../../../domain/work/appraisals/skill-template.ts';
import {
  isCompletedSheet,
  mayComplete,
  type SkillAppraisalElement,
  type WorkSkill,
  workSkill,
} from '../../../domain/work/appraisals/work-skill.ts';
import { session } from '../../core/session/session.ts';
import { enterpriseLookups } from '../../framework/field-groups/field-group.ts';
import type { Draft, FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { ownRecords, underEmployee } from '../workforce/time-record-fields.ts';
import { raterLabels } from './rater-labels.ts';
import { skillLineFields, skillPhoneLines } from './skill-lines.ts';

const BASE = '/workresourcetransactions/workskills';
const OF_EMPLOYEE = '/workresources/:parentId/workskills';

/** Sent back unchanged, the value would undo what another rater has saved meanwhile. */
const whenChanged =
  (name: 'status' | 'description', valueOf: (sheet: Pick<Draft<WorkSkill>, 'status' | 'description'>) => unknown) =>
  ({ values, record }: FormContext<WorkSkill>) =>
    valueOf(values) === valueOf(record!) ? {} : { [name]: values[name] };

const raterFields = Object.fromEntries(
  SKILL_RATERS.flatMap((rater) => {
    const { response, rating, weighted } = raterLabels(rater);
    return [
      [`response_${rater}`, { label: response }],
      [`rating_${rater}`, { label: rating }],
      [`weight_rating_${rater}`, { label: weighted }],
    ];
  }),
);

async function statusOptions({ enterprise, record }: FormContext<WorkSkill>) {
  const enterpriseId = session.enterpriseId;
  const actor = { enterpriseId, role: session.role };
  const isOffered = !record || isCompletedSheet(record) || mayComplete(record, actor);
  const options = await enterpriseLookups('WORK_SKILL_STATUSES')({ enterprise });
  return options.filter((status) => isOffered || !isCompletedSheet({ status }));
}

export const skills = kind(workSkill, {
  title: 'COMMON_PAGE_TITLES.WORK_SKILL',
  recordTitle: 'WORK_SKILLS.SKILL_APPRAISAL',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    work_resource: shown('WORK_PROJECTS.WORK_RESOURCE'),
    skill_template_name: shown('WORK_SKILLS_TEMPLATES.WORK_TEMPLATE_NAME'),
    applicable_year: shown('COMMON_FIELDS.WORK_APPLICABLE_YEAR'),
    'enterprise.short_name': shown('COMMON_PAGE_TITLES.ENTERPRISE'),
    business_entity: shown('COMMON_FIELDS.BUSINESS_ENTITY'),
    is_enabled: shown('COMMON_FIELDS.ENABLED'),
    status: {
      label: 'COMMON_FIELDS.STATUS',
      options: statusOptions,
      send: whenChanged('status', ({ status }) => status?.lookup_id),
    },
    description: {
      label: 'COMMON_FIELDS.DESCRIPTION',
      send: whenChanged('description', ({ description }) => description || ''),
    },
    skill_elements: lineTable<SkillAppraisalElement, WorkSkill>({
      label: 'COMMON_PAGE_TITLES.WORK_SKILL_ELEMENTS',
      name: 'COMMON_PAGE_TITLES.WORK_SKILL',
      fields: { ...skillLineFields, ...raterFields },
      columns: [
        'skill_element.element_num',
        'skill_element',
        'element_group',
        'sequence',
        'weight',
        ...SKILL_RATERS.map((rater) => `rating_${rater}` as const),
      ],
      phone: skillPhoneLines,
      ids: { VIEW: { dialog: 'exampleModal' } },
    }),
  },
  actions: { EDIT: {}, VIEW: { only: 'tap' } },
  list: {
    columns: 'getSkillsColumnHeaders',
    own: ownRecords,
    picture: () => undefined,
    lines: ['work_resource.work_resource_name', ['skill_template_name.template_name', 'applicable_year'], 'status'],
    links: ['work_resource.work_resource_name'],
    empty: 'WORK_SKILLS.NONE_YET',
  },
  edit: {
    title: (sheet) => sheet.work_resource.work_resource_name,
    reads: true,
    fields: {
      status: {},
      description: {},
      skill_elements: {
        control: () => import('./skill-grid.component.ts').then((file) => file.SkillGridComponent),
        inputs: {},
      },
    },
  },
  view: {},
});

export const skillsOfEmployee = mount(skills, {
  page: 'WORK_RESOURCE_SKILLS',
  rightsPage: 'WORK_SKILLS',
  base: OF_EMPLOYEE,
  parent: underEmployee,
  paths: { list: `${OF_EMPLOYEE}/list` },
});
