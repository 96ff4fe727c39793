/*
 * Wraps a single check box as a form control with a boolean value. The checked input is copied
 * into the control whenever it changes, and the person's clicks go out through the inherited
 * change method.
 */
import { booleanAttribute, Component, computed, effect, input, untracked } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { FieldControl, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';

export interface CheckboxOption {
  readonly value?: string | number;
  readonly displayname: string;
  readonly key?: string;
}

/** A check box. Its text is the first option's name, or the label. */
@Component({
  selector: 'app-checkbox',
  imports: [FieldMessageComponent, MatCheckboxModule, ReactiveFormsModule, TranslatePipe],
  styleUrl: './field-control.scss',
  template: `
    <mat-checkbox
      [id]="id()"
      [formControl]="control"
      [required]="mandatory()"
      [name]="option()?.key ?? null"
      (change)="change($event.checked)"
    >
      {{ option()?.displayname || label() | translate }}
    </mat-checkbox>
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class CheckboxComponent extends FieldControl<boolean> {
  readonly options = input<readonly CheckboxOption[]>([]);
  readonly checked = input(false, { transform: booleanAttribute });

  /**
   * Undefined for an empty list; the template then uses the label as text and sets no name.
   */
  protected readonly option = computed(() => this.options()[0]);

  constructor() {
    super(false);
    effect(() => {
      const checked = this.checked();
      // Untracked, so that signals read while showing the value don't make the effect run again
      // and overwrite what the person ticked.
      untracked(() => this.show(checked));
    });
  }

  protected fault(value: boolean): FieldMessage | undefined {
    // False is a complete answer for an optional box; a mandatory one passes only when ticked.
    return this.mandatory() && !value ? REQUIRED : undefined;
  }
}
