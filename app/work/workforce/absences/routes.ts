import { pageRoute, recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { absenceSettings, allowancesOfEmployee } from './absence-settings.ts';
import { absences, absencesOfEmployee } from './absences.ts';

export default [
  ...recordRoutes(absences),
  ...recordRoutes(absencesOfEmployee),
  ...recordRoutes(absenceSettings),
  ...(['list', 'edit', 'view'] as const).map((mode) => pageRoute(allowancesOfEmployee, mode)),
  pageRoute(allowancesOfEmployee, 'create', `${allowancesOfEmployee.base}/create`),
];
