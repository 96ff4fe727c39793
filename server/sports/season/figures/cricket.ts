/*
 * Plays two innings ball by ball and reads the batting, bowling and fielding rows off the record
 * each one leaves, so the three agree. The second side chases a target taken from the first side's
 * total, so the innings have to be played in this order. A side's batting comes from its own
 * innings, its bowling and fielding from the opponent's. Rows are matched to players by their
 * place in the line-up.
 */
import { percent, ratio, sum, type Dice, type Play } from './dice.ts';

const OVERS = 20;
const KEEPER = 4;
/**
 * Five bowlers take turns, so in a full innings of 20 overs each has four. The numbers are places
 * in the line-up, counted from 0.
 */
const BOWLERS = [6, 7, 8, 9, 10];
/** What a ball brings, and how often; the last outcome is a wicket. */
const RUNS = [0, 1, 2, 4, 6, 0];
const ODDS = [38, 36, 9, 9, 3, 5];

/** Ball by ball, so that batting, bowling and fielding agree. */
function innings(dice: Dice, size: number, target: number) {
  const batters = [0, 1].map(() => ({ balls: [] as number[], isOut: false }));
  const overs: { runs: number; balls: number; wickets: number }[] = [];
  const fielders = Array.from({ length: size }, () => ({ catches: 0, stumpings: 0 }));
  const total = () => sum(overs.map(({ runs }) => runs));
  let [striker, other] = [0, 1];
  // The total is added up anew before each ball, so the chase ends with the ball that reaches the
  // target.
  for (let ball = 0; ball < OVERS * 6 && total() < target; ball++) {
    const over = (overs[Math.floor(ball / 6)] ??= { runs: 0, balls: 0, wickets: 0 });
    const outcome = dice.pick(ODDS);
    const runs = RUNS[outcome]!;
    batters[striker]!.balls.push(runs);
    over.balls++;
    over.runs += runs;
    // The wicket is told by its index, since a ball without a run also brings 0.
    if (outcome === RUNS.length - 1) {
      over.wickets++;
      batters[striker]!.isOut = true;
      // Of ten wickets about six are caught and one is stumped; the other three are credited to no
      // fielder.
      const how = dice.pick([6, 1, 3]);
      if (how === 0) fielders[dice.between(0, size - 1)]!.catches++;
      if (how === 1) fielders[KEEPER]!.stumpings++;
      // The last batter can't go on alone: a side of 11 is all out at the tenth wicket.
      if (batters.length === size) break;
      striker = batters.push({ balls: [], isOut: false }) - 1;
    }
    // Odd runs and the end of an over both change the strike, and together they cancel out: after
    // a single off the sixth ball the same batter faces the next over.
    if ((runs % 2 === 1) !== (over.balls === 6)) [striker, other] = [other, striker];
  }
  return { batters, overs, fielders, total: total() };
}
type Innings = ReturnType<typeof innings>;

const once = { matches: 1, innings: 1 };

const batting = ({ batters }: Innings) =>
  batters.map(({ balls, isOut }) => {
    // With 34 runs off 20 balls the strike rate is 170.0; if not out, the highest score reads 34*
    // and there is no average.
    const runs = sum(balls);
    return {
      ...once,
      runs_scored: runs,
      balls_faced: balls.length,
      highest: isOut ? runs : `${runs}*`,
      batting_average: isOut ? ratio(runs, 1, 2) : undefined,
      batting_strike_rate: percent(runs, balls.length),
      not_outs: Number(!isOut),
      fours: balls.filter((one) => one === 4).length,
      sixes: balls.filter((one) => one === 6).length,
      ducks: Number(isOut && !runs),
      fifties: Number(runs >= 50 && runs < 100),
      hundreds: Number(runs >= 100),
      two_hundreds: 0,
    };
  });

const bowling = ({ overs, fielders }: Innings) =>
  fielders.map((_, position) => {
    // Over index 7 falls to BOWLERS[2], the player at position 8.
    const own = overs.filter((_over, i) => BOWLERS[i % BOWLERS.length] === position);
    // The gap keeps later bowlers at their own positions.
    if (!own.length) return undefined;
    const total = (name: keyof (typeof own)[number]) => sum(own.map((over) => over[name]));
    const [runs, balls, wickets] = [total('runs'), total('balls'), total('wickets')];
    return {
      ...once,
      wickets,
      balls_bowled: balls,
      runs_conceded: runs,
      maidens: own.filter((over) => over.balls === 6 && !over.runs).length,
      bowling_average: wickets ? ratio(runs, wickets, 2) : undefined,
      economy: ratio(runs * 6, balls, 2),
      bowling_strike_rate: wickets ? ratio(balls, wickets) : undefined,
      bbi: `${wickets}/${runs}`,
      bbm: `${wickets}/${runs}`,
      five_wicket_haul: Number(wickets >= 5),
      ten_wicket_haul: 0,
    };
  });

const fielding = ({ fielders }: Innings) =>
  fielders.map(({ catches, stumpings }) => ({
    ...once,
    dismissals: catches + stumpings,
    catches,
    stumpings,
    run_outs: 0,
  }));

export const cricket: Play = (dice, sizes, share) => {
  const first = innings(dice, sizes[0]!, Infinity);
  // The share scales the target: after 150 runs a full chase needs 151, while at a share of 0.25
  // the limit is 38.5 and play stops at 39 or more.
  const both = [first, innings(dice, sizes[0]!, first.total * share + 1)];
  return sizes.map((_, i) => ({
    BATTING: batting(both[i]!),
    BOWLING: bowling(both[1 - i]!),
    FIELDING: fielding(both[1 - i]!),
  }));
};
