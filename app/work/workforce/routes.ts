import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { workResources } from './work-resources.ts';

export default [...recordRoutes(workResources)];
