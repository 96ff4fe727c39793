import { sumOf } from '../../records/amounts.ts';
import type { JournalLine } from './journal-entry.ts';

type Sides = readonly Partial<Pick<JournalLine, 'debit_amount' | 'credit_amount'>>[];

export const debitTotal = (lines: Sides = []): number => sumOf(lines.map((line) => line.debit_amount));
export const creditTotal = (lines: Sides = []): number => sumOf(lines.map((line) => line.credit_amount));

export const isBalanced = (lines: Sides = []): boolean => debitTotal(lines) === creditTotal(lines);
