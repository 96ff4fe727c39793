/*
 * Declares the list of a match's participants, with one tab for the own teams and one for
 * invitations. `getAllRecords` reads a page for the open tab and, for the other, merely its total,
 * so that both tabs can show a count. Rows of both tabs share one type, and `teamOf` finds the
 * team in either. The module remembers the last tab in `lastView`, written by each fetch and read
 * by `startTab`. The header buttons enter a team or invite others.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { isPossible } from '../../../domain/records/action-rules.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import {
  dayNumber,
  eventParticipant,
  type EventParticipant,
} from '../../../domain/sports/tournaments/event-participant.ts';
import { invitedEnterprise } from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { tournamentEvent, type TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Collections } from '../../core/rest/collections.ts';
import { actions, enabled, fixed, text } from '../../framework/columns/column.ts';
import type { ListContext, ListDeclaration } from '../../framework/lists/list-declaration.ts';
import { ListState } from '../../framework/lists/list-state.ts';
import { pictureAt } from '../teams/pictures.ts';
import { inviteSchools } from '../tournaments/invite-schools.ts';

import { entrantsOf } from './entry-choices.ts';
import { invitationIn } from './participant-rows.ts';

/**
 * Names the first tab and decides in `getAllRecords` which query gets the page.
 */
const MINE = 'mine';

/** A save evicts the kept list; it comes back in the view that the form was opened from. */
let lastView: { readonly matchId: number; readonly tab?: string } | undefined;

/** A page of the open view, and the size of both. */
async function getAllRecords(
  { tab, query, parent, parentQuery, enterprise }: ListContext<EventParticipant>,
  force: boolean,
): Promise<ListReply<EventParticipant>> {
  const [collections, offset, match] = [
    inject(Collections),
    inject(DatesService).ownOffset(),
    parent as TournamentEvent,
  ];
  // Noted before the requests go out, so the view is remembered even if they fail.
  lastView = { matchId: match._id, tab };
  // The `tabs` key is left out of the query that goes to the collection.
  const page = query.filter(([key]) => key !== 'tabs');
  // One row is enough here, because of this reply just `totalCount` is used.
  const count = [['enterprise.enterprise_id', enterprise.enterprise_id], ...parentQuery, ['limit', 1]] as const;
  // The two queries swap roles with the tab: on the own teams `own` gets the page and `invited`
  // the count, otherwise the reverse. The `uninvited_in` condition goes with both forms of the
  // first query, so the count and the rows cover the same entries.
  const [own, invited] = await Promise.all([
    collections.of(eventParticipant).list([...(tab === MINE ? page : count), ['uninvited_in', match._id]], force),
    collections.of(invitedEnterprise).list(tab === MINE ? count : page, force),
  ]);
  // Invitations pass as participants from here on; `invitationIn` recovers their real type.
  const reply = (tab === MINE ? own : invited) as ListReply<EventParticipant>;
  // What the table's switch is locked by.
  const window = {
    tournamentEventCurrentDate: dayNumber(new Date(), offset),
    tournamentEventEndDate: dayNumber(match.end_datetime, offset),
    tournamentEventStatus: match.is_canceled ? 'CANCELED' : '',
  };
  // The rows are copied, so those in the reply stay as they were.
  const rows = reply.rows.map((row) => ({ ...row, ...window }));
  // The order must match that of `tabs`. Three own entries and five invitations give [3, 5],
  // whichever tab is open.
  return { ...reply, rows, tabCounts: [own.totalCount, invited.totalCount] };
}

/** The form serves one enterprise, so it is asked for first where the tournament has teams of several. */
async function enterTeam({ parent, enterprise, pathTo }: ListContext<EventParticipant>): Promise<void> {
  // Injected ahead of the `await` below, after which `inject` would throw.
  const [router, sheet, texts] = [inject(Router), inject(ActionSheet), inject(TranslateService)];
  // Without an argument the form opens for the person's own enterprise; for another one its
  // reference travels in the query.
  const open = (queryParams?: EnterpriseRef) => router.navigate([pathTo('create')], { queryParams });
  const entrants = await entrantsOf(parent as TournamentEvent);
  const others = entrants.filter(({ enterprise_id }) => enterprise_id !== enterprise.enterprise_id);
  // With no other enterprise there is nothing to choose, so the form opens directly. Otherwise the
  // sheet lists the own enterprise first, whether or not `entrants` contains it.
  if (!others.length) return void (await open());
  const entries = [
    { text: enterprise.enterprise_name, handler: () => open() },
    ...others.map((other) => ({ text: other.enterprise_name, handler: () => open(other) })),
  ];
  await sheet.present(entries, texts.instant('MATCHES.WHOSE_TEAM') as string);
}

/**
 * An invitation's team sits in the entry made for it. Before there is one the result can be
 * undefined despite the row's type, which is why the callers use `?.`.
 */
const teamOf = (row: EventParticipant) => invitationIn(row)?.eventParticipantDataObj?.team ?? row.team;

export const participantsList: ListDeclaration<EventParticipant> = {
  title: () => 'COMMON_PAGE_TITLES.PARTICIPANTS',
  columns: [
    text('team.team_name', 'COMMON_PAGE_TITLES.TEAM'),
    text('team.team_short_name', 'ENTERPRISES.SHORT_NAME'),
    text('enterprise.enterprise_name', 'COMMON_PAGE_TITLES.ENTERPRISE', 'enterprise.short_name'),
    fixed(text('tournament.tournament_name', 'COMMON_PAGE_TITLES.TOURNAMENT')),
    enabled,
    actions(),
  ],
  tabs: [
    { name: MINE, label: 'MATCHES.OWN_TEAMS', query: [] },
    {
      name: 'invited',
      label: 'MATCHES.INVITED',
      query: [],
      columns: [
        text('enterprise.enterprise_name', 'COMMON_PAGE_TITLES.ENTERPRISE', 'invited_enterprise_name'),
        fixed(text('team.team_name', 'COMMON_PAGE_TITLES.TEAM')),
        fixed(text('tournament.tournament_name', 'COMMON_PAGE_TITLES.TOURNAMENT')),
        { ...text('is_nonregistered_enterprise', 'NEW_VARIABLES.UNREGISTERED'), type: 'flag' },
        actions(),
      ],
    },
  ],
  // After the invitations of match 12, returning to match 12 opens them again, while match 13 gets
  // undefined and so no remembered tab.
  startTab: ({ parent }) => (lastView?.matchId === parent?._id ? lastView?.tab : undefined),
  cells: {
    'team.team_name': (row) =>
      teamOf(row)?.team_name ?? (inject(TranslateService).instant('MATCHES.NO_TEAM_YET') as string),
    // Falls back to the enterprise's name, where the visible cell says that there is no team yet.
    imageName: (row) => teamOf(row)?.team_name ?? row.enterprise.enterprise_name,
  },
  lines: ['team.team_name', 'enterprise.enterprise_name'],
  picture: (row) => pictureAt(teamOf(row)?.team_image_path, teamOf(row)?.team_image_name),
  empty: 'MATCHES.NO_PARTICIPANTS',
  rowPage: listPageNamesEnum.TOURNAMENT_EVENT_PARTICIPANTS,
  header: {
    CREATE: {
      label: 'COMMON_BUTTONS.BUTTON_CREATE',
      icon: 'plus',
      run: enterTeam,
    },
    INVITE: {
      label: 'TOURNAMENTS.INVITE_SCHOOLS',
      icon: 'envelope-open-text',
      // The general right to edit matches is not enough; this particular match must also allow
      // `invite`.
      right: (context) =>
        context.can(['TOURNAMENT_EVENTS', 'EDIT']) && isPossible(tournamentEvent, 'invite', context.parent!, context),
      // The list is injected before waiting for the dialog. It is marked stale before the tab
      // opens, so that the mark is in place when the tab is asked for. Index 1 is the invitations
      // tab; reordering `tabs` would break this.
      async run({ parent }) {
        const list = inject(ListState);
        await inviteSchools(tournamentEvent, parent!._id);
        list.isStale = true;
        await list.openTab(1);
      },
    },
  },
  fetch: getAllRecords,
};
