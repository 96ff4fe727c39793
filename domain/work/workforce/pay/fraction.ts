import { decimalsOf } from '../../../records/amounts.ts';

/**
 * Pay is worked out in exact fractions and rounded once per amount: to the currency's smallest unit, halves away from
 * zero. Sums add the rounded amounts, so what a payslip lists adds up to its total.
 */
export type Fraction = readonly [numerator: bigint, denominator: bigint];

const magnitude = (value: bigint) => (value < 0n ? -value : value);

function reduced(numerator: bigint, denominator: bigint): Fraction {
  if (denominator === 0n) throw new RangeError('Division by zero');
  let [divisor, rest] = [magnitude(denominator), magnitude(numerator)];
  while (rest) [divisor, rest] = [rest, divisor % rest];
  if (denominator < 0n) divisor = -divisor;
  return [numerator / divisor, denominator / divisor];
}

/** Of a decimal text, or of a stored number with up to three decimals. */
export function fraction(value: number | string): Fraction {
  const [whole = '', decimals = ''] = (typeof value === 'number' ? value.toFixed(3) : value).split('.');
  return reduced(BigInt(whole + decimals), 10n ** BigInt(decimals.length));
}

export const ZERO: Fraction = [0n, 1n];

export const plus = ([a, b]: Fraction, [c, d]: Fraction): Fraction => reduced(a * d + c * b, b * d);
export const minus = (from: Fraction, [c, d]: Fraction): Fraction => plus(from, [-c, d]);
export const times = ([a, b]: Fraction, [c, d]: Fraction): Fraction => reduced(a * c, b * d);
export const over = ([a, b]: Fraction, [c, d]: Fraction): Fraction => reduced(a * d, b * c);
export const ratio = (part: number, whole: number): Fraction => over(fraction(part), fraction(whole));

export function toMoney([numerator, denominator]: Fraction, currency?: string): number {
  const unit = 10 ** decimalsOf(currency);
  const units = (magnitude(numerator) * 2n * BigInt(unit) + denominator) / (denominator * 2n);
  return Number(numerator < 0n ? -units : units) / unit;
}
