import { signal } from '@angular/core';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Values } from './form-field.ts';

/** Whatever a form asks before it is sent: a control, or a block of controls. */
export interface Checked {
  /** Shows its own message when it is not. */
  isValid(): boolean;
  focus?(): void;
}

/** Members that are all asked, so that each shows its message. */
export interface CheckGroup {
  readonly all: readonly string[];
}
export const all = (...names: string[]): CheckGroup => ({ all: names });

/** A field, a group of fields, or a rule of the whole form. */
export type Check = string | CheckGroup | ((values: Values) => boolean);

/** The record with another value at a dotted path; only the objects on the way there are copied. */
export function withValue(record: Values, path: string, value: unknown): Values {
  const [step = '', ...rest] = path.split('.');
  if (!rest.length) return { ...record, [step]: value };
  const inner = record[step];
  return { ...record, [step]: withValue(inner !== null && typeof inner === 'object' ? (inner as Values) : {}, rest.join('.'), value) };
}

/** The values of one form, and its controls in the order in which they are asked. */
export class FormStore {
  readonly #values = signal<Values>({});
  readonly #controls = new Map<string, Checked>();
  /** Plain and never changed in place: each change makes a new object. */
  readonly values = this.#values.asReadonly();
  readonly #loads = signal(0);
  /** Grows whenever the values of another record come in. */
  readonly loads = this.#loads.asReadonly();

  constructor(values: Values = {}) {
    this.#values.set(values);
  }

  get(path: string): unknown {
    return valueAt(this.#values(), path);
  }
  set(path: string, value: unknown): void {
    if (!Object.is(this.get(path), value)) this.#values.update((values) => withValue(values, path, value));
  }
  /** Takes another record's values. */
  load(values: Values): void {
    this.#values.set(values);
    this.#loads.update((count) => count + 1);
  }

  /** Makes a control known while it is shown; the result forgets it again. */
  register(name: string, control: Checked): () => void {
    this.#controls.set(name, control);
    return () => {
      if (this.#controls.get(name) === control) this.#controls.delete(name);
    };
  }

  /**
   * Asks one after another and stops at the first that fails, which gets the focus. What is not shown is valid. Without
   * an order all that are shown are asked.
   */
  check(order: readonly Check[] = [...this.#controls.keys()]): boolean {
    return order.every((check) => {
      if (typeof check === 'function') return check(this.#values());
      const failed = (typeof check === 'string' ? [check] : check.all)
        .map((name) => this.#controls.get(name))
        .filter((control) => control && !control.isValid());
      failed[0]?.focus?.();
      return !failed.length;
    });
  }
}
