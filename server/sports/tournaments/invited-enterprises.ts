import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import {
  invitedEnterprise,
  otherEnterpriseParticipant,
  type TournamentEventInvitedEnterprise,
} from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Present } from '../../engine/records/hooks.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import { ofShownMatches } from './hidden-matches.ts';
import { ENTRY_ATTRIBUTES, isInvitedBy, matchToEnter } from './match-entries.ts';

async function presentInvitations({
  records: invitations,
  work,
}: Present<TournamentEventInvitedEnterprise>): Promise<void> {
  const ofMatches = {
    path: 'iot_event.iot_event_id',
    is: invitations.flatMap(({ iot_event }) => iot_event?.iot_event_id ?? []),
  };
  const participants = await work.records.find(eventParticipant, ofMatches, { sort: '_id$1' });
  const freeEntries = await work.records.find(otherEnterpriseParticipant, ofMatches);
  const names = await work.server.enterpriseNames();
  for (const invitation of invitations) {
    const { _id, invited_enterprise_id: id, invited_enterprise_name: name } = invitation;
    const entry =
      participants.find((one) => isInvitedBy(one, invitation)) ??
      freeEntries.find((one) => one.tournament_event_invited_enterprise_id === _id);
    Object.assign(invitation, {
      enterprise: (id !== undefined && names.get(id)) || { enterprise_name: name, short_name: name },
      has_known_teams: id !== undefined && mayActIn(work.caller, id),
      team_display_name: entry?.team.team_name,
      eventParticipantDataObj: entry && { _id: entry._id, team: entry.team },
    });
  }
}

export default [
  collection(invitedEnterprise, {
    access: { write: 'nobody' },
    visible: ofShownMatches('iot_event.iot_event_id'),
    follows: [otherEnterpriseParticipant, eventParticipant],
    sort: 'invited_enterprise_name$1',
    present: presentInvitations,
  }),
  collection(otherEnterpriseParticipant, {
    visible: ofShownMatches('iot_event.iot_event_id'),
    sort: '_id$1',
    attributes: ENTRY_ATTRIBUTES,
    async beforeWrite({ draft, work, before }) {
      if (!before) return void (await matchToEnter(draft.iot_event!, work));
      for (const name of ['tournament_event_invited_enterprise_id', 'invited_enterprise_name', 'iot_event'] as const)
        delete draft[name];
    },
  }),
];
