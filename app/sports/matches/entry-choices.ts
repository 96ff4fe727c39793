/*
 * Works out what can be chosen when a team is entered in a match: enterprises, teams, squad
 * members and organizers. Most answers branch on the tournament: in the default one teams come
 * straight from the enterprise, in others only from the registrations. Teams already in the match
 * are then taken out. Each function calls inject, directly or through a helper, before its first
 * await, because the injection context is gone afterwards; keep that order when adding steps.
 */
import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { EnterpriseRef, NamedPerson } from '../../../domain/records/references.ts';
import type { SquadMember } from '../../../domain/sports/teams/squad-member.ts';
import { eventParticipant, type EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { isDefaultTournament } from '../../../domain/sports/tournaments/tournament.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Option } from '../../framework/controls/option.ts';
import type { Draft, FormContext } from '../../framework/forms/form-context.ts';
import { MOST_TEAMS, TournamentparticipantService } from '../tournaments/participants/tournamentparticipant-service.ts';

/** What the form of a match's entry offers. All of these are hooks: they need an injection context. */
type Context = FormContext<EventParticipant>;

/**
 * The form's parent record is the match; the cast holds only for forms that are opened under one.
 */
const matchOf = ({ parent }: Context) => parent as TournamentEvent;

/**
 * False while the tournament is still missing from the draft.
 */
export const isInDefaultTournament = ({ tournament }: Pick<Draft<EventParticipant>, 'tournament'>) =>
  !!tournament && isDefaultTournament(tournament);

const asOption = (enterprise: EnterpriseRef) => ({
  ...enterprise,
  ID: enterprise.enterprise_id,
  NAME: enterprise.short_name,
});

/** The enterprise that the address names, as an invitation's row does. */
export function namedEnterprise(): EnterpriseRef | undefined {
  // Query parameters arrive as text, so the id is converted: '12' becomes 12. The names fall back
  // to empty text, and without an id there is no enterprise at all.
  const { enterprise_id, enterprise_name = '', short_name = '' } = inject(ActivatedRoute).snapshot.queryParams;
  return enterprise_id ? { enterprise_id: Number(enterprise_id), enterprise_name, short_name } : undefined;
}

/** Whose team it is. */
export const entrantId = ({ values, record }: Context): number | undefined =>
  (record?.enterprise ?? (values['$enterprise'] as EnterpriseRef | undefined))?.enterprise_id;

async function registeredFor({ tournament }: TournamentEvent) {
  const all = await inject(TournamentparticipantService).getTournamentParticipants(tournament.tournament_id);
  // A registration without the flag counts as enabled; only an explicit false removes it.
  return all.filter(({ is_enabled }) => is_enabled !== false);
}

/** The ids of the teams that are in the match: each plays once. */
async function enteredIn({ _id, enterprise }: TournamentEvent): Promise<ReadonlySet<number>> {
  // There is no filter on is_enabled, so a disabled entry still takes up its team. The enterprise
  // is the one on the match, not that of the entered team.
  const query = [
    ['enterprise.enterprise_id', enterprise.enterprise_id],
    ['iot_event.iot_event_id', _id],
    ['limit', MOST_TEAMS],
  ] as const;
  const { rows } = await inject(Collections).of(eventParticipant).list(query);
  return new Set(rows.map(({ team }) => team.team_id));
}

/** The enterprises that have a team of the match's sport left in its tournament, such as the host's children. */
export async function entrantsOf(match: TournamentEvent): Promise<EnterpriseRef[]> {
  // Both helpers start at once, which also keeps their inject calls ahead of the await.
  const [registered, entered] = await Promise.all([registeredFor(match), enteredIn(match)]);
  const ofSport = registered.filter(({ team }) => team.sportId === match.sport_id._id && !entered.has(team.team_id));
  // The map keeps one entry per enterprise. If teams 4 and 5 belong to enterprise 1 and team 9 to
  // enterprise 2, and 4 is entered already, the result is enterprises 1 and 2.
  return [...new Map(ofSport.map(({ enterprise }) => [enterprise.enterprise_id, enterprise])).values()];
}

export async function enterprisesList(context: Context): Promise<Option[]> {
  const [named, { enterprise }] = [namedEnterprise(), context];
  // An enterprise named by the address wins over the form's own, whatever the tournament. Here no
  // registration is looked up.
  if (named || isInDefaultTournament(matchOf(context))) return [asOption(named ?? enterprise)];
  const registered = await registeredFor(matchOf(context));
  // Otherwise the form's own enterprise is the sole candidate, and an empty list means that it has
  // no enabled registration.
  return registered.some((one) => one.enterprise.enterprise_id === enterprise.enterprise_id)
    ? [asOption(enterprise)]
    : [];
}

async function teamsOfSport(context: Context): Promise<Option[]> {
  const [match, enterpriseId] = [matchOf(context), entrantId(context)];
  // No enterprise chosen yet, so there is nothing to look up.
  if (enterpriseId === undefined) return [];
  if (isInDefaultTournament(match))
    return inject(TournamentparticipantService).getTeams(enterpriseId, match.sport_id._id);
  return (await registeredFor(match))
    .filter(({ enterprise, team }) => enterprise.enterprise_id === enterpriseId && team.sportId === match.sport_id._id)
    .map(({ team }) => ({ ...team, ID: team.team_id, NAME: team.team_short_name }));
}

export async function teamsList(context: Context): Promise<Option[]> {
  const [teams, entered] = await Promise.all([teamsOfSport(context), enteredIn(matchOf(context))]);
  // An option's ID may be text, while the set holds numbers and compares strictly: has('7') would
  // miss 7.
  return teams.filter(({ ID }) => !entered.has(Number(ID)));
}

/** The text that tells what to do where there is no team to choose. */
export async function whyNoTeam(context: Context): Promise<string | undefined> {
  // `teams` is the list before entered teams are taken out, `offered` the one after. Both are
  // needed to tell a lack of teams from teams that are all in the match.
  const [enterprises, teams, offered] = await Promise.all([
    enterprisesList(context),
    teamsOfSport(context),
    teamsList(context),
  ]);
  // No text when a team can be chosen, or while there are enterprises to choose from and none is
  // chosen yet.
  if (offered.length || (enterprises.length && entrantId(context) === undefined)) return undefined;
  if (!isInDefaultTournament(matchOf(context))) return 'MATCHES.REGISTER_TEAM_FIRST';
  // With two teams that are both entered, `teams` has length 2 and the first text applies; with
  // none, a team has to be created.
  return teams.length ? 'MATCHES.ALL_TEAMS_ENTERED' : 'MATCHES.CREATE_TEAM_FIRST';
}

/** Those who may play: the squad that is registered for the tournament, or in the default one the whole team. */
async function squadOf(entry: EventParticipant): Promise<readonly SquadMember[]> {
  const [service, teamId] = [inject(TournamentparticipantService), entry.team?.team_id];
  // Before a team is chosen the squad is empty and nothing is requested.
  if (!teamId) return [];
  if (isInDefaultTournament(entry)) return (await service.getTeamDetails(teamId)).team_members;
  const registered = await service.getTournamentParticipants(entry.tournament.tournament_id);
  // A team that is not registered, or has no stars there, gives an empty squad.
  return registered.find(({ team }) => team.team_id === teamId)?.stars ?? [];
}

/** Those who are resting can be lined up too. */
export const membersOf = async (entry: EventParticipant): Promise<SquadMember[]> =>
  (await squadOf(entry)).map((member) => ({ ...member, is_active: true }));

/** The administrators of the team's enterprise. */
export async function getOrganizer(context: Context): Promise<(Option & Omit<NamedPerson, 'user_profile_id'>)[]> {
  const enterpriseId = entrantId(context);
  if (enterpriseId === undefined) return [];
  const query = [
    ['enterprise.enterprise_id', enterpriseId],
    ['user_role.lookup_name', 'ENTERPRISE_ADMIN'],
  ] as const;
  const people = await inject(Collections).of(userProfile).pick<Option & NamedPerson>(query);
  return people.map((one) => ({ ...one, NAME: `${one.f_name} ${one.l_name}` }));
}

/** Another enterprise's organizer is never assumed. */
export async function firstOrganizer(context: Context): Promise<NamedPerson | null> {
  // If the entrant is enterprise 5 and the form's own is 3, nothing is read and the result is
  // null.
  const [first] = entrantId(context) === context.enterprise.enterprise_id ? await getOrganizer(context) : [];
  return first ? { user_profile_id: Number(first.ID), f_name: first.f_name, l_name: first.l_name } : null;
}
