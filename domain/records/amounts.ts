import { shownNumber } from './written-number.ts';

/** Amounts are added as whole thousandths, so that 0.1 + 0.2 equals 0.3. */
const PARTS = 1000;

export const AMOUNT_DECIMALS = 3;
export const LARGEST_AMOUNT = 999_999_999_999;

export type Amount = number | string | null | undefined;

const inParts = (amount: Amount) => Math.round(Number(amount ?? 0) * PARTS) || 0;

export const roundAmount = (amount: Amount): number => inParts(amount) / PARTS;

const STANDARD_CODE = /^[A-Z]{3}$/;
/** Asking for them takes longer than rounding an amount. */
const knownDecimals = new Map<string, number>();

/** The decimals of a currency's amounts: none for yen, three for some dinars, and two where the code tells nothing. */
export function decimalsOf(currency = ''): number {
  if (!STANDARD_CODE.test(currency)) return 2;
  if (!knownDecimals.has(currency)) {
    const format = new Intl.NumberFormat('en', { style: 'currency', currency });
    knownDecimals.set(currency, format.resolvedOptions().maximumFractionDigits ?? 2);
  }
  return knownDecimals.get(currency)!;
}

/** An amount in whole cents, or in whole yen. Halves go up. */
export function moneyOf(amount: Amount, currency?: string): number {
  const unit = 10 ** decimalsOf(currency);
  return Math.round((inParts(amount) * unit) / PARTS) / unit;
}

/** An empty amount counts as 0. */
export const sumOf = (amounts: readonly Amount[]): number =>
  amounts.reduce<number>((sum, amount) => sum + inParts(amount), 0) / PARTS;

/** Grouped, with two or three decimals: like the sample, else in that locale, else as the device does. */
export function amountText(amount: Amount, locale?: string, sample?: string): string {
  const decimals = { minimumFractionDigits: 2, maximumFractionDigits: AMOUNT_DECIMALS };
  const value = roundAmount(amount);
  return sample
    ? shownNumber(value.toLocaleString('en', { ...decimals, useGrouping: false }), sample)
    : value.toLocaleString(locale, decimals);
}
