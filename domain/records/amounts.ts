/** Amounts are added as whole thousandths, so that 0.1 + 0.2 equals 0.3. */
const PARTS = 1000;

export const AMOUNT_DECIMALS = 3;
export const LARGEST_AMOUNT = 999_999_999_999;

type Amount = number | string | null | undefined;

const inParts = (amount: Amount) => Math.round(Number(amount ?? 0) * PARTS) || 0;

export const roundAmount = (amount: Amount): number => inParts(amount) / PARTS;

/** An empty amount counts as 0. */
export const sumOf = (amounts: readonly Amount[]): number =>
  amounts.reduce<number>((sum, amount) => sum + inParts(amount), 0) / PARTS;

/** Grouped, with two or three decimals; in the device's locale unless one is given. */
export const amountText = (amount: Amount, locale?: string): string =>
  roundAmount(amount).toLocaleString(locale, { minimumFractionDigits: 2, maximumFractionDigits: AMOUNT_DECIMALS });
