/*
 * Settles which actions a row of the participants list offers and where they lead. A row is either
 * an entry or an invitation, and `invitationIn` and `knownTeamIn` tell the cases apart. Where a
 * team record is known, viewing and editing use the participant's ordinary pages; otherwise they
 * use the free-entry pages, which are found by the invitation. Many of the callbacks call
 * `inject`, so they have to run in an injection context.
 */
import { inject } from '@angular/core';
import { Router, type UrlTree } from '@angular/router';
import { isPossible } from '../../../domain/records/action-rules.ts';
import {
  eventParticipant,
  isEntryOpen,
  type EventParticipant,
} from '../../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { RecordActionTable } from '../../framework/actions/record-action.ts';
import type { PageContext } from '../../framework/kinds/kind.ts';
import { TeamPages } from '../teams/team-pages.ts';
import { EventParticipantService } from './event-participant-service.ts';
import { freeEntryUrl, type FreeEntryPage } from './participant-paths.ts';
import { invitationIn, knownTeamIn } from './participant-rows.ts';

type Row = EventParticipant;
type Context = PageContext<Row>;

/**
 * The cast relies on the list being mounted under a match, which makes the parent a match.
 */
const matchOf = ({ parent }: Context) => parent as TournamentEvent;
const urlOf = (path: string, queryParams: object): UrlTree => inject(Router).createUrlTree([path], { queryParams });

/** By the person's own calendar. Needs an injection context. */
export const isOpenToChanges = (match: TournamentEvent): boolean =>
  isEntryOpen(match, new Date(), inject(DatesService).ownOffset());

/** Beside the list. */
const freeEntry = (page: FreeEntryPage, row: Row, { pathTo }: Context) =>
  freeEntryUrl(page, row._id, invitationIn(row)!, pathTo('list').replace(/\/[^/]*$/, ''));

/**
 * An invitation with a known team opens that team just as an entry does, because `knownTeamIn`
 * looks inside the invitation.
 */
function viewAction(row: Row, context: Context): Promise<unknown> {
  const known = knownTeamIn(row);
  if (!known) return inject(Router).navigateByUrl(freeEntry('view', row, context));
  return inject(TeamPages).open(known.teamId, row.iot_event.sport_id, context.menuQuery, context.pathTo('view', known));
}

/**
 * The query reaches the ordinary form alone; the address of a free entry carries its own
 * parameters and leaves this one out.
 */
function editUrl(row: Row, context: Context, query: object = {}): UrlTree {
  const known = knownTeamIn(row);
  return known ? urlOf(context.pathTo('edit', known), query) : freeEntry('edit', row, context);
}

/**
 * An entry is itself a team, so it passes at once. An invitation passes when it carries the entry
 * made for it.
 */
const hasTeam = (row: Row) => !invitationIn(row) || !!invitationIn(row)!.eventParticipantDataObj;

export const participantActions: RecordActionTable<Row> = {
  ENTER_TEAM: {
    label: 'MATCHES.ENTER_TEAM',
    icon: 'user-plus',
    right: 'CREATE',
    when: (row, context) => !hasTeam(row) && isPossible(eventParticipant, 'CREATE', row, context, context.parent),
    // The invitation can be asserted because `when` admits rows without a team, and those are
    // invitations. With known teams the ordinary form opens, with the invited enterprise in the
    // query.
    go: (row, context) =>
      invitationIn(row)!.has_known_teams
        ? urlOf(context.pathTo('create'), row.enterprise)
        : freeEntry('create', row, context),
  },
  EDIT: {
    when: hasTeam,
    // The list passes the match's status along with the address. The sheet below has the stricter
    // condition that the match is still open to changes.
    go: (row, context) => editUrl(row, context, { tournament_event_status: matchOf(context).statusDisplay }),
    sheet: { when: (row, context) => hasTeam(row) && isOpenToChanges(matchOf(context)), go: editUrl },
  },
  LUMORABOARD: {
    right: () => inject(RightsService).page('LUMORA'),
    guest: 'sign-in',
    when: (row, context) => !invitationIn(row) && isOpenToChanges(matchOf(context)),
    go: ({ tournament, iot_event: { iot_event_id: eventId }, team }) =>
      urlOf(`/selvano/tournamentevents/${eventId}/lumora/ioteventslumora-list`, {
        tournamentId: tournament.tournament_id,
        eventId,
        teamId: team.team_id,
      }),
  },
  VIEW: {
    // If `hasTeam` fails, the row is an invitation, so the assertion holds.
    when: (row) => hasTeam(row) || invitationIn(row)!.is_nonregistered_enterprise,
    run: viewAction,
    logAs: 'viewAction',
  },
  LINE_UP: {
    label: 'MATCHES.LINE_UP',
    icon: 'list-ol',
    right: 'VIEW',
    // Stricter than `hasTeam`: a free entry can have a team name but no team id, and then there is
    // no line-up to open.
    when: (row) => !!knownTeamIn(row),
    go: (row, { pathTo, menuQuery }) => urlOf(pathTo('view', knownTeamIn(row)), menuQuery),
  },
  CHECKBOX2: {
    sheet: false,
    appliesTo: (row) => !invitationIn(row),
    // Sends the opposite of the row's present state: an enabled entry is sent `false`.
    send: ({ _id, is_enabled }) => inject(EventParticipantService).editstarData(_id, { is_enabled: !is_enabled }),
    logAs: 'getStatusUpdate',
  },
};
