/*
 * Holds the addresses shared by the participants list and the free-entry pages. For match 12 and
 * invitation 7, `freeEntryUrl('view', 7, …)` gives `/selvano/12/freeentry-view` with 7 and the
 * enterprise's name as query parameters.
 */
import { inject } from '@angular/core';
import { Router, type UrlTree } from '@angular/router';
import { tournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { under } from '../../framework/kinds/mount.ts';

export const underMatch = under(tournamentEvent, { key: 'iot_event.iot_event_id' });

export const PARTICIPANTS_BASE = '/selvano/tournamentevents/:parentId/tournamenteventparticipants';
export const PARTICIPANTS_LIST = `${PARTICIPANTS_BASE}/selvanotournamenteventparticipants-list`;

export type FreeEntryPage = 'create' | 'edit' | 'view';

/**
 * What an address needs from a row. Invitations, free entries and sides all fit, since the type
 * asks for no more than these two fields.
 */
interface OfInvitation {
  readonly iot_event: { readonly iot_event_id: number };
  readonly invited_enterprise_name: string;
}

/** These pages know their record by its invitation. Needs an injection context. */
export const freeEntryUrl = (
  page: FreeEntryPage,
  invitedenterpriseid: number,
  { iot_event, invited_enterprise_name }: OfInvitation,
  base = '/selvano',
): UrlTree =>
  inject(Router).createUrlTree([base, iot_event.iot_event_id, `freeentry-${page}`], {
    queryParams: { invitedenterpriseid, intivedenterprisename: invited_enterprise_name },
  });
