/*
 * Describes the record that a host keeps for an invited enterprise, a team with its players, and
 * builds the routes of its create, edit and view pages. The pages are addressed by match and
 * invitation rather than by the record's own id. For edit and view, `entryId` therefore looks the
 * entry up before the page opens and hands its id to the route, or redirects. The create form
 * instead takes the invitation from the query parameters that `freeEntryUrl` writes, so both must
 * agree on the parameter names.
 */
import { inject } from '@angular/core';
import { ActivatedRoute, RedirectCommand, Router, type ResolveFn, type Route } from '@angular/router';
import {
  otherEnterpriseParticipant,
  playerTitle,
  type OtherEnterpriseParticipant,
  type OtherEnterprisePlayer,
} from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { pageRoute } from '../../framework/kinds/record-routes.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { pictureAt } from '../teams/pictures.ts';
import { EventParticipantService } from './event-participant-service.ts';
import { freeEntryUrl, PARTICIPANTS_LIST, underMatch } from './participant-paths.ts';

const page = 'TOURNAMENT_EVENT_PARTICIPANTS';
const dialog = { dialog: 'teamMembersModal' };

const players = lineTable<OtherEnterprisePlayer, OtherEnterpriseParticipant>({
  label: 'MATCHES.PLAYERS',
  name: 'MATCHES.PLAYER',
  ids: { ADD: dialog, EDIT: dialog, DELETE: dialog, VIEW: dialog },
  columns: ['user_type', 'f_name', 'l_name', 'nick_name'],
  phone: (text) => [
    playerTitle({ f_name: text('f_name'), l_name: text('l_name'), nick_name: text('nick_name') }),
    text('user_type'),
  ],
  picture({ f_name, l_name, player_image }) {
    // The folder's place holds the file while a picked photo is unsent.
    const picked: unknown = player_image?.image_path;
    // A player without an image also takes the second branch, since `undefined` is no `Blob`.
    const picture = picked instanceof Blob ? picked : pictureAt(player_image?.image_path, player_image?.image_name);
    return { name: `${f_name} ${l_name}`, picture };
  },
  sheet: true,
  // A new line takes over the user type of the last player in the form: after one of type A and
  // one of type B it starts with B. Without players it starts with no type.
  start: ({ values }) => ({ user_type: values.players?.at(-1)?.user_type }),
  fields: {
    user_type: { label: 'USERS.USER_TYPE' },
    f_name: { label: 'COMMON_FIELDS.FIRST_NAME' },
    l_name: { label: 'COMMON_FIELDS.LAST_NAME' },
    nick_name: { label: 'USERS.NICK_NAME' },
    'player_image.image_path': { label: 'ENTERPRISES.PICTURE', subject: 'f_name' },
  },
});

/** The team and the players that the host enters for an invited enterprise. */
export const freeEntries = kind(otherEnterpriseParticipant, {
  title: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENT_PARTICIPANT',
  base: '/selvano/:parentId',
  paths: {
    list: PARTICIPANTS_LIST,
    create: '/selvano/:parentId/freeentry-create',
    edit: '/selvano/:parentId/freeentry-edit',
    view: '/selvano/:parentId/freeentry-view',
  },
  parent: underMatch,
  module: 'event',
  fields: {
    'iot_event.iot_event_name': { ...shown('COMMON_PAGE_TITLES.EVENT'), in: ['view'] },
    invited_enterprise_name: shown('COMMON_PAGE_TITLES.ENTERPRISE'),
    'team.team_name': { label: 'COMMON_PAGE_TITLES.TEAM' },
    'team.team_short_name': { label: 'ENTERPRISES.SHORT_NAME' },
    attributes: attributesPart(page, 'eventAttributes', 'newEventAttributes'),
    players,
  },
  actions: { EDIT: { go: (entry) => freeEntryUrl('edit', entry.tournament_event_invited_enterprise_id, entry) } },
  create: {
    // Query parameters arrive as text, so an `invitedenterpriseid` of "12" becomes the number 12.
    // The spelling `intivedenterprisename` is the one that `freeEntryUrl` puts in the address;
    // changing it here alone would lose the name.
    start() {
      const { invitedenterpriseid, intivedenterprisename } = inject(ActivatedRoute).snapshot.queryParams;
      return {
        tournament_event_invited_enterprise_id: Number(invitedenterpriseid),
        invited_enterprise_name: intivedenterprisename as string,
      };
    },
    // Adds what ties the new entry to its place: the invitation's number, which `start` put into
    // the values, and the match, which comes from the parent record.
    body: ({ values: { tournament_event_invited_enterprise_id }, parent }) => ({
      tournament_event_invited_enterprise_id,
      iot_event: { iot_event_id: parent!._id },
    }),
    codes: { NOT_POSSIBLE: 'MATCHES.CANCELLED' },
  },
  edit: {},
  view: {},
  logAs: 'OtherEnterpriseParticipantComponent',
});

/** Finds the entry of the address's invitation. While there is none, those who may enter one get the form for it. */
const entryId: ResolveFn<string> = async ({ params, queryParams }) => {
  // Everything is injected before the first `await`, because the injection context is gone once
  // the function resumes.
  const [service, router, notices] = [inject(EventParticipantService), inject(Router), inject(UiUtilsService)];
  const [logger, mayEnter] = [inject(LoggerService), inject(RightsService).can(page, 'CREATE')];
  try {
    const match = await service.getEventDetails(params['parentId'] as string);
    // A missing or non-numeric parameter gives NaN, which becomes 0. As 0 is falsy, the redirect
    // to the create form is then ruled out.
    const invitationId = Number(queryParams['invitedenterpriseid']) || 0;
    const entry = await service.getOtherEnterpriseParticipant(invitationId, match.enterprise.enterprise_id);
    // An existing entry wins before the right and the cancellation are looked at, so it still
    // opens for a canceled match. The query is passed on with the redirect below because the
    // create form's `start` reads it.
    if (entry) return String(entry._id);
    if (invitationId && mayEnter && !match.is_canceled)
      return new RedirectCommand(router.createUrlTree(['/selvano', match._id, 'freeentry-create'], { queryParams }));
    notices.displayWarningMessage('MATCHES.NO_TEAM_YET');
  } catch (error) {
    logger.setLoggerError(freeEntries.logAs!, 'getViewDetails', error);
    notices.displayWarningMessage('RECORDS.FAILED');
  }
  // Both warnings end here. The person stays at the current address, or goes to the start page
  // when this was the first address opened and there is none to stay at.
  return new RedirectCommand(router.parseUrl(router.navigated ? router.url : '/'));
};

export const freeEntryRoutes = (base: string): Route[] =>
  (['create', 'edit', 'view'] as const).map((mode) => {
    const route = pageRoute(freeEntries, mode, `${base}/freeentry-${mode}`);
    // The create route must do without `entryId`: finding no entry, it would redirect to this very
    // route again. The spread keeps the resolvers that `pageRoute` set.
    return mode === 'create' ? route : { ...route, resolve: { ...route.resolve, id: entryId } };
  });
