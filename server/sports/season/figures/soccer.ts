/*
 * Makes up a match for the sides given, from shots through goals to assists and then the remaining
 * counts, each shared out by position weights. The share of the match played scales the team
 * totals before they are split. Fouls are drawn ahead of both sides because each side's fouls are
 * the other's fouls suffered.
 */
import { sum, type Dice, type Play } from './dice.ts';

/** By position, from the goalkeeper on. */
const ATTACK = [0, 1, 1, 1, 1, 3, 4, 3, 8, 9, 7];
const MAKING = [0, 2, 1, 1, 2, 6, 7, 6, 3, 2, 3];
const DEFENCE = [1, 6, 7, 7, 6, 4, 3, 4, 1, 1, 1];

function side(dice: Dice, size: number, share: number, fouls: number, fouled: number) {
  // Rounding comes before the split, so the shares add up to a whole number: 13 shots at a share
  // of 0.25 become 3.
  const by = (weights: number[], total: number) => dice.split(Math.round(total * share), weights.slice(0, size));
  const shots = by(ATTACK, dice.between(10, 15));
  const goals = shots.map((count) => dice.hits(count, 0.18));
  // Scorers don't set up their own goals.
  const helpers = MAKING.slice(0, size).map((weight, i) => (goals[i] ? 0 : weight));
  // Rounding up gives a side with any goal at least one assist to share: 3 goals make 2 assists,
  // none make 0.
  const assists = dice.split(Math.ceil(sum(goals) * 0.6), helpers);
  // Holds an array by position for each field; the rows below pick their own index from all of
  // them.
  const counts = {
    fouls: by(DEFENCE, fouls),
    fouled: by(MAKING, fouled),
    key_p: by(MAKING, 5).map((count, i) => count + assists[i]!),
    ...Object.fromEntries(
      Object.entries({ tackles: 18, inter: 11, clear: 19, blocks: 3, aerials_won: 13, offsides: 2, long_b: 24 }).map(
        ([field, total]) => [field, by(DEFENCE, total)],
      ),
    ),
    ...Object.fromEntries(
      Object.entries({ drb: 9, off: 2, disp: 10, uns_tch: 12 }).map(([field, total]) => [field, by(ATTACK, total)]),
    ),
    crosses: by(MAKING, 9),
    thr_b: by(MAKING, 3),
  };
  return shots.map((total, i) => {
    const out_of_box = dice.hits(total, 0.35);
    // Drawn from the shots left inside the box, so the three zones add up to the total: 4 shots
    // with 1 outside and 1 close leave 2 for the penalty area.
    const six_yard_box = dice.hits(total - out_of_box, 0.2);
    return {
      ...Object.fromEntries(Object.entries(counts).map(([field, values]) => [field, values[i]])),
      apps: 1,
      mins: Math.round(90 * share),
      goals: goals[i],
      assists: assists[i],
      yel: counts.fouls[i]! > 2 ? 1 : 0,
      red: 0,
      own_g: 0,
      mot_m: 0,
      sp_g: total,
      total,
      out_of_box,
      six_yard_box,
      penalty_area: total - out_of_box - six_yard_box,
      avg_p: Math.round(dice.between(18, 46) * share),
      ps_percentage: dice.between(64, 89),
      rating: (dice.between(60, 69) / 10 + goals[i]! * 0.8 + assists[i]! * 0.5).toFixed(1),
    };
  });
}

export const soccer: Play = (dice, sizes, share) => {
  const fouls = [dice.between(8, 13), dice.between(8, 13)];
  const teams = sizes.map((size, i) => side(dice, size, share, fouls[i]!, fouls[1 - i]!));
  // Waits for a finished match. The sort copies the list but not the rows, so the mark shows in
  // all five categories, which share these row objects. On equal ratings the player listed first
  // gets it.
  if (share === 1) teams.flat().toSorted((a, b) => Number(b.rating) - Number(a.rating))[0]!.mot_m = 1;
  return teams.map((rows) => ({ SUMMARY: rows, DEFENSIVE: rows, OFFENSIVE: rows, PASSING: rows, DETAILED: rows }));
};
