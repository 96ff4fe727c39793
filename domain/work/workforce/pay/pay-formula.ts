import { LARGEST_AMOUNT } from '../../../records/amounts.ts';
import { fraction, type Fraction, minus, over, plus, times, toMoney, ZERO } from './fraction.ts';

/** Each has a text in VALIDATION_MESSAGES that names the subject. */
export const FORMULA_FAULTS = {
  SYNTAX: 2201,
  UNKNOWN_ELEMENT: 2202,
  CYCLE: 2203,
  DIVISION_BY_ZERO: 2204,
  NAME_TAKEN: 2205,
  TOO_LARGE: 2206,
} as const;

export class FormulaFault extends Error {
  readonly kind: keyof typeof FORMULA_FAULTS;
  readonly subject: string;

  constructor(kind: keyof typeof FORMULA_FAULTS, subject: string) {
    super(`${kind}: ${subject}`);
    this.kind = kind;
    this.subject = subject;
  }
}

interface Element {
  readonly element_name: string;
  readonly formula: string;
}

const CTC = 'ctc';
const NUMBER = /^(?:\d+\.?\d*|\.\d+)$/;
const NAME = /^[\p{L}_]/u;
const TOKEN = /[\d.]+|[\p{L}_][\p{L}\p{M}\d\p{Join_C}_]*|\S/gu;

/** How formulas write an element's name: "House rent" is House_rent, in any case. */
export const formulaName = (name: string): string => name.trim().replace(/[^\p{L}\p{M}\d\p{Join_C}]+/gu, '_');
/** Older formulas have "_" for the joiners within Indian words, too. */
const keyOf = (name: string) =>
  formulaName(name)
    .toLowerCase()
    .replace(/[_\p{Join_C}]+/gu, '_');

/** Numbers, names, + - * / and brackets; "40%" is 0.4. */
function evaluate({ element_name, formula }: Element, valueOf: (name: string) => Fraction): Fraction {
  const tokens: string[] = [...(formula.match(TOKEN) ?? [])];
  const takes = (token: string) => tokens[0] === token && !!tokens.shift();
  const unreadable = () => new FormulaFault('SYNTAX', element_name);

  function operand(): Fraction {
    const token = tokens.shift() ?? '';
    if (NUMBER.test(token)) return fraction(token);
    if (NAME.test(token)) return valueOf(token);
    if (token !== '(') throw unreadable();
    const inner = sum();
    if (!takes(')')) throw unreadable();
    return inner;
  }
  function factor(): Fraction {
    if (takes('-')) return minus(ZERO, factor());
    const value = operand();
    return takes('%') ? times(value, [1n, 100n]) : value;
  }
  function divisor(): Fraction {
    const value = factor();
    if (value[0] === 0n) throw new FormulaFault('DIVISION_BY_ZERO', element_name);
    return value;
  }
  function product(): Fraction {
    for (let value = factor(); ;)
      if (takes('*')) value = times(value, factor());
      else if (takes('/')) value = over(value, divisor());
      else return value;
  }
  function sum(): Fraction {
    for (let value = product(); ;)
      if (takes('+')) value = plus(value, product());
      else if (takes('-')) value = minus(value, product());
      else return value;
  }

  const result = sum();
  if (tokens.length) throw unreadable();
  return result;
}

/** The elements' amounts, in their order. A formula that names another element gets its rounded amount. */
export function elementAmounts(elements: readonly Element[], costToCompany: number, currency?: string): number[] {
  const byKey = new Map<string, Element>();
  for (const element of elements) {
    const key = keyOf(element.element_name);
    if (key === CTC || byKey.has(key)) throw new FormulaFault('NAME_TAKEN', element.element_name);
    byKey.set(key, element);
  }
  const amounts = new Map<Element, number>();

  function amountOf(element: Element, askedBy: readonly Element[]): number {
    if (amounts.has(element)) return amounts.get(element)!;
    const path = [...askedBy, element];
    if (askedBy.includes(element)) {
      const cycle = path.slice(path.indexOf(element)).map(({ element_name }) => element_name);
      throw new FormulaFault('CYCLE', cycle.join(' → '));
    }
    const exact = evaluate(element, (name) => {
      if (keyOf(name) === CTC) return fraction(costToCompany);
      const other = byKey.get(keyOf(name));
      if (!other) throw new FormulaFault('UNKNOWN_ELEMENT', name);
      return fraction(amountOf(other, path));
    });
    const amount = toMoney(exact, currency);
    if (Math.abs(amount) > LARGEST_AMOUNT) throw new FormulaFault('TOO_LARGE', element.element_name);
    amounts.set(element, amount);
    return amount;
  }

  return elements.map((element) => amountOf(element, []));
}
