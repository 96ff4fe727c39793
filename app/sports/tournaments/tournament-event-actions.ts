/*
 * Holds the actions on a tournament's matches and the paths they lead to. The sport decides much
 * of it: sportOf looks the match's sport up among those its enterprise plays, and the answer picks
 * either the sports view or the plain record, or the statistics page. Functions that wait for this
 * lookup take what they need from inject() beforehand. The table at the end ties the actions to
 * rights and to the state of the match.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { hasStatistics, statsRouteOf } from '../../../domain/sports/tournaments/stats-redirect.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import type { RecordAction, RecordActionTable } from '../../framework/actions/record-action.ts';
import type { PageContext } from '../../framework/kinds/kind.ts';
import { EnterpriseSports } from '../../social/index.ts';
import { StatsEntryRights } from '../statistics/entry-rights.ts';
import { isOver } from './status-text.ts';

type Action = RecordAction<TournamentEvent>;
type Context = PageContext<TournamentEvent>;

export const matchViewPath = (id: number) => `/sports/sporttournamenteventview/view/${id}`;

/**
 * Gives a UrlTree and not a text, so that the menu's query parameters travel with the path.
 */
const withMenu = (path: string, { menuQuery }: Context) =>
  inject(Router).createUrlTree([path], { queryParams: menuQuery });

/** The match's sport, if its enterprise plays that. */
async function sportOf({ sport_id, enterprise }: TournamentEvent) {
  const sports = await inject(EnterpriseSports).getUserSportslist(enterprise.enterprise_id);
  // A match without a sport compares with undefined and so finds none.
  return sports.find(({ _id }) => _id === sport_id?._id);
}

async function redirectToStatsPage(match: TournamentEvent): Promise<void> {
  // Both are taken before the first await, since the injection context is gone after it and
  // inject() would throw.
  const [router, texts] = [inject(Router), inject(TranslateService)];
  const sport = await sportOf(match);
  // Without a played sport there is no statistics page to pick, so the call ends quietly where it
  // is.
  if (!sport) return;
  const queryParams = { eventId: match._id, eventName: match.iot_event_display_name };
  // The page is found from the sport's NAME, with the translator handed over as a plain function;
  // the match travels in the query parameters.
  await router.navigate([statsRouteOf(sport.NAME, (key) => texts.instant(key) as string)], { queryParams });
}

export const viewMatch: Action = { go: ({ _id }, context) => withMenu(matchViewPath(_id), context) };

/** A match without a sport that is played here opens as a plain record. */
export const matchPagePath = async (match: TournamentEvent): Promise<string> =>
  (await sportOf(match)) ? matchViewPath(match._id) : `/tournamentevents/tournamentevents/${match._id}/view`;

export async function openMatch(match: TournamentEvent): Promise<void> {
  // Taken first for the same reason as in redirectToStatsPage. The lookup inside matchPagePath
  // still starts in the context, as it is called before anything is awaited.
  const router = inject(Router);
  await router.navigateByUrl(await matchPagePath(match));
}

export const cancelMatch: Action = {
  action: 'cancel',
  label: 'TOURNAMENTS.CALL_OFF_MATCH',
  icon: 'calendar-xmark',
  right: ['TOURNAMENT_EVENTS', 'CANCEL'],
  confirm: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_CANCEL',
  declined: 'reload',
  send: () => ({ is_canceled: true }),
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CANCEL',
  logAs: 'changeStatusYtstoCancel',
};

const PARTICIPANTS = 'COMMON_PAGE_TITLES.PARTICIPANTS';

/**
 * Shared settings stand at the top of an entry, and those for the sheet or the view page stand
 * under their own keys. CANCELLED spreads cancelMatch into a new object, so cancelMatch itself
 * stays without the view settings.
 */
export const matchActions: RecordActionTable<TournamentEvent> = {
  CANCELLED: { ...cancelMatch, view: { declined: 'back', after: 'back' } },
  EDIT: { view: { go: ({ _id }) => `/selvano/tournamentevents/${_id}/edit` } },
  EVENT_PARTICIPANTS: {
    right: ['TOURNAMENT_EVENT_PARTICIPANTS', 'VIEW'],
    go: ({ _id }, context) =>
      withMenu(
        `/tournamentevents/tournamentevents/${_id}/tournamenteventparticipants/selvanotournamenteventparticipants-list`,
        context,
      ),
    sheet: { label: PARTICIPANTS },
    view: {
      label: PARTICIPANTS,
      // On the view page, matches that are canceled or closed do not offer their participants.
      when: (match) => !isOver(match),
      go: ({ _id }) => `/selvano/tournamentevents/${_id}/ioteventparticipants/ioteventsioteventparticipants-list`,
    },
  },
  VIEW: viewMatch,
  ACTIVATE: { sheet: false, view: false },
  INACTIVATE: { sheet: false, view: false },
  STATS_CREATE: {
    label: 'SPORTS_STATS.EVENT_STATS',
    right: ['TOURNAMENT_EVENT_STATS', 'VIEW'],
    // The entry right is looked up just for matches that have statistics at this time. The sheet's
    // own condition asks for the statistics alone.
    when: (match, { now }) => hasStatistics(match, now) && inject(StatsEntryRights).mayEnter(match.sport_id._id),
    sheet: { when: (match, { now }) => hasStatistics(match, now) },
    run: redirectToStatsPage,
  },
};
