import { type Amount, AMOUNT_DECIMALS, amountText as textOf } from '../../domain/records/amounts.ts';
import { shownNumber } from '../../domain/records/written-number.ts';
import { session } from './session/session.ts';

/** How the person writes amounts, like "123.456,00"; as the device does while they have no format of their own. */
export const amountSample = (): string => session.amountSample || textOf(123_456);

/** Grouped, with two or three decimals, in the person's amount format. */
export const amountText = (amount: Amount): string => textOf(amount, undefined, amountSample());

/** A count or a measure, grouped with the same separators. */
export const figureText = (figure: number, mostDecimals = AMOUNT_DECIMALS): string =>
  shownNumber(String(Number(figure.toFixed(mostDecimals))), amountSample());
