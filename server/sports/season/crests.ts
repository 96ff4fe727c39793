import type { TeamStory } from './team-stories.ts';

/** A shield in the team's colour, with its initials. */
export function crestOf({ name, colour }: TeamStory): Buffer {
  const words = name.split(' ');
  const initials = `${words[0]![0]}${words.at(-1)![0]}`;
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240" width="480" height="480">` +
      `<path fill="${colour}" d="M0 0h240v240H0z"/><path fill="#fff" opacity=".1" d="M0 190 190 0h50v30L30 240H0z"/>` +
      `<path fill="${colour}" stroke="#fff" stroke-width="7" stroke-linejoin="round" d="m120 42 62 20v58c0 38-26 64-62 80-36-16-62-42-62-80V62z"/>` +
      `<path fill="#f6c453" d="m120 146 4.7 9.5 10.5 1.5-7.6 7.4 1.8 10.5-9.4-5-9.4 5 1.8-10.5-7.6-7.4 10.5-1.5z"/>` +
      `<text x="120" y="130" fill="#fff" font-family="sans-serif" font-size="54" font-weight="700" text-anchor="middle">${initials}</text></svg>`,
  );
}
