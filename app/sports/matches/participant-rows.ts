import type { EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEventInvitedEnterprise } from '../../../domain/sports/tournaments/invited-enterprise.ts';

/** The list has two views: the rows of one are entries, those of the other invitations. */
export const invitationIn = (row: EventParticipant): TournamentEventInvitedEnterprise | undefined =>
  'invited_enterprise_name' in row ? (row as unknown as TournamentEventInvitedEnterprise) : undefined;

/** The row's `EventParticipant` and its team record, where it has them. */
export function knownTeamIn(row: EventParticipant): { _id: number; teamId: number } | undefined {
  const entry = invitationIn(row) ? invitationIn(row)!.eventParticipantDataObj : row;
  return entry?.team.team_id === undefined ? undefined : { _id: entry._id, teamId: entry.team.team_id };
}
