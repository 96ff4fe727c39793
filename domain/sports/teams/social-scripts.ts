/** Markup to embed, by the name of the social medium. It may only run in a sandboxed frame. */
export type SocialScripts = Record<string, string>;

export const LONGEST_SCRIPT = 2000;
const MOST_MEDIA = 50;

export const areSocialScripts = (scripts: object): boolean =>
  Object.keys(scripts).length <= MOST_MEDIA &&
  Object.values(scripts).every((script) => typeof script === 'string' && script.length <= LONGEST_SCRIPT);
