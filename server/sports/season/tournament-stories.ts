import { tournamentDefaultsEnum } from '../../../domain/constants/vocabulary.ts';
import type { VISITORS } from './team-stories.ts';

export interface MatchStory {
  readonly name: string;
  readonly about: string;
  /** Counted from the first start. Without an hour (UTC) the match has just begun. */
  readonly days: number;
  readonly hour?: number;
  readonly hours: number;
  /** The host's facility, or a venue elsewhere. */
  readonly place?: string;
  readonly venue?: string;
  /** By their short names. */
  readonly teams: readonly string[];
  readonly visitor?: readonly [school: keyof typeof VISITORS, team?: string];
  readonly canceled?: true;
}

export interface TournamentStory {
  readonly name: string;
  readonly type: string;
  readonly subtype: string;
  readonly days: readonly [first: number, last: number];
  /** Of one that is over, the winner comes first. */
  readonly teams: readonly string[];
  readonly matches: readonly MatchStory[];
  readonly canceled?: true;
}

const gym = { hour: 11, hours: 2, place: 'Gymnasium' };
const field = { hour: 10, hours: 2, venue: 'Ridge playing fields' };
const oval = { hour: 4, hours: 7, venue: 'Ridge cricket oval' };
const diamond = { hour: 9, hours: 3, venue: 'Cubbon Park diamond' };
const derby = ['Falcons', 'Herons'];
const soccer = ['Rovers', 'Otters'];
const cricket = ['First XI', 'Kingfishers'];

/** Ridge School hosts them all. */
export const TOURNAMENT_STORIES: readonly TournamentStory[] = [
  {
    name: 'Inter-school league',
    type: 'LEAGUE',
    subtype: 'MIXED',
    days: [-40, 50],
    teams: [...derby, ...soccer, ...cricket],
    matches: [
      {
        ...gym,
        name: 'Ridge v Northgate',
        about: 'Our second home game of the league.',
        days: -6,
        teams: ['Falcons'],
        visitor: ['Northgate', 'Northgate Knights'],
      },
      { ...gym, name: 'Falcons v Herons', about: 'The opening game of the league.', days: -20, teams: derby },
      {
        ...gym,
        name: 'Ridge v Lakeside',
        about: 'The derby. Doors open half an hour before tip-off.',
        days: 4,
        teams: derby,
      },
      {
        hour: 11,
        hours: 2,
        venue: 'Westfield Sports Centre',
        name: 'Westfield v Ridge',
        about: 'Our first away game. The supporters’ bus leaves from the main gate.',
        days: 15,
        teams: ['Falcons'],
        visitor: ['Westfield'],
      },
      { ...field, name: 'Rovers v Otters', about: 'The first leg, on the upper pitch.', days: -13, teams: soccer },
      {
        ...field,
        hour: undefined,
        hours: 3,
        name: 'Otters v Rovers',
        about: 'The second leg, moved here while Lakeside’s pitch is relaid.',
        days: 0,
        teams: soccer,
      },
      {
        ...field,
        name: 'Rovers v Westfield',
        about: 'The winners go through to the spring play-offs.',
        days: 24,
        teams: ['Rovers'],
        visitor: ['Westfield', 'Westfield Wanderers'],
      },
      {
        ...oval,
        name: 'First XI v Kingfishers',
        about: 'Twenty overs a side. Tea is served in the pavilion.',
        days: -27,
        teams: cricket,
      },
      {
        ...oval,
        hours: 79,
        name: 'Founders’ match',
        about: 'The yearly long match against Lakeside, over two innings.',
        days: -1,
        teams: cricket,
      },
      { ...oval, name: 'Kingfishers v First XI', about: 'The last round of the league.', days: 31, teams: cricket },
    ],
  },
  {
    name: 'City Schools Series',
    type: 'ROUND_ROBIN',
    subtype: 'SENIORS',
    days: [-30, 45],
    teams: ['Rhinos', 'Rangers', 'Comets'],
    matches: [
      {
        ...field,
        name: 'Rhinos v Northgate',
        about: 'The first game under the new floodlights.',
        days: -16,
        teams: ['Rhinos'],
        visitor: ['Northgate', 'Northgate Bulls'],
      },
      {
        ...field,
        name: 'Rhinos v Westfield',
        about: 'Homecoming game, with the school band at half-time.',
        days: 19,
        teams: ['Rhinos'],
        visitor: ['Westfield', 'Westfield Wolves'],
      },
      {
        ...diamond,
        name: 'Rangers v Northgate',
        about: 'Seven innings. Bring a hat: the stands have no shade.',
        days: -9,
        teams: ['Rangers'],
        visitor: ['Northgate', 'Northgate Pilots'],
      },
      {
        ...diamond,
        name: 'Rangers v Westfield',
        about: 'The series is level, so this one decides it.',
        days: 27,
        teams: ['Rangers'],
        visitor: ['Westfield', 'Westfield Sluggers'],
      },
      {
        ...diamond,
        name: 'Comets v Westfield',
        about: 'The Comets’ first game of the series.',
        days: -11,
        teams: ['Comets'],
        visitor: ['Westfield', 'Westfield Stars'],
      },
      {
        ...diamond,
        name: 'Comets v Northgate',
        about: 'Called off: the diamond is waterlogged.',
        days: -3,
        teams: ['Comets'],
        visitor: ['Northgate'],
        canceled: true,
      },
      {
        ...diamond,
        name: 'Westfield v Comets',
        about: 'The return game.',
        days: 34,
        teams: ['Comets'],
        visitor: ['Westfield', 'Westfield Stars'],
      },
    ],
  },
  {
    name: 'Monsoon Cup',
    type: 'KNOCKOUT',
    subtype: 'MEN',
    days: [-380, -372],
    teams: derby,
    matches: [
      {
        ...gym,
        name: 'Monsoon Cup final',
        about: 'Last season’s final, in front of a full house.',
        days: -372,
        teams: derby,
      },
    ],
  },
  { name: 'Spring Championship', type: 'CHAMPIONSHIP', subtype: 'WOMEN', days: [70, 78], teams: soccer, matches: [] },
  {
    name: 'Junior Sixes',
    type: 'KNOCKOUT',
    subtype: 'JUNIORS',
    days: [10, 11],
    teams: [],
    matches: [],
    canceled: true,
  },
  {
    name: tournamentDefaultsEnum.NAME,
    type: 'FRIENDLY',
    subtype: 'MIXED',
    days: [-400, 3650],
    teams: [],
    matches: [
      {
        ...gym,
        name: 'Falcons v old boys',
        about: 'A friendly against those who have left school.',
        days: 40,
        teams: ['Falcons'],
      },
    ],
  },
];
