/*
 * Joins the routes of both kinds of message, proximity messages first.
 */
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { beaconMessages } from './beacon-messages.ts';
import { proximityMessages } from './proximity-messages.ts';

export default [...recordRoutes(proximityMessages), ...recordRoutes(beaconMessages)];
