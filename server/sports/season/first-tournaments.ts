/*
 * Adds the tournaments of the stories with their teams, then the matches with their sides and,
 * where another enterprise takes part, an invitation. Each step needs the id of the one before:
 * participants and matches point to the tournament, sides and invitations to the match, visiting
 * players to the invitation. Teams are found by short name among those already stored, so they
 * have to be there first. Days in the stories count from today, which keeps past, running and
 * coming tournaments in place whenever the seed runs.
 */
import type { InvitedEnterprise } from '../../../domain/admin/tenants/enterprise-invitation.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { event } from '../../../domain/events/event.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { isCoach } from '../../../domain/sports/teams/squad-member.ts';
import { team, type Team } from '../../../domain/sports/teams/team.ts';
import { enteredTeam, type EnteredTeam } from '../../../domain/sports/tournaments/entered-team.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import {
  invitedEnterprise,
  otherEnterpriseParticipant,
  type OtherEnterprisePlayer,
} from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { tournamentParticipant } from '../../../domain/sports/tournaments/tournament-participant.ts';
import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { addressOf, DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { eventOf } from '../../events/index.ts';
import { demoCommunity } from '../../social/index.ts';
import { portraitOf } from './portraits.ts';
import { matchPicture } from './sport-pictures.ts';
import { VISITORS } from './team-stories.ts';
import { TOURNAMENT_STORIES } from './tournament-stories.ts';

/**
 * Used for the seats of a match and for its ticket limit, so that the two agree.
 */
const SEATS = 180;

/**
 * Serves tournaments and matches alike. Inactive members are left out, but active coaches stay
 * among the stars, so who needs players alone has to filter them.
 */
const entryOf = (one: Team) => ({
  team: referenceTo<EnteredTeam>(enteredTeam, one),
  stars: one.team_members.filter(({ is_active }) => is_active),
  is_enabled: true,
});

/**
 * An enterprise without an id counts as not registered. The fixed id of 1 is enough because a
 * match lists one invitation at most.
 */
const invitationOf = (guest: InvitedEnterprise['enterprise'], invited_on: string): InvitedEnterprise => ({
  _id: 1,
  enterprise_id: guest.enterprise_id,
  enterprise: guest,
  is_nonregistered_enterprise: guest.enterprise_id === undefined,
  invited_on,
});

export default seed('tournaments and their matches', 32.5, async (seeding) => {
  const { work, add, addAll, lookup, daysFromNow } = seeding;
  const ridge = DEMO_ENTERPRISES.find(({ id }) => id === 1)!;
  const enterprise = seeding.enterprise(ridge.id);
  const cast = await demoCommunity(work, ridge.id);
  const teams = await work.records.find(team);
  // The sort settles which admin is found first where an enterprise has several.
  const admins = await work.records.find(
    userProfile,
    { path: 'user_role.lookup_name', is: 'ENTERPRISE_ADMIN' },
    { sort: '_id$1' },
  );
  // Gives undefined if the team's enterprise has no admin; the entry is then stored without an
  // organizer.
  const organizerOf = ({ enterprise: { enterprise_id } }: Team) => {
    const admin = admins.find((one) => one.enterprise.enterprise_id === enterprise_id);
    return admin && { user_profile_id: admin._id, f_name: admin.f_name, l_name: admin.l_name };
  };
  // An unknown short name gives undefined and fails at the first use of the team.
  const teamCalled = (name: string) => teams.find(({ team_short_name }) => team_short_name === name)!;
  const { address_line1, city, state, country, ZIP, phone, phone_country_code } = await addressOf(ridge, seeding);
  const contact = { fname: 'Clara', lname: 'Bennett', email: 'ridge.coach@example.org', phone, phone_country_code };

  for (const story of TOURNAMENT_STORIES) {
    // Offsets in days from today, negative for the past: -10 and -3 make a tournament that ended
    // three days ago.
    const [first, last] = story.days;
    const { _id } = await add(tournament, {
      enterprise,
      tournament_name: story.name,
      tournament_type: lookup('TOURNAMENT_TYPES', story.type),
      tournament_subtype: lookup('TOURNAMENT_SUBTYPES', story.subtype),
      organizer: 'Sports office',
      contact_details: [{ _id: 1, contact_type: lookup('CONTACT_TYPES'), ...contact, primary: true, is_enabled: true }],
      address: { address_type: lookup('ADDRESS_TYPES', 'WORK'), address_line1, city, state, country, ZIP },
      start_date: daysFromNow(first, 0),
      end_date: daysFromNow(last, 0),
      is_canceled: !!story.canceled,
      created_by: cast.author('ridge.admin'),
    });
    // Spread into the participants, matches and invitations below, so they all name the same
    // tournament.
    const within = { enterprise, tournament: { tournament_id: _id, tournament_name: story.name } };
    // Once the last day is past, the first team of the story has won and the others have lost.
    // With a last day of 0 or later nobody has either mark, so the order of the teams matters.
    await addAll(
      tournamentParticipant,
      story.teams.map((name, i) => ({
        ...within,
        ...entryOf(teamCalled(name)),
        is_won: last < 0 && i === 0,
        is_lost: last < 0 && i > 0,
      })),
    );

    // Takes out what needs handling of its own; the rest of the story goes on to the event as it
    // is.
    for (const { teams: names, visitor, canceled, ...match } of story.matches) {
      const sides = names.map(teamCalled);
      // The first side gives the sport of the match and, further down, the number of visiting
      // players.
      const { sport_id, team_members } = sides[0]!;
      const school = visitor && VISITORS[visitor[0]];
      // A visiting school goes first and has no id, as it isn't registered. Otherwise the guest is
      // the first side from another enterprise, and between two home teams there is none.
      const guest: InvitedEnterprise['enterprise'] | undefined = school
        ? { enterprise_name: school.enterprise, short_name: school.enterprise }
        : sides.find((side) => side.enterprise.enterprise_id !== ridge.id)?.enterprise;
      const told = { ...match, seats: SEATS, by: 'ridge.coach', people: {} } as const;
      const picture = await keepFile(work, event, { public: true }, ridge.id, matchPicture(sport_id.sport_name), 'svg');
      const held = await eventOf({ ...told, ...(canceled && { canceled: 'BAD_WEATHER' }) }, ridge, cast, seeding);
      // What follows held replaces its fields of the same name, so the match ends up with this
      // enterprise and tournament.
      const { _id: iot_event_id } = await add(event, {
        ...held,
        ...within,
        registration_close_datetime: held.end_datetime,
        iot_event_name: match.name,
        event_image_path: picture.folder,
        event_image_name: picture.file,
        invited_enterprises: guest && [invitationOf(guest, daysFromNow(first))],
        sport_id: sport_id._id,
        sport_name: sport_id.display_name,
        ...({
          time_zone: lookup('TIME_ZONES', ridge.zone),
          ticket_configuration: { max_ticket_limit: SEATS, allow_ticket_transfer: true },
        } as object),
      });
      const iot_event = { iot_event_id, iot_event_name: match.name, sport_id: sport_id._id };
      // One entry per side, with its active members. The figures later take their line-ups from
      // these entries; a visiting school isn't among them.
      await addAll(
        eventParticipant,
        sides.map((side) => ({ ...within, iot_event, organizer: organizerOf(side), ...entryOf(side) })),
      );
      // A match without a guest is complete here.
      if (!guest) continue;
      const invited = { enterprise, iot_event, invited_enterprise_name: guest.enterprise_name };
      const invitation = await add(invitedEnterprise, {
        ...within,
        ...invited,
        invited_enterprise_id: guest.enterprise_id,
        is_nonregistered_enterprise: !!school,
      });
      // The second part of the visitor is the team's name. Without it the invitation stands but no
      // players are listed.
      const team_name = visitor?.[1];
      if (!school || !team_name) continue;
      // The visitors bring as many players as the first side has active ones without coaches, or
      // fewer if the school's list is shorter.
      const size = team_members.filter((member) => member.is_active && !isCoach(member)).length;
      const players: OtherEnterprisePlayer[] = [];
      for (const name of school.players.slice(0, size)) {
        const [f_name, l_name] = name.split(' ') as [string, string];
        // Here the sport settles the last argument, which the portraits of our own athletes take
        // from a list of names.
        const drawn = portraitOf(name, school.colour, ['SOCCER', 'SOFTBALL'].includes(sport_id.sport_name));
        const photo = await keepFile(work, otherEnterpriseParticipant, { public: true }, ridge.id, drawn, 'svg');
        const player_image = { image_path: photo.folder, image_name: photo.file };
        // The length is read before the push, so the ids run from 1 without gaps.
        players.push({ _id: players.length + 1, f_name, l_name, user_type: 'Athlete', player_image });
      }
      // The short name is the second word of the team's name, which therefore needs at least two
      // words.
      await add(otherEnterpriseParticipant, {
        ...invited,
        tournament_event_invited_enterprise_id: invitation._id,
        team: { team_name, team_short_name: team_name.split(' ')[1]! },
        players,
      });
    }
  }
});
