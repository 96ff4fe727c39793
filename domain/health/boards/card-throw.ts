/** Where a finger has moved a card to, in pixels, and how fast it went there, in pixels per millisecond. */
export interface Pan {
  readonly deltaX: number;
  readonly deltaY: number;
  readonly velocityX: number;
  readonly velocityY: number;
}

export interface Throw {
  readonly isLiked: boolean;
  readonly transform: string;
}

/** Shorter drags spring back. */
const THROW_FROM = 80;
const STACK_STEP = 6;

const turn = ({ deltaX, deltaY }: Pan) => `rotate(${0.03 * deltaX * (deltaY / 80)}deg)`;

export const stackedTransform = (index: number): string => `scale(1) translateX(${STACK_STEP * index}px)`;

export const draggedTransform = (pan: Pan): string => `translate(${pan.deltaX}px, ${pan.deltaY}px) ${turn(pan)}`;

/** What a button does to the top card. */
export const sentTransform = (isLiked: boolean, moveOutWidth: number): string =>
  isLiked
    ? `translate(${moveOutWidth}px, -100px) rotate(-30deg)`
    : `translate(-${moveOutWidth}px, -100px) rotate(30deg)`;

/** Nothing when the card springs back, which the last one always does. */
export function thrown(pan: Pan, moveOutWidth: number, cards: number): Throw | undefined {
  const { deltaX, deltaY, velocityX, velocityY } = pan;
  if (cards < 2 || Math.abs(deltaX) < THROW_FROM) return undefined;
  const across = Math.max(Math.abs(velocityX), 1) * moveOutWidth;
  const down = Math.abs(velocityY) * moveOutWidth;
  const isLiked = deltaX > 0;
  return {
    isLiked,
    transform: `translate(${isLiked ? across : -across}px, ${(deltaY > 0 ? down : -down) + deltaY}px) ${turn(pan)}`,
  };
}
