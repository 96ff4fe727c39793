type Sport = 'BASKETBALL' | 'AMERICAN_FOOTBALL' | 'BASEBALL' | 'CRICKET' | 'SOCCER' | 'SOFTBALL' | 'GOLF';

export interface TeamStory {
  readonly in: number;
  readonly name: string;
  /** Names the team in the tournament stories too. */
  readonly short: string;
  readonly sport: Sport;
  readonly colour: string;
  readonly coach: string;
  /** In the order of the sport's positions. */
  readonly players: readonly string[];
  readonly isResting?: true;
}

const names = (text: string) => text.split(', ');

export const POSITIONS: Readonly<Record<Sport, readonly string[]>> = {
  BASKETBALL: names('Point guard, Shooting guard, Centre, Small forward, Power forward, Guard, Forward'),
  AMERICAN_FOOTBALL: names(
    'Quarterback, Running back, Wide receiver, Wide receiver, Tight end, Centre, Guard, Tackle, Linebacker, Cornerback, Kicker',
  ),
  BASEBALL: names(
    'Pitcher, Catcher, First base, Second base, Third base, Shortstop, Left field, Centre field, Right field',
  ),
  SOFTBALL: names(
    'Pitcher, Catcher, First base, Second base, Third base, Shortstop, Left field, Centre field, Right field',
  ),
  CRICKET: names(
    'Opening batter, Opening batter, Batter, Batter, Wicketkeeper, All-rounder, All-rounder, Spin bowler, Spin bowler, Fast bowler, Fast bowler',
  ),
  SOCCER: names(
    'Goalkeeper, Defender, Defender, Defender, Defender, Midfielder, Midfielder, Midfielder, Forward, Forward, Forward',
  ),
  GOLF: [],
};

/** People are named in full; those whom the enterprise doesn't have yet join it. Pupils play several sports. */
const RIDGE_BOYS = names(
  'Arjun Nair, Leo Martins, Ben Okafor, Rohan Iyer, Kabir Singh, Ethan Brooks, Imran Sheikh, Nikhil Menon, Oscar Lindberg, Tenzin Dorje, Varun Shetty',
);
const RIDGE_GIRLS = names(
  'Zoya Mirza, Ananya Hegde, Freya Collins, Ishita Bose, Lucia Romero, Meera Pillai, Naomi Fischer, Riya Kulkarni, Aisha Khan, Sana Qureshi, Tanvi Joshi',
);
const LAKESIDE_BOYS = names(
  'Aditya Urs, Callum Reid, Dhruv Bhat, Farhan Ali, Gautam Prasad, Hugo Laurent, Jai Chandra, Kiran Naik, Manav Gill, Pranav Acharya, Rahul Thomas',
);
const LAKESIDE_GIRLS = names(
  'Bhavna Murthy, Carmen Ortiz, Diya Nambiar, Esha Kapoor, Gauri Patil, Harini Raman, Ira Sengupta, Jia Chen, Kriti Desai, Lara Petrov, Mira Dsouza',
);
export const WOMEN = [
  ...RIDGE_GIRLS,
  ...LAKESIDE_GIRLS,
  ...names('Clara Bennett, Brooke Gagnon, Camille Roy, Emma Kowalski'),
];
const from = (people: readonly string[], first: number, count = people.length) =>
  [...people.slice(first), ...people.slice(0, first)].slice(0, count);

type Row = readonly [name: string, short: string, sport: Sport, colour: string, coach: string, players: string[]];
const teamsOf = (id: number, rows: readonly Row[]): TeamStory[] =>
  rows.map(([name, short, sport, colour, coach, players]) => ({
    in: id,
    name,
    short,
    sport,
    colour,
    coach,
    players,
    ...(sport === 'GOLF' && { isResting: true as const }),
  }));

export const TEAM_STORIES: readonly TeamStory[] = [
  ...teamsOf(1, [
    ['Ridge Falcons', 'Falcons', 'BASKETBALL', '#1d4e89', 'Clara Bennett', from(RIDGE_BOYS, 0, 7)],
    ['Ridge Rovers', 'Rovers', 'SOCCER', '#1f7a4d', 'Clara Bennett', from(RIDGE_GIRLS, 0)],
    ['Ridge First Eleven', 'First XI', 'CRICKET', '#7a1f3d', 'Suresh Kamath', from(RIDGE_BOYS, 0)],
    ['Ridge Rhinos', 'Rhinos', 'AMERICAN_FOOTBALL', '#4a4f5c', 'Marcus Hale', from(RIDGE_BOYS, 1)],
    ['Ridge Rangers', 'Rangers', 'BASEBALL', '#a4431c', 'Marcus Hale', from(RIDGE_BOYS, 3, 9)],
    ['Ridge Comets', 'Comets', 'SOFTBALL', '#5b3a9b', 'Clara Bennett', from(RIDGE_GIRLS, 4, 9)],
    ['Ridge Golf Squad', 'Golf', 'GOLF', '#5d6b1e', 'Suresh Kamath', ['Oscar Lindberg', 'Freya Collins']],
  ]),
  ...teamsOf(2, [
    ['Lakeside Herons', 'Herons', 'BASKETBALL', '#0f6f78', 'Sam Whitaker', from(LAKESIDE_BOYS, 0, 7)],
    ['Lakeside Otters', 'Otters', 'SOCCER', '#9a5b0c', 'Sam Whitaker', from(LAKESIDE_GIRLS, 0)],
    ['Lakeside Kingfishers', 'Kingfishers', 'CRICKET', '#1663b0', 'Sam Whitaker', from(LAKESIDE_BOYS, 4)],
  ]),
  ...teamsOf(4, [
    [
      'Maple Grove Lynx',
      'Lynx',
      'BASKETBALL',
      '#a32a2a',
      'Gord Sinclair',
      names('Avery Singh, Brooke Gagnon, Camille Roy, Devon Park, Emma Kowalski'),
    ],
  ]),
];

/** Schools without an account, whose players the host has entered. */
export const VISITORS = {
  Northgate: {
    enterprise: 'Northgate Academy',
    colour: '#8c2332',
    players: names(
      'Aman Verma, Blake Turner, Chetan Rao, Dylan Price, Eshan Malik, Finn Walsh, Girish Pai, Harry Cole, Ivan Sokolov, Jatin Mehra, Kyle Foster',
    ),
  },
  Westfield: {
    enterprise: 'Westfield High School',
    colour: '#c77700',
    players: names(
      'Alex Moran, Charlie Das, Drew Kaplan, Jamie Lobo, Jordan Mathew, Kai Nakamura, Noel Pinto, Robin Saha, Sasha Grewal, Shan Perera, Taylor Quinn',
    ),
  },
} as const;
