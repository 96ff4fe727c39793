import { recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { customScreens } from './custom-screens.ts';

export default [...recordRoutes(customScreens)];
