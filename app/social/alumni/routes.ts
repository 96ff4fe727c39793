import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { distAlumni, rankers } from './honours.ts';
import { teachers } from './teachers.ts';

export default [...recordRoutes(distAlumni), ...recordRoutes(rankers), ...recordRoutes(teachers)];
