/*
 * Makes up a box score per team by drawing team totals, sharing them out over the line-up by
 * position weights and turning each player's tries into hits. Index i stands for the same player
 * in all the arrays, so a row is put together by position. The dice carry one state from draw to
 * draw, so moving a draw changes all figures after it.
 */
import { percent, sum, type Play } from './dice.ts';

const TEAM_MINUTES = 200;
const STARTERS = 5;
/** By position, from the point guard on. */
const SHOTS = [5, 5, 4, 4, 3, 2, 1];
const PASSES = [8, 3, 1, 2, 1, 2, 1];
const HEIGHT = [1, 2, 7, 3, 5, 1, 2];

export const basketball: Play = (dice, sizes) =>
  sizes.map((size) => {
    // A shorter line-up still gets the whole total, shared among those present; the weights reach
    // seven positions.
    const by = (weights: number[], total: number) => dice.split(total, weights.slice(0, size));
    const rests = Array.from({ length: STARTERS }, () => dice.between(4, 10));
    // The bench plays what the starters rest, which keeps the team at 200 minutes: rests of 4, 5,
    // 6, 7 and 8 leave 170 for the starters and 30 to share. Fewer than five players would give a
    // negative array length and throw.
    const bench = dice.split(sum(rests), Array<number>(size - STARTERS).fill(1));
    const minutes = [...rests.map((rest) => TEAM_MINUTES / STARTERS - rest), ...bench];
    const [twos, threes, frees] = [by(SHOTS, dice.between(40, 48)), by(SHOTS, 16), by(SHOTS, dice.between(14, 22))];
    const [assists, steals, turnovers] = [by(PASSES, dice.between(11, 15)), by(PASSES, 7), by(PASSES, 12)];
    const [offs, defs, blocks] = [by(HEIGHT, 9), by(HEIGHT, dice.between(22, 27)), by(HEIGHT, 3)];
    const rows = minutes.map((mpg, i) => {
      const [two, three, free] = [dice.hits(twos[i]!, 0.48), dice.hits(threes[i]!, 0.33), dice.hits(frees[i]!, 0.72)];
      const [ppg, rpg] = [2 * two + 3 * three + free, offs[i]! + defs[i]!];
      // With 7 twos, 2 threes and 2 frees tried and 3, 1 and 2 made, 11 tries less 6 hits leave 5
      // missed.
      const missed = twos[i]! + threes[i]! + frees[i]! - two - three - free;
      return {
        ppg,
        rpg,
        apg: assists[i],
        mpg,
        eff: ppg + rpg + assists[i]! + steals[i]! + blocks[i]! - missed - turnovers[i]!,
        fg_percentage: percent(two + three, twos[i]! + threes[i]!),
        pt_percentage: percent(three, threes[i]!),
        ft_percentage: percent(free, frees[i]!),
        off: offs[i],
        def: defs[i],
        spg: steals[i],
        bpg: blocks[i],
        to: turnovers[i],
        pf: dice.between(0, 4),
      };
    });
    return { '': rows };
  });
