import { tournamentDefaultsEnum } from '../../../domain/constants/vocabulary.ts';
import { event } from '../../../domain/events/event.ts';
import type { SquadMember } from '../../../domain/sports/teams/squad-member.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import {
  eventParticipant,
  type EventParticipant,
  type MatchRef,
} from '../../../domain/sports/tournaments/event-participant.ts';
import {
  invitedEnterprise,
  otherEnterpriseParticipant,
} from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { tournamentParticipant } from '../../../domain/sports/tournaments/tournament-participant.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { checkChosenFrom, presentEntries } from './squads.ts';

async function tournamentOf({ iot_event_id }: MatchRef, { records }: Work) {
  const { tournament } = (await records.get(event, iot_event_id))!;
  if (!tournament) throw badRequest('Not a tournament event: iot_event');
  return tournament;
}

/** Who may play: the squad registered for the tournament, or in the default tournament the whole team. */
async function squadOf(entry: EventParticipant, { records }: Work): Promise<SquadMember[] | undefined> {
  if (entry.tournament.tournament_name === tournamentDefaultsEnum.NAME)
    return (await records.get(team, entry.team.team_id))?.team_members ?? [];
  const registered = await records.first(tournamentParticipant, {
    all: [
      { path: 'tournament.tournament_id', is: entry.tournament.tournament_id },
      { path: 'team.team_id', is: entry.team.team_id },
      { path: 'is_enabled', is: true },
    ],
  });
  return registered && (registered.stars ?? []);
}

export default [
  collection<EventParticipant>(eventParticipant, {
    owned: ['tournament'],
    attributes: [{ changed: 'eventAttributes', added: 'newEventAttributes' }],
    sort: '_id$1',
    sortAs: { 'enterprise.short_name': 'team.enterprise.short_name', 'team.is_enabled': 'is_enabled' },
    pick: { fields: ['team'] },
    async beforeWrite(draft, work, before) {
      if (before) delete draft.iot_event;
      else draft.tournament = await tournamentOf(draft.iot_event!, work);
      const entry = { ...before, ...draft } as EventParticipant;
      const isNewTeam = entry.team.team_id !== before?.team.team_id;
      const squad = await squadOf(entry, work);
      if (isNewTeam && !squad) throw badRequest('The team is not in the tournament');
      if (isNewTeam && entry.team.sport_id !== entry.iot_event.sport_id)
        throw badRequest('The team plays another sport');
      checkChosenFrom(entry.stars, squad ?? [], (!isNewTeam && before?.stars) || []);
    },
    present: presentEntries,
  }),
  collection(invitedEnterprise, {
    access: { write: 'nobody' },
    follows: [otherEnterpriseParticipant],
    sort: 'invited_enterprise_name$1',
    async present(invitations, { records }) {
      const entries = await records.find(otherEnterpriseParticipant, {
        path: 'tournament_event_invited_enterprise_id',
        is: invitations.map(({ _id }) => _id),
      });
      for (const invitation of invitations) {
        const entry = entries.find((one) => one.tournament_event_invited_enterprise_id === invitation._id);
        invitation.team_display_name = entry?.team.team_name;
        invitation.eventParticipantDataObj = entry && { _id: entry._id, team: entry.team };
      }
    },
  }),
  collection(otherEnterpriseParticipant, { sort: '_id$1' }),
];
