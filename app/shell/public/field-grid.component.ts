import { Component, input } from '@angular/core';
import { FormFieldComponent } from '../../framework/forms/form-field.component.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import type { FormStore } from '../../framework/forms/form-store.ts';

/** Declared fields, side by side where there is room. */
@Component({
  selector: 'app-field-grid',
  imports: [FormFieldComponent],
  template: `
    @for (field of fields(); track field.name) {
      <app-form-field [field]="field" [form]="form()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 16.25rem), 1fr));
      gap: 16px;
      align-items: start;
    }
  `,
})
export class FieldGridComponent {
  readonly fields = input.required<readonly FormField[]>();
  readonly form = input.required<FormStore>();
}
