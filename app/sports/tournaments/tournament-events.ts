import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { EVENT_REFUSALS } from '../../../domain/events/event-rules.ts';
import { FACILITY_RESERVED, tournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { actions, figure, fixed, text } from '../../framework/columns/column.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { isOver } from './status-text.ts';
import { cancelMatch, matchActions, matchPagePath, openMatch, viewMatch } from './tournament-event-actions.ts';
import { matchFields } from './tournament-event-fields.ts';
import { matchRows, matchTabs } from './tournament-event-list.ts';

const { PLACE_TAKEN, TOO_FAR_AHEAD, TOO_LONG, TOO_MANY_COORDINATORS } = EVENT_REFUSALS;

const worded = (group: string, ...codes: (number | string)[]) =>
  Object.fromEntries(codes.map((code) => [code, `${group}.${code}`]));

export const tournamentEvents = kind(tournamentEvent, {
  title: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENTS',
  recordTitle: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENT',
  base: '/tournamentevents/tournamentevents',
  paths: { list: '/tournamentevents/tournamentevents/list' },
  module: 'event',
  fields: matchFields,
  sortsSheet: true,
  actions: matchActions,
  list: { ...matchRows, tabs: matchTabs, tiles: true },
  create: {
    codes: {
      ...worded('COMMON_STATUS_CODES', FACILITY_RESERVED),
      ...worded('VALIDATION_MESSAGES', TOO_FAR_AHEAD, 'NOT_POSSIBLE'),
    },
  },
  edit: {
    title: ({ iot_event_name }) => iot_event_name,
    start: ({ record }) => ({ $duration: record!.duration, $keptFacility: record!.facility }),
    codes: {
      ...worded('COMMON_STATUS_CODES', PLACE_TAKEN),
      ...worded('VALIDATION_MESSAGES', TOO_FAR_AHEAD, TOO_LONG, TOO_MANY_COORDINATORS, 'NOT_POSSIBLE'),
    },
  },
  view: {},
  status: { statuses: 'TEAM_STATUSES', toast: 'TOAST_SUCCESS_EDIT', cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE' },
  logAs: 'TournamentEventsListComponent',
});

const listOnly = { create: undefined, edit: undefined, view: undefined, status: undefined };

export const tournamentEventTickets = mount(tournamentEvents, {
  ...listOnly,
  page: 'TOURNAMENT_EVENT_TICKETS',
  title: 'TOURNAMENTS.TICKETS',
  base: '/tournamentevents/tickets',
  paths: { list: '/tournamentevents/tickets/list' },
  actions: { VIEW: viewMatch, CANCELLED: { ...cancelMatch, only: 'table' } },
  list: { rowPage: listPageNamesEnum.TOURNAMENT_EVENT_TICKETS },
  logAs: 'TournamentEventTicketsComponent',
});

/** A part of a tournament's view. */
export const matchesOfTournament = mount(tournamentEvents, {
  ...listOnly,
  base: tournamentEvents.base,
  parent: under(tournament, { key: 'tournament.tournament_id' }),
  actions: { VIEW: { right: ['TOURNAMENTS', 'VIEW'], run: openMatch, sheet: { when: (match) => !isOver(match) } } },
  list: {
    columns: [
      text('iot_event_name', 'COMMON_PAGE_TITLES.EVENT'),
      fixed(text('sport_name', 'COMMON_PAGE_TITLES.SPORT')),
      figure('start_datetime', 'COMMON_FIELDS.START_DATE'),
      figure('end_datetime', 'COMMON_FIELDS.END_DATE'),
      text('statusDisplay', 'COMMON_FIELDS.STATUS'),
      actions(),
    ],
    linkTo: matchPagePath,
    lines: ['iot_event_name', 'sport_name', ['start_datetime', 'statusDisplay']],
    tabs: undefined,
    tiles: undefined,
  },
  logAs: 'TournamentViewComponent',
});
