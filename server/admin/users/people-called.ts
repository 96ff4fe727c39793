import type { Condition } from '../../engine/records/conditions.ts';

const NAMES = ['f_name', 'l_name', 'display_name'];
const MOST_WORDS = 4;

/**
 * Profiles by words of their names. The search column alone would also find them by their user names, which others aren't
 * shown and could find out letter by letter.
 */
export const peopleCalled = (text = ''): Condition => ({
  all: text
    // The app shows names as "Okafor, Ben".
    .split(/[\s,]+/)
    .filter(Boolean)
    .slice(0, MOST_WORDS)
    .map((word) => ({ all: [{ search: word }, { any: NAMES.map((path) => ({ path, contains: word })) }] })),
});
