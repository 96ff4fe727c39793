import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { isDefaultTournament, tournament, type Tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { contactPart } from '../../framework/blocks/record-parts.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { participantRows } from './participant-rows.ts';
import { statusText } from './status-text.ts';
import { matchesOfTournament } from './tournament-events.ts';
import { stateCell } from '../../framework/table/record-state.ts';

const FORMS = ['create', 'edit'] as const;

function primaryContact({ contact_details = [] }: Tournament): string {
  const contact = contact_details.find(({ primary }) => primary) ?? contact_details[0];
  return contact?.lname ?? '';
}

const codes = { 412: 'TOURNAMENTS.TEAM_IN_MATCH' };

export const tournaments = kind(tournament, {
  title: 'TOURNAMENTS.PAGE',
  recordTitle: 'COMMON_PAGE_TITLES.TOURNAMENT',
  base: '/tournaments/tournaments',
  paths: { list: '/tournaments/tournaments/list' },
  fields: {
    tournament_name: {
      label: 'COMMON_PAGE_TITLES.TOURNAMENT',
      in: FORMS,
      locked: ({ record }) => !!record && isDefaultTournament(record),
    },
    $enterprise: {
      ...shown<Tournament>('COMMON_PAGE_TITLES.ENTERPRISE', ({ record }) => record?.enterprise.short_name),
      in: ['view'],
    },
    tournament_type: { label: 'COMMON_FIELDS.TYPE', pick: 0 },
    tournament_subtype: { label: 'COMMON_FIELDS.SUB_TYPE', pick: 0 },
    organizer: { label: 'COMMON_FIELDS.ORGANIZER' },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE' },
    $invited: {
      ...shown<Tournament>('COMMON_BLOCK_TITLES.INVITED', ({ values }) =>
        values.invited_enterprises?.map(({ enterprise }) => enterprise.enterprise_name).join(', '),
      ),
      in: ['view'],
      when: ({ values }) => !!values.invited_enterprises?.length,
    },
    $teams: {
      in: ['view'],
      title: 'COMMON_PAGE_TITLES.PARTICIPANTS',
      when: ({ record }) => !!record && (!isDefaultTournament(record) || !!record.participants?.length),
      block: () => import('./team-cards.component.ts').then((file) => file.TeamCardsComponent),
    },
    $matches: listBlock(matchesOfTournament, { inputs: { toolbar: false } }),
    ...inSection<Tournament>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_type': { label: 'COMMON_ADDRESS_BLOCK.ADDRESS_TYPE', pick: 0 },
      ...addressFields<Tournament>('address', { fields: { 'address.address_line2': { in: [] } } }),
    }),
    contact_details: contactPart('tournaments'),
    attributes: attributesPart('TOURNAMENTS', 'tournamentAttributes', 'newTournamentAttributes'),
    participants: participantRows('create'),
  },
  sortsSheet: true,
  actions: {
    CANCELLED: {
      action: 'cancel',
      label: 'TOURNAMENTS.CALL_OFF',
      icon: 'calendar-xmark',
      confirm: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_CANCEL',
      declined: 'reload',
      send: () => ({ is_canceled: true }),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CANCEL',
      logAs: 'changeStatusYtstoCancel',
    },
    EDIT: {},
    VIEW: {},
    TOURNAMENT_PARTICIPANTS: {
      only: 'table',
      right: ['TOURNAMENT_PARTICIPANTS', 'VIEW'],
      go: ({ _id }, { menuQuery }) =>
        inject(Router).createUrlTree(
          ['/tournaments', _id, 'tournamentparticipants', 'selvanotournamentparticipants-list'],
          { queryParams: menuQuery },
        ),
    },
  },
  list: {
    columns: 'gettournamentColumnHeaders',
    cells: {
      'contact_details.lname': primaryContact,
      statusDisplay: ({ statusDisplay }) => stateCell(statusText(statusDisplay), statusDisplay),
    },
    lines: ['tournament_name', ['start_date', 'end_date'], ['tournament_type', 'tournament_subtype', 'statusDisplay']],
    links: ['tournament_name'],
    rowPage: listPageNamesEnum.TOURNAMENTS,
    empty: 'TOURNAMENTS.NONE',
    tabs: [
      { label: 'TOURNAMENTS.ONGOING', name: 'ACTIVE' },
      { label: 'TOURNAMENTS.SCHEDULED', name: 'FUTURE' },
      { label: 'TOURNAMENTS.CLOSED', name: 'CLOSED' },
    ],
    tiles: true,
  },
  create: {
    codes,
    track: 'TOURNAMENT_CREATE',
    start() {
      const today = inject(DatesService).today();
      return { start_date: today, end_date: today };
    },
  },
  edit: {
    codes,
    track: 'TOURNAMENT_EDIT',
    title: ({ tournament_name }) => tournament_name,
    fields: { participants: participantRows('edit') },
  },
  view: {},
  logAs: 'TournamentsListComponent',
});
