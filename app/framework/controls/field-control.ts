import {
  booleanAttribute,
  Directive,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { FormControl } from '@angular/forms';
import { ENTERED } from '../../core/dialogs/entered.ts';

/** A translation key or text, with its parameters. */
export interface FieldMessage {
  readonly text: string;
  readonly values?: Readonly<Record<string, string | number>>;
}

export interface FieldChange<T> {
  readonly value: T;
}

export const REQUIRED: FieldMessage = { text: 'COMMON_VALIDATION_MESSAGES.VALID_REQUIRED' };

/**
 * Base class of the form controls. Each wraps its own FormControl, so that Material shows its state; forms see only the
 * inputs, outputs and these methods. Validation runs on submit, and typing clears the message.
 */
@Directive({ host: { '[attr.id]': 'null' } })
export abstract class FieldControl<T> {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef);
  /** The id of the element inside that a person acts on. */
  readonly id = input('');
  /** A translation key, or a text. */
  readonly label = input('');
  readonly mandatory = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly valueChange = output<FieldChange<T>>();

  protected readonly control: FormControl<T>;
  protected readonly message = signal<FieldMessage | undefined>(undefined);

  constructor(empty: T) {
    this.control = new FormControl(empty, { nonNullable: true });
    effect(() => {
      const off = this.disabled();
      untracked(() => (off ? this.control.disable({ emitEvent: false }) : this.control.enable({ emitEvent: false })));
    });
    // Clear the "required" message when the field becomes optional.
    effect(() => this.mandatory() || untracked(() => this.clearMessage()));
  }

  /** What is wrong with the value, or nothing. */
  protected abstract fault(value: T): FieldMessage | undefined;

  get value(): T {
    return this.control.value;
  }

  /** Shows what is wrong, if anything is. A control that can't be changed is never at fault. */
  isValid(): boolean {
    const fault = this.control.disabled ? undefined : this.fault(this.control.value);
    this.showMessage(fault);
    return !fault;
  }

  showMessage(message: FieldMessage | undefined): void {
    this.message.set(message);
    this.control.setErrors(message ? { fault: true } : null);
    if (message) this.control.markAsTouched();
  }
  clearMessage(): void {
    this.showMessage(undefined);
  }
  /** Alias of `clearMessage`. */
  clearmessage(): void {
    this.clearMessage();
  }
  clearSelectInput(): void {
    this.control.reset();
    this.clearMessage();
  }
  focus(): void {
    this.#host.nativeElement
      .querySelector<HTMLElement>('input:not([type=hidden]), select, textarea, mat-select, button')
      ?.focus();
  }

  /** Sets a value without emitting a change. The echo of what the person is typing is ignored. */
  protected show(value: T): void {
    if (value === this.control.value) return;
    this.control.setValue(value, { emitEvent: false });
    this.clearMessage();
  }
  /** Reports a change made by the person. */
  protected change(value: T): void {
    this.clearMessage();
    this.#host.nativeElement.dispatchEvent(new Event(ENTERED, { bubbles: true }));
    this.valueChange.emit({ value });
  }
  /** Reports typed text that stands for no value yet, and so changes none. */
  protected reportText(): void {
    this.#host.nativeElement.dispatchEvent(new CustomEvent(ENTERED, { bubbles: true, detail: 'text' }));
  }
}

export const isBlank = (value: unknown): boolean =>
  value === undefined ||
  value === null ||
  (typeof value === 'string' && !value.trim()) ||
  (Array.isArray(value) && !value.length);

export const asText = (value: unknown): string => (value === undefined || value === null ? '' : String(value));
