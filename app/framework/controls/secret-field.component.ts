import { Component, computed, linkedSignal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SECRET_IS_SET } from '../../../domain/records/fields.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { InputComponent } from './input.component.ts';

/** A secret can be replaced but not read. Left empty, it keeps what is stored. */
@Component({
  selector: 'app-secret-field',
  imports: [InputComponent, TranslatePipe],
  styles: `
    p {
      padding: 4px 16px 0;
      color: var(--muted-text-color);
      font-size: 0.75rem;
    }
  `,
  template: `
    <app-input
      #control
      type="password"
      autocomplete="new-password"
      [label]="field().label()"
      [value]="typed()"
      [maxlength]="most()"
      [eye]="!!typed()"
      [mandatory]="field().required() && !isSet()"
      [disabled]="field().locked()"
      (valueChange)="change($event.value)"
    />
    @if (isSet()) {
      <p><i class="fas fa-lock" aria-hidden="true"></i> {{ 'SECRET.KEPT' | translate }}</p>
    }
  `,
})
export class SecretFieldComponent extends BoundControl {
  /** The value that the record came with, whatever has been typed since. */
  readonly #loaded = computed(() => {
    this.field().form().loads();
    return { value: untracked(this.field().value) };
  });
  protected readonly isSet = computed(() => this.#loaded().value === SECRET_IS_SET);
  protected readonly most = computed(() => Number(this.field().max()) || undefined);
  protected readonly typed = linkedSignal({
    source: this.#loaded,
    computation: ({ value }) => (value === SECRET_IS_SET ? '' : String(value ?? '')),
  });

  protected change(text: string): void {
    this.typed.set(text);
    this.field().change(text || (this.isSet() ? SECRET_IS_SET : ''));
  }
}
