/*
 * Describes entries of teams in a match as a configured kind: its paths, fields, list and actions,
 * and how the create, edit and view forms differ. On creation, `start` fills the draft from the
 * match, the enterprise then decides which teams and organizers are offered, and the team decides
 * the line-up. The hooks from entry-choices supply those options. In the edit and view forms,
 * enterprise and team are shown as plain values instead of being chosen.
 */
import { eventParticipant, type EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { squadTable } from '../tournaments/participants/squad-table.ts';
import {
  enterprisesList,
  firstOrganizer,
  getOrganizer,
  isInDefaultTournament,
  membersOf,
  namedEnterprise,
  teamsList,
  whyNoTeam,
} from './entry-choices.ts';
import { isOpenToChanges, participantActions } from './participant-actions.ts';
import { PARTICIPANTS_BASE, PARTICIPANTS_LIST, underMatch } from './participant-paths.ts';
import { participantsList } from './participants-list.ts';

const page = 'TOURNAMENT_EVENT_PARTICIPANTS';
/**
 * One squad table for three modes: 'view' is the default under fields, and the create and edit
 * forms put their own in its place. All three take their members from membersOf.
 */
const lineUp = (mode: Mode) =>
  squadTable<EventParticipant>({ page, members: membersOf, asksRole: true, offered: 'MATCHES.WHO_IS_OFFERED' }, mode);

export const eventParticipants = kind(eventParticipant, {
  title: 'COMMON_PAGE_TITLES.PARTICIPANTS',
  recordTitle: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENT_PARTICIPANT',
  base: PARTICIPANTS_BASE,
  paths: {
    list: PARTICIPANTS_LIST,
    create: `${PARTICIPANTS_BASE}/eventparticipants-create`,
    edit: `${PARTICIPANTS_BASE}/eventparticipants-edit/:id`,
    view: `${PARTICIPANTS_BASE}/eventparticipants-view/:id`,
  },
  parent: underMatch,
  module: 'event',
  fields: {
    $tournament: shown('COMMON_PAGE_TITLES.TOURNAMENT', ({ values }) => values.tournament?.tournament_name),
    $event: shown('COMMON_PAGE_TITLES.EVENT', ({ values }) => values.iot_event?.iot_event_name),
    'enterprise.short_name': { ...shown('COMMON_PAGE_TITLES.ENTERPRISE'), in: ['edit', 'view'] },
    $enterprise: {
      label: 'COMMON_PAGE_TITLES.ENTERPRISE',
      in: ['create'],
      control: 'select',
      required: true,
      options: enterprisesList,
      store: 'whole',
      pick: 0,
      // In both cases enterprisesList gives exactly one option, which `pick: 0` refers to, so
      // there is nothing to choose. namedEnterprise injects the route, so this callback also needs
      // an injection context.
      locked: ({ values }) => !!namedEnterprise() || isInDefaultTournament(values),
    },
    'team.team_name': { ...shown('COMMON_PAGE_TITLES.TEAM'), in: ['edit', 'view'] },
    team: {
      label: 'COMMON_PAGE_TITLES.TEAM',
      in: ['create'],
      control: 'select',
      options: teamsList,
      missing: 'FORMS.NOTHING_YET',
      dependsOn: ['$enterprise'],
      // In a tournament with registrations a change of team empties the line-up, so that no
      // players of the former team stay in it. In the default tournament this hook changes
      // nothing.
      changed: ({ values }) => (isInDefaultTournament(values) ? {} : { stars: [] }),
    },
    $whyNoTeam: {
      ...shown('MATCHES.NO_TEAM_TO_ENTER', ({ values }) => values['$whyNoTeam'] as string | undefined),
      in: ['create'],
      wide: true,
      derive: whyNoTeam,
      dependsOn: ['$enterprise'],
      // whyNoTeam gives undefined as long as a team can be chosen, and the row then stays away.
      when: ({ values }) => !!values['$whyNoTeam'],
    },
    organizer: { label: 'COMMON_FIELDS.ORGANIZER', options: getOrganizer, dependsOn: ['$enterprise'] },
    is_enabled: {
      label: 'COMMON_FIELDS.ENABLED',
      in: ['edit', 'view'],
      // The parent match decides: once it is no longer open to changes, the flag can be seen but
      // not switched.
      locked: ({ parent }) => !isOpenToChanges(parent as TournamentEvent),
    },
    attributes: attributesPart(page, 'eventAttributes', 'newEventAttributes'),
    stars: lineUp('view'),
  },
  sortsSheet: true,
  actions: participantActions,
  list: participantsList,
  create: {
    // Copies what the later hooks read from the draft: isInDefaultTournament needs `tournament`,
    // and the shown rows need the names. The match is cut down to a reference, in which sport_id
    // is the bare id and not the sport object.
    start: ({ parent }) => {
      const { _id, iot_event_name, sport_id, tournament } = parent as TournamentEvent;
      return { tournament, iot_event: { iot_event_id: _id, iot_event_name, sport_id: sport_id._id } };
    },
    // Adds the reference to the match that `start` put into the draft, which ties the new entry to
    // its match.
    body: ({ values }) => ({ iot_event: values.iot_event }),
    fields: {
      organizer: { derive: firstOrganizer, locked: false },
      stars: { ...lineUp('create'), locked: ({ values }) => !values.team, missing: 'SPORT_PAGES.TEAM_FIRST' },
    },
    codes: { NOT_POSSIBLE: 'MATCHES.CANCELLED' },
  },
  edit: { title: ({ team }) => team.team_name, fields: { stars: lineUp('edit') } },
  view: {},
  logAs: 'EventParticipantsListComponent',
});
