import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { displayMapSettings } from './display-map-settings.ts';

export default recordRoutes(displayMapSettings);
