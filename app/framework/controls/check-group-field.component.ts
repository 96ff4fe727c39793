/*
 * Shows a field's options as check boxes, or as a plain list of names while the field is locked.
 * Which boxes are ticked is derived from the field's value, and a tick writes a whole new value
 * back to the field, from which the boxes are derived again. Only the message is state of this
 * class.
 */
import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { BoundControl } from '../forms/bound-control.ts';
import { type FieldMessage, REQUIRED } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { type Option, sameId } from './option.ts';

/** Several of a few choices that are all in sight. The value is a list, stored like that of a multi-select. */
@Component({
  selector: 'app-check-group-field',
  imports: [FieldMessageComponent, MatCheckboxModule, TranslatePipe],
  styleUrls: ['./field-control.scss', './read-value.scss'],
  styles: `
    fieldset {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--gap);
      margin: 0;
      padding: 0;
      border: 0;
    }
  `,
  template: `
    @if (field().locked()) {
      <dl>
        <dt>{{ field().label() | translate }}</dt>
        <dd>
          @for (option of ticked(); track option.ID) {
            {{ (option.NAME | translate) + ($last ? '' : ', ') }}
          } @empty {
            –
          }
        </dd>
      </dl>
    } @else {
      <fieldset>
        <legend>{{ field().label() | translate }}{{ field().required() ? '*' : '' }}</legend>
        @for (option of field().options(); track option.ID) {
          <mat-checkbox [checked]="ticked().includes(option)" (change)="tick(option, $event.checked)">
            {{ option.NAME | translate }}
          </mat-checkbox>
        }
      </fieldset>
      @if (message(); as fault) {
        <app-field-message class="fault" role="alert" [message]="fault" />
      }
    }
  `,
})
export class CheckGroupFieldComponent extends BoundControl {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef);
  /** The value is an object with a boolean for each option's id. */
  readonly asFlags = input(false);

  protected readonly message = signal<FieldMessage | undefined>(undefined);
  /**
   * Filtering the options, not the value, keeps the order of the options and leaves out stored ids
   * that have no option.
   */
  protected readonly ticked = computed(() => {
    const field = this.field();
    // A value of null or undefined counts as no flags, so nothing is ticked.
    const flags = (field.value() ?? {}) as Readonly<Record<string, unknown>>;
    return field
      .options()
      .filter(({ ID }) => (this.asFlags() ? flags[ID] : field.chosenIds().some((id) => sameId(id, ID))));
  });

  override isValid(): boolean {
    // A locked field is never reported as missing, since the person couldn't fill it.
    const isMissing = this.field().required() && !this.field().locked() && !this.ticked().length;
    this.showMessage(isMissing ? REQUIRED : undefined);
    return !isMissing;
  }
  override focus(): void {
    // Finds the first check box. A locked field renders none, and the call then does nothing.
    this.#host.nativeElement.querySelector('input')?.focus();
  }
  override showMessage(message: FieldMessage | undefined): void {
    this.message.set(message);
  }

  protected tick(changed: Option, on: boolean): void {
    const field = this.field();
    // The ticked list still reflects the old value here, so the changed option takes its state
    // from the event and the others from the list.
    const isOn = (option: Option) => (option === changed ? on : this.ticked().includes(option));
    this.message.set(undefined);
    // Each option gets a flag, also the ones that are off: with options 1, 2 and 3 and 1 ticked,
    // ticking 3 stores true, false, true. The other form hands over options 1 and 3.
    if (this.asFlags()) field.change(Object.fromEntries(field.options().map((option) => [option.ID, isOn(option)])));
    else field.takeMany(field.options().filter(isOn));
  }
}
