/*
 * Reads teams and tournament participants through the shared collections for the forms that choose
 * among them. The service holds the two collections and no results of its own; each method turns
 * its arguments into a query or an id and passes it on.
 */
import { inject, Injectable } from '@angular/core';
import { team, type Team } from '../../../../domain/sports/teams/team.ts';
import {
  tournamentParticipant,
  type TournamentParticipant,
} from '../../../../domain/sports/tournaments/tournament-participant.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { Option } from '../../../framework/controls/option.ts';

/** A tournament holds no more teams than this. */
export const MOST_TEAMS = 200;

/** The reads that forms need beside those of the engines. */
@Injectable({ providedIn: 'root' })
export class TournamentparticipantService {
  readonly #participants = inject(Collections).of(tournamentParticipant);
  readonly #teams = inject(Collections).of(team);

  /** The active ones. */
  getTeams(enterpriseId: number, sportId?: number): Promise<Option[]> {
    // Enterprise 0 is a real value here: it sets only_own to true, while any other id leaves that
    // filter undefined. sportId is undefined too when the caller does not narrow by sport.
    return this.#teams.pick<Option>([
      ['enterprise.enterprise_id', enterpriseId],
      ['only_own', enterpriseId === 0 || undefined],
      ['sport_id', sportId],
      ['status.lookup_name', 'ACTIVE'],
    ]);
  }

  getTeamDetails(teamId: number): Promise<Team> {
    return this.#teams.get(teamId);
  }

  async getTournamentParticipants(tournamentId: number, force = false): Promise<TournamentParticipant[]> {
    const query = [
      ['tournament.tournament_id', tournamentId],
      ['limit', MOST_TEAMS],
    ] as const;
    // Gives the rows of one request, capped by the limit of 200, and passes force on to the
    // collection unchanged.
    return (await this.#participants.list(query, force)).rows;
  }
}
