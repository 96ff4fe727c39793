import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { visitorHistories } from './visitor-histories.ts';

export default recordRoutes(visitorHistories);
