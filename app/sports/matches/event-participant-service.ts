import { inject, Injectable } from '@angular/core';
import { eventParticipant, type EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import {
  otherEnterpriseParticipant,
  type OtherEnterpriseParticipant,
} from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { tournamentEvent, type TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { Collections } from '../../core/rest/collections.ts';

/** A team in a match, whichever way it was entered. */
export type Side = EventParticipant | OtherEnterpriseParticipant;

export const isFreeEntry = (side: Side): side is OtherEnterpriseParticipant => !('team_id' in side.team);

/** A tournament holds no more teams than this. */
const MOST_TEAMS = 200;

/** What pages need beside the requests of the engines. */
@Injectable({ providedIn: 'root' })
export class EventParticipantService {
  readonly #matches = inject(Collections).of(tournamentEvent);
  readonly #participants = inject(Collections).of(eventParticipant);
  readonly #freeEntries = inject(Collections).of(otherEnterpriseParticipant);

  getEventDetails(eventId: number | string): Promise<TournamentEvent> {
    return this.#matches.get(eventId);
  }

  /** The teams that play: disabled entries are left out. */
  async getSides({ _id, enterprise }: TournamentEvent): Promise<Side[]> {
    const ofMatch = [
      ['enterprise.enterprise_id', enterprise.enterprise_id],
      ['iot_event.iot_event_id', _id],
      ['limit', MOST_TEAMS],
    ] as const;
    const [known, free] = await Promise.all([
      this.#participants.list([...ofMatch, ['is_enabled', true]]),
      this.#freeEntries.list(ofMatch),
    ]);
    return [...known.rows, ...free.rows];
  }

  editstarData(id: number, change: Pick<EventParticipant, 'is_enabled'>): Promise<EventParticipant> {
    return this.#participants.patch(id, change);
  }

  /** Nothing while no team has been entered for the invitation. */
  async getOtherEnterpriseParticipant(
    invitationId: number | string,
    hostId: number,
  ): Promise<OtherEnterpriseParticipant | undefined> {
    const query = [
      ['enterprise.enterprise_id', hostId],
      ['tournament_event_invited_enterprise_id', invitationId],
    ] as const;
    return (await this.#freeEntries.list(query, true)).rows[0];
  }
}
