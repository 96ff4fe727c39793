import { setImmediate as nextTurn } from 'node:timers/promises';

/** So many short records, or such a length of long ones, are dealt with in a few hundredths of a second. */
export const PIECE = 250;
export const PIECE_BYTES = 200_000;

/** For what takes a moment for each of many records. Everybody else is answered between two pieces. */
export async function eachPiece<One>(all: readonly One[], run: (some: readonly One[]) => void | Promise<void>) {
  for (let i = 0; i < all.length; i += PIECE) {
    await nextTurn();
    await run(all.slice(i, i + PIECE));
  }
}
