import { recordRoutes } from '../framework/kinds/record-routes.ts';
import { fiscalYears } from './fiscal-years.ts';
import { glAccountClasses } from './gl-account-classes.ts';

export default [...recordRoutes(fiscalYears), ...recordRoutes(glAccountClasses)];
