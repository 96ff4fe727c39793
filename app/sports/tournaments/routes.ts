/*
 * Joins the routes of the tournament records into the one list that this area exports.
 */
import type { Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { tournamentParticipants } from './participants/tournament-participants.ts';
import { tournamentEvents, tournamentEventTickets } from './tournament-events.ts';
import { tournaments } from './tournaments.ts';

/**
 * The router takes the first route that matches, so order matters wherever two patterns could fit
 * the same address.
 */
export default [
  ...recordRoutes(tournaments),
  ...recordRoutes(tournamentParticipants),
  ...recordRoutes(tournamentEvents),
  pageRoute(tournamentEvents, 'create', '/selvano/tournamentevents/create'),
  pageRoute(tournamentEvents, 'edit', '/selvano/tournamentevents/:id/edit'),
  ...recordRoutes(tournamentEventTickets),
] satisfies Routes;
