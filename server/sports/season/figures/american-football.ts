import type { Figures } from '../../../../domain/sports/statistics/figure-values.ts';
import { percent, ratio, sum, type Dice, type Play, type TeamFigures } from './dice.ts';

const [QUARTERBACK, RUNNER, RECEIVER, FLANKER, TIGHT_END] = [0, 1, 2, 3, 4];
const [GUARD, TACKLE, LINEBACKER, CORNERBACK, KICKER] = [6, 7, 8, 9, 10];

const at = (rows: Record<number, Figures>) => Array.from({ length: KICKER + 1 }, (_, position) => rows[position]);
const from = (gains: number[], least: number) => gains.filter((yards) => yards >= least).length;
const long = (gains: number[]) => ({
  twenty_plus: from(gains, 20),
  forty_plus: from(gains, 40),
  lng: Math.max(...gains),
});

function passerRating(att: number, cmp: number, yards: number, td: number, int: number): string {
  const parts = [(cmp / att - 0.3) * 5, (yards / att - 3) / 4, (td / att) * 20, 2.375 - (int / att) * 25];
  return percent(sum(parts.map((part) => Math.min(2.375, Math.max(0, part)))), 6);
}

/** The quarterback's figures are the sums of his receivers'. */
function offence(dice: Dice): TeamFigures {
  const gains = (count: number, most: number) => Array.from({ length: count }, () => dice.between(1, most));
  const [deep, wide, short] = [[...gains(5, 24), 43], gains(5, 22), gains(3, 12)];
  const caught = (yards: number[], td: number) => ({
    ...long(yards),
    rec: yards.length,
    yds: sum(yards),
    td,
    rec_first: from(yards, 10),
    first_percentage: percent(from(yards, 10), yards.length),
    rec_fum: 0,
    rec_yac_r: ratio(sum(yards) * 0.4, yards.length),
    tgts: yards.length + 3,
  });
  const ran = (yards: number[], td: number) => ({
    ...long(yards),
    rush_yds: sum(yards),
    att: yards.length,
    td,
    rush_first: from(yards, 8),
    rush_first_percentage: percent(from(yards, 8), yards.length),
    rush_fum: 0,
  });
  const receivers = { [RECEIVER]: caught(deep, 1), [FLANKER]: caught(wide, 1), [TIGHT_END]: caught(short, 0) };
  const passes = [...deep, ...wide, ...short];
  const [att, td] = [sum(Object.values(receivers).map(({ tgts }) => tgts)), 2];
  const passer = {
    ...long(passes),
    pass_yds: sum(passes),
    yds_att: ratio(sum(passes), att),
    att,
    cmp: passes.length,
    cmp_percentage: percent(passes.length, att),
    td,
    int: 1,
    rate: passerRating(att, passes.length, sum(passes), td, 1),
    first: from(passes, 10),
    first_percentage: percent(from(passes, 10), att),
    sck: 2,
    scky: 13,
  };
  return {
    PASSING: at({ [QUARTERBACK]: passer }),
    RUSHING: at({ [QUARTERBACK]: ran(gains(4, 9), 0), [RUNNER]: ran([...gains(15, 9), 27], 1) }),
    RECEIVING: at(receivers),
  };
}

function defence(dice: Dice): TeamFigures {
  const tackled = (most: number, sck: number) => {
    const [solo, asst] = [dice.between(2, most), dice.between(1, 4)];
    return { comb: solo + asst, asst, solo, sck };
  };
  return {
    FUMBLES: at({ [TACKLE]: { ff: 0, fr: 1, fr_td: 0 }, [LINEBACKER]: { ff: 1, fr: 0, fr_td: 0 } }),
    TACKLES: at({
      [GUARD]: tackled(4, 0),
      [TACKLE]: tackled(5, 1),
      [LINEBACKER]: tackled(9, 2),
      [CORNERBACK]: tackled(6, 0),
    }),
    INTERCEPTIONS: at({ [CORNERBACK]: { int: 1, int_td: 0, int_yds: 18, lng: 18 } }),
  };
}

const returned = (yards: number[]) => ({
  ...long(yards),
  avg: ratio(sum(yards), yards.length),
  ret: yards.length,
  yds: sum(yards),
  k_ret_td: 0,
  p_ret_t: 0,
  fc: 1,
  fum: 0,
});

/** One kick-off for the half, and one after each of three touchdowns and a field goal. */
const KICKING: TeamFigures = {
  FIELD_GOALS: at({
    [KICKER]: {
      fgm: 1,
      att: 2,
      fg_percentage: '50.0',
      lng: 28,
      fg_blk: 0,
      one_nineteen_am: '0-0',
      twenty_twentynine_am: '1-1',
      thirty_thirtynine_am: '0-0',
      forty_fortynine_am: '1-0',
      fifty_fiftynine_am: '0-0',
      sixty_plus_am: '0-0',
    },
  }),
  KICKOFFS: at({
    [KICKER]: {
      ko: 5,
      yds: 265,
      ret_yds: 72,
      tb: 1,
      tb_percentage: '20.0',
      ret: 4,
      ret_avg: '18.0',
      osk: 0,
      osk_rec: 0,
      oob: 0,
      td: 0,
    },
  }),
  KICKOFF_RETURNS: at({ [RUNNER]: returned([17, 31, 21]) }),
  PUNTING: at({
    [KICKER]: {
      avg: '36.0',
      net_avg: '32.0',
      net_yds: 96,
      punts: 3,
      lng: 41,
      yds: 108,
      in_twenty: 1,
      oob: 0,
      dn: 1,
      tb: 0,
      fc: 1,
      ret: 1,
      ret_y: 12,
      td: 0,
      p_blk: 0,
    },
  }),
  PUNT_RETURNS: at({ [RECEIVER]: returned([6, 14]) }),
};

export const americanFootball: Play = (dice, sizes) =>
  sizes.map(() => ({ ...offence(dice), ...defence(dice), ...KICKING }));
