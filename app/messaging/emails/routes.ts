/*
 * Turns the declaration of emails into its routes.
 */
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { emails } from './emails.ts';

export default recordRoutes(emails);
