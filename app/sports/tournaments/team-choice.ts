/*
 * Makes two linked select fields for forms that enter a team. The value of the first is the query
 * for the second, and changing the enterprise clears the team, so a team of another enterprise
 * cannot stay behind.
 */
import { inject } from '@angular/core';
import type { EnteredTeam } from '../../../domain/sports/tournaments/entered-team.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { TournamentparticipantService } from './participants/tournamentparticipant-service.ts';
import { TournamentsService } from './tournaments-service.ts';

/** The two fields by which a team is entered: its enterprise, then one of that enterprise's teams. */
export const teamChoice = <T extends { team: EnteredTeam }>(sportId: () => number | undefined = () => undefined) =>
  ({
    $enterprise: {
      label: 'COMMON_PAGE_TITLES.ENTERPRISE',
      control: 'select',
      required: true,
      options: ({ enterprise }) => inject(TournamentsService).getEnterprises(enterprise.enterprise_id),
      // With a team set, the enterprise is that team's own; without one it is the enterprise of
      // the form.
      derive: ({ values, enterprise }) => (values.team?.enterprise ?? enterprise).enterprise_id,
      dependsOn: [],
      locked: false,
      clears: ['team' as never],
      view: { text: ({ values }) => values.team?.enterprise.short_name },
    },
    team: {
      label: 'COMMON_PAGE_TITLES.TEAM',
      control: 'select',
      dependsOn: ['$enterprise'],
      // Tests for a number and not for truth, because enterprise 0 is valid and must still load
      // teams. sportId is called at each load.
      options: ({ values: { $enterprise } }) =>
        typeof $enterprise === 'number' ? inject(TournamentparticipantService).getTeams($enterprise, sportId()) : [],
    },
  }) satisfies Record<string, KindField<T>>;
