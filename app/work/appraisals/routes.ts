import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { appraisalTemplates } from './appraisal-templates.ts';
import { appraisals, appraisalsOfEmployee } from './appraisals.ts';
import { appraisalElements, skillElements } from './elements.ts';
import { skillTemplates } from './skill-templates.ts';
import { skills, skillsOfEmployee } from './skills.ts';

export default [
  ...[appraisals, skills].map(({ base }) => ({
    path: base.slice(1),
    pathMatch: 'full' as const,
    redirectTo: `${base.slice(1)}/list`,
  })),
  ...recordRoutes(appraisals),
  pageRoute(appraisalsOfEmployee, 'list'),
  pageRoute(appraisalsOfEmployee, 'view'),
  ...recordRoutes(skills),
  ...recordRoutes(skillsOfEmployee),
  ...recordRoutes(appraisalElements),
  ...recordRoutes(appraisalTemplates),
  ...recordRoutes(skillElements),
  ...recordRoutes(skillTemplates),
];
