import type { StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { event } from '../../events/event.ts';
import { flag, image, lines, list, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import type { EnteredTeam } from './entered-team.ts';
import { matchRef, unlessCancelled, type MatchRef } from './event-participant.ts';

/** An invitation to a match, made by its `invite` action. The record is the host's; replies name the invited enterprise. */
export interface TournamentEventInvitedEnterprise extends TenantRecord {
  tournament: { tournament_id: number; tournament_name: string };
  iot_event: MatchRef;
  /** Absent for an enterprise without an account. */
  invited_enterprise_id?: number;
  invited_enterprise_name: string;
  /** It has no account here, so the host enters its team. */
  is_nonregistered_enterprise: boolean;
  /** In replies: the reader may act in the invited enterprise, and so can enter one of its team records. */
  has_known_teams?: boolean;
  /** In replies, once a team is entered. */
  team_display_name?: string;
  /** An `EventParticipant`, or without a `team_id` an `OtherEnterpriseParticipant`. */
  eventParticipantDataObj?: { _id: number; team: OtherEnterpriseParticipant['team'] & Partial<EnteredTeam> };
}

export const invitedEnterprise = core<TournamentEventInvitedEnterprise>({
  path: 'tournamenteventinvitedenterprises',
  display: 'invited_enterprise_name',
  page: 'TOURNAMENT_EVENT_PARTICIPANTS',
  fields: {
    tournament: reference('tournaments', { id: 'tournament_id', copy: ['tournament_name'] }),
    iot_event: matchRef,
    invited_enterprise_name: text({ required: true, max: 120 }),
    is_nonregistered_enterprise: flag(true),
  },
  indexed: ['iot_event.iot_event_id'],
});

export interface OtherEnterprisePlayer {
  _id?: number;
  f_name: string;
  l_name: string;
  nick_name?: string;
  user_type: string;
  player_image?: { image_path: string; image_name: string };
}

/** "Lee Ann(Al)". */
export const playerTitle = ({
  f_name,
  l_name,
  nick_name,
}: Pick<OtherEnterprisePlayer, 'f_name' | 'l_name' | 'nick_name'>) =>
  `${l_name} ${f_name}${nick_name ? `(${nick_name})` : ''}`;

/** The team of an invited enterprise that has no team records here: one for each invitation. */
export interface OtherEnterpriseParticipant extends TenantRecord {
  tournament_event_invited_enterprise_id: number;
  /** Both are the invitation's, set by the server. */
  invited_enterprise_name: string;
  iot_event: MatchRef;
  team: { team_name: string; team_short_name: string };
  players: OtherEnterprisePlayer[];
  attributes?: StoredAttribute[];
}

export const otherEnterpriseParticipant = core<OtherEnterpriseParticipant>({
  path: 'eventparticipantentries',
  display: 'team.team_name',
  page: 'TOURNAMENT_EVENT_PARTICIPANTS',
  json: 'eventParticipantData',
  fields: {
    tournament_event_invited_enterprise_id: reference('tournamenteventinvitedenterprises', {
      flat: true,
      required: true,
      copy: ['invited_enterprise_name', 'iot_event'],
    }),
    'team.team_name': text({ required: true, max: 80 }),
    'team.team_short_name': text({ required: true, max: 20 }),
    players: lines<OtherEnterprisePlayer>({
      max: 200,
      fields: {
        user_type: text({ required: true, max: 60 }),
        f_name: text({ required: true, max: 60 }),
        l_name: text({ required: true, max: 60 }),
        nick_name: text({ max: 60 }),
        'player_image.image_path': image('imageFile', 'player_image.image_name', { public: true }),
      },
    }),
    attributes: list(),
  },
  parent: { core: event, by: 'iot_event.iot_event_id' },
  actions: { CREATE: unlessCancelled },
  unique: [['tournament_event_invited_enterprise_id']],
  indexed: ['iot_event.iot_event_id'],
});
