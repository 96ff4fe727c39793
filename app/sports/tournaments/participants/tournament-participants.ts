/*
 * Declares the teams entered in a tournament, with their squads, as records under that tournament.
 * The address may carry an enterprise, a sport and a match as JSON; these preset or narrow the
 * create form, and a match can make saving enter the team there as well. Choosing a team comes
 * first: it clears the squad, and the squad's choices are read from that team's members. Helpers
 * used while the declaration is built must stand above it, except starsField, which is hoisted as
 * a function.
 */
import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { isPossible } from '../../../../domain/records/action-rules.ts';
import type { EnterpriseRef } from '../../../../domain/records/references.ts';
import { starIdOf } from '../../../../domain/sports/teams/squad-member.ts';
import { eventParticipant } from '../../../../domain/sports/tournaments/event-participant.ts';
import {
  tournamentParticipant,
  type TournamentParticipant,
} from '../../../../domain/sports/tournaments/tournament-participant.ts';
import { tournament } from '../../../../domain/sports/tournaments/tournament.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { type Options, shown } from '../../../framework/forms/form-field.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { under } from '../../../framework/kinds/mount.ts';
import { pictureAt } from '../../teams/pictures.ts';
import { fansTeamView, TeamPages } from '../../teams/team-pages.ts';
import { inviteSchools } from '../invite-schools.ts';
import { teamChoice } from '../team-choice.ts';
import { squadTable } from './squad-table.ts';
import { TournamentparticipantService } from './tournamentparticipant-service.ts';

type Context = FormContext<TournamentParticipant>;

const BASE = '/tournaments/:parentId/tournamentparticipants';

/** An object that the page's address holds as JSON. */
function given<T>(key: 'enterpriseObj' | 'eventObj' | 'sportObj'): T | undefined {
  // Reads the address as it is at the moment of the call and needs an injection context.
  const text = inject(ActivatedRoute).snapshot.queryParamMap.get(key);
  try {
    // A missing parameter is read as the text null, parses to null and comes back as undefined.
    // What does parse is not checked against T, so callers rely on the sender for its shape.
    return (JSON.parse(text ?? 'null') as T | null) ?? undefined;
  } catch {
    // Broken JSON counts as no object at all, so the page opens as if the parameter were absent.
    return undefined;
  }
}
const givenEnterprise = () => given<EnterpriseRef>('enterpriseObj');

/** Opened for a match, the page enters the team there too. */
function enterInMatch({ team, stars }: TournamentParticipant, { enterprise }: Context) {
  const match = given<{ _id: number }>('eventObj');
  // Both a match and the exact text true are needed; otherwise nothing more is created and the
  // saved participant stands alone. Nothing is awaited before the inject() calls, so they still
  // run in the caller's context.
  if (!match || inject(ActivatedRoute).snapshot.queryParamMap.get('isCreateEventParticipant') !== 'true') return;
  return inject(Collections).of(eventParticipant).create({ enterprise, iot_event: match._id, team, stars });
}

/**
 * Has to be set before tournamentParticipants, whose fields pass it to squadTable while the module
 * loads.
 */
const squad = {
  page: 'TOURNAMENT_PARTICIPANTS',
  // The team must be set, since its id is read without a check. On the create form the lock on
  // stars holds until a team is chosen.
  members: async ({ team }: TournamentParticipant) =>
    (await inject(TournamentparticipantService).getTeamDetails(team.team_id)).team_members,
} as const;

/**
 * The sport is handed over as a function because inject() would throw while the module loads. It
 * is read when the teams are fetched, and without a sport in the address the teams are not
 * narrowed.
 */
const choice = teamChoice<TournamentParticipant>(() => given<{ _id: number }>('sportObj')?._id);

/** Without those that are in the tournament already. */
async function teamsToEnter(context: Context): Promise<Options> {
  // Both calls start before anything is awaited, so each inject() still finds its context;
  // awaiting them one after the other would make the second fail. The parent tournament must be
  // loaded.
  const [teams, entered] = await Promise.all([
    choice.team.options(context),
    inject(TournamentparticipantService).getTournamentParticipants(context.parent!._id),
  ]);
  const ids = new Set(entered.map(({ team }) => team.team_id));
  // A Set compares strictly, so the option's ID is turned into a number first; a textual 9 would
  // not match the number 9. With 4 and 9 entered, an offer of 4, 7 and 9 shrinks to 7.
  return teams.filter(({ ID }) => !ids.has(Number(ID)));
}

/**
 * For texts that need a stored record: text runs just when there is one, and the field is left out
 * of the create form.
 */
const stored = (label: string, text: (record: TournamentParticipant) => string) =>
  ({ ...shown<TournamentParticipant>(label, ({ record }) => record && text(record)), in: ['edit', 'view'] }) as const;

export const tournamentParticipants = kind(tournamentParticipant, {
  title: 'COMMON_PAGE_TITLES.TOURNAMENT_PARTICIPANTS',
  recordTitle: 'COMMON_PAGE_TITLES.TOURNAMENT_PARTICIPANT',
  base: BASE,
  paths: {
    list: `${BASE}/selvanotournamentparticipants-list`,
    create: `${BASE}/tournamentparticipants-create`,
    edit: `${BASE}/tournamentparticipants-edit/:id`,
    view: `${BASE}/tournamentparticipants-view/:id`,
  },
  parent: under(tournament, {
    key: 'tournament.tournament_id',
    // Gives the parent in the shape that a participant refers to it, with _id turned into
    // tournament_id.
    values: ({ _id, tournament_name }) => ({ tournament: { tournament_id: _id, tournament_name } }),
  }),
  // The tournament's own pages show its teams too.
  module: 'tournaments',
  fields: {
    $tournament: shown<TournamentParticipant>(
      'COMMON_PAGE_TITLES.TOURNAMENT',
      ({ values }) => values.tournament?.tournament_name,
    ),
    $owner: {
      ...shown<TournamentParticipant>(
        'COMMON_PAGE_TITLES.ENTERPRISE',
        ({ record }) => (record?.enterprise ?? givenEnterprise())?.short_name,
      ),
      // On a new participant this shows when the address names an enterprise, which is exactly
      // when the choice in $enterprise is hidden, so one of the two appears. A stored record shows
      // it regardless of the address.
      when: ({ record }) => !!(record ?? givenEnterprise()),
    },
    $enterprise: { ...choice.$enterprise, in: ['create'], when: () => !givenEnterprise() },
    team: { ...choice.team, in: ['create'], clears: ['stars'], options: teamsToEnter },
    $teamName: stored('COMMON_PAGE_TITLES.TEAM', ({ team }) => team.team_name),
    $teamShortName: stored('ENTERPRISES.SHORT_NAME', ({ team }) => team.team_short_name),
    ...inSection<TournamentParticipant>('COMMON_FIELDS.STATUS', {
      is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
      is_won: {
        label: 'COMMON_FIELDS.IS_WON',
        in: ['edit', 'view'],
        // A team cannot have both won and lost: ticking this unticks is_lost. Unticking returns
        // undefined and leaves is_lost as it is, so both may be off while nothing is decided.
        changed: ({ values }) => (values.is_won ? { is_lost: false } : undefined),
      },
      is_lost: {
        label: 'COMMON_FIELDS.IS_LOST',
        in: ['edit', 'view'],
        // The mirror of the rule on is_won.
        changed: ({ values }) => (values.is_lost ? { is_won: false } : undefined),
      },
    }),
    stars: squadTable(squad, 'view'),
  },
  actions: {
    VIEW: {
      // Hands over the participant's own view page as the fallback, in place of the team's record
      // page that TeamPages would otherwise take.
      run: (row, { menuQuery, pathTo }) =>
        inject(TeamPages).open(row.team.team_id, row.team.sport_id, menuQuery, pathTo('view', row)),
    },
    EDIT: {},
    CHECKBOX2: {},
    TEAM_VIEW: fansTeamView(({ team }: TournamentParticipant) => team.team_id),
  },
  list: {
    columns: 'gettournamentParticipantsColumnHeaders',
    cells: { imageName: ({ team }) => team.team_name },
    lines: ['team.team_name', ['enterprise.short_name', 'team.team_short_name']],
    links: ['team.team_short_name'],
    picture: ({ team }) => pictureAt(team.team_image_path, team.team_image_name),
    empty: 'TOURNAMENTS.NO_PARTICIPANTS',
    track: 'TOURNAMENT_PARTICIPANTS_LIST',
    header: {
      INVITE: {
        label: 'TOURNAMENTS.INVITE_SCHOOLS',
        icon: 'envelope-open-text',
        // Asks for the right first and then whether the tournament's state allows invitations; the
        // parent must be loaded by then.
        right: (context) =>
          context.can(['TOURNAMENTS', 'EDIT']) && isPossible(tournament, 'invite', context.parent!, context),
        run: ({ parent }) => inviteSchools(tournament, parent!._id),
      },
    },
  },
  create: {
    codes: { NOT_POSSIBLE: 'VALIDATION_MESSAGES.NOT_POSSIBLE' },
    // Needed even though the field is hidden when the address names an enterprise: the team choice
    // depends on this value and offers nothing until it is a number.
    start: () => ({ $enterprise: givenEnterprise()?.enterprise_id }),
    fields: {
      stars: { ...starsField('create'), locked: ({ values }) => !values.team, missing: 'SPORT_PAGES.TEAM_FIRST' },
    },
    saved: enterInMatch,
  },
  edit: {
    title: ({ team }) => team.team_short_name,
    fields: { stars: starsField('edit') },
    // The edit form has no inputs for enterprise, tournament and team, so they are taken from the
    // stored record. Of the team just the id and the two names go along.
    body: ({ record }) => {
      const { team_id, team_name, team_short_name } = record!.team;
      const { enterprise, tournament: within } = record!;
      return { enterprise, tournament: within, team: { team_id, team_name, team_short_name } };
    },
  },
  view: { track: 'TOURNAMENT_PARTICIPANTS_VIEW' },
  logAs: 'TournamentParticipantsListComponent',
});

/** Stars are read as profiles and written as ids. */
function starsField(mode: 'create' | 'edit') {
  return {
    ...squadTable(squad, mode),
    // Stands after the spread so that it decides what is sent. Each line is cut down to ids and a
    // few plain values, a null user type becomes undefined, and a missing squad is sent as an
    // empty list.
    send: ({ values }: Context) => ({
      stars: (values.stars ?? []).map(({ _id, user_role, user_type_id, player_role, is_active, ...star }) => ({
        _id,
        user_role: { lookup_id: user_role.lookup_id, lookup_name: user_role.lookup_name },
        user_type_id: user_type_id ?? undefined,
        star_profile_id: starIdOf(star),
        player_role,
        is_active,
      })),
    }),
  };
}
