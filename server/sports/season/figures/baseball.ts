import { ratio, sum, type Play } from './dice.ts';

const INNINGS = 7;
const OUTS = INNINGS * 3;
const average = (part: number, whole: number) => ratio(part, whole, 3).replace(/^0/, '');

/** Softball too. The first in the line-up pitches the whole game. */
export const baseball: Play = (dice, sizes) =>
  sizes.map((size) => {
    const batters = Array.from({ length: size }, () => ({ outs: 0, walks: 0, bases: [] as number[] }));
    for (let turn = 0, outs = 0; outs < OUTS; turn++) {
      const batter = batters[turn % size]!;
      const outcome = dice.pick([60, 22, 6, 1, 2, 9]);
      if (outcome === 0) [batter.outs, outs] = [batter.outs + 1, outs + 1];
      else if (outcome === 5) batter.walks++;
      else batter.bases.push(outcome);
    }
    const homers = batters.map(({ bases }) => bases.filter((one) => one === 4).length);
    const drivenHome = batters.map(({ bases, walks }, i) => dice.hits(bases.length + walks - homers[i]!, 0.4));
    const drivenIn = dice.split(
      sum(drivenHome),
      batters.map(({ bases }) => sum(bases)),
    );
    const HITTING = batters.map(({ outs, walks, bases }, i) => {
      const [hits, at_bats] = [bases.length, bases.length + outs];
      const [onBase, slugging] = [average(hits + walks, at_bats + walks), average(sum(bases), at_bats)];
      return {
        games_played: 1,
        at_bats,
        runs: homers[i]! + drivenHome[i]!,
        hits,
        doubles: bases.filter((one) => one === 2).length,
        triples: bases.filter((one) => one === 3).length,
        home_runs: homers[i],
        runs_batted_in: homers[i]! + drivenIn[i]!,
        walks,
        strikeouts: dice.hits(outs, 0.3),
        stolen_bases: dice.hits(drivenHome[i]!, 0.4),
        caught_stealing: 0,
        batting_average: average(hits, at_bats),
        on_base_percentage: onBase,
        slugging_percentage: slugging,
        on_base_plus_slugging: average(Number(onBase) + Number(slugging), 1),
      };
    });
    const scored = sum(HITTING.map(({ runs }) => runs));
    const runs = scored > 2 ? scored - 2 : scored + 1;
    const [hits, walks] = [runs + dice.between(2, 4), dice.between(1, 3)];
    const pitcher = {
      wins: Number(scored > runs),
      losses: Number(scored < runs),
      earned_run_average: ratio(runs, 1, 2),
      games: 1,
      games_started: 1,
      complete_games: 1,
      shutouts: 0,
      saves: 0,
      save_opportunities: 0,
      innings_pitched: ratio(INNINGS, 1),
      hits,
      runs,
      earned_runs: runs,
      home_runs: 0,
      hit_batsmen: 0,
      walks,
      strikeouts: dice.between(5, 9),
      walks_and_hits_per_inning_pitched: ratio(hits + walks, INNINGS, 2),
      batting_average_against: average(hits, hits + OUTS),
    };
    return { HITTING, PITCHING: [pitcher] };
  });
