import { Dice } from './figures/dice.ts';

const SKINS = ['#f1c9a5', '#e0ac7e', '#c68b59', '#a86f42', '#7d4e2d'];
const HAIRS = ['#1f1a17', '#2e2018', '#4a2f1d', '#6b4423'];
const GROUNDS = ['#dbe7f5', '#dcefe4', '#f6e7cf', '#e9e0f3', '#f5dfe0'];
const FRINGES = [
  'M72 108c-8-78 104-78 96 0-6-18-12-26-20-32-18 10-42 10-60 4-8 8-12 16-16 28z',
  'M72 110c-10-82 106-82 96 0-18-8-36-22-44-36-10 18-32 30-52 36z',
  'M73 102c-4-68 98-68 94 0-8-16-14-22-22-24H95c-8 2-14 8-22 24z',
];
const LONG_HAIR = 'M64 112c-6-88 118-88 112 0l6 70H58z';

/** A drawn head above a shirt in a team's colour; the name decides the looks. */
export function portraitOf(name: string, shirt: string, hasLongHair: boolean): Buffer {
  const dice = new Dice(name);
  const [skin, hair, ground, fringe] = [SKINS, HAIRS, GROUNDS, FRINGES].map(
    (choices) => choices[dice.between(0, choices.length - 1)],
  );
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240" width="480" height="480">` +
      `<path fill="${ground}" d="M0 0h240v240H0z"/>${hasLongHair ? `<path fill="${hair}" d="${LONG_HAIR}"/>` : ''}` +
      `<path fill="${shirt}" d="M30 240c4-44 40-60 90-60s86 16 90 60z"/>` +
      `<path fill="${skin}" d="M102 146h36v36l-18 20-18-20z"/><path fill="none" stroke="#fff" stroke-width="6" d="m99 181 21 23 21-23"/>` +
      `<path opacity=".12" d="M102 146h36v20q-18 12-36 0z"/><ellipse fill="${skin}" cx="120" cy="112" rx="45" ry="52"/>` +
      `<path fill="${hair}" d="${fringe}"/><g fill="#241a14"><circle cx="103" cy="114" r="4.5"/><circle cx="137" cy="114" r="4.5"/></g>` +
      `<path fill="#fff" d="M105 136h30c-3 14-27 14-30 0z"/></svg>`,
  );
}
