import { event } from '../../../domain/events/event.ts';
import type { EventParticipant, MatchRef } from '../../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEventInvitedEnterprise } from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { notValid } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';

export const ENTRY_ATTRIBUTES = [{ changed: 'eventAttributes', added: 'newEventAttributes' }];

export async function matchToEnter({ iot_event_id }: MatchRef, { records }: Work) {
  const match = (await records.get(event, iot_event_id))!;
  if (!match.tournament) throw notValid('iot_event');
  return match;
}

/** The link is derived, so it holds whether the invitation or the entry came first. */
export const isInvitedBy = ({ iot_event, team }: EventParticipant, invitation: TournamentEventInvitedEnterprise) =>
  invitation.iot_event.iot_event_id === iot_event?.iot_event_id &&
  invitation.invited_enterprise_id === team.enterprise.enterprise_id;
