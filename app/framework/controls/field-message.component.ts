import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FieldMessage } from './field-control.ts';

/** The validation message below a control. */
@Component({
  selector: 'app-field-message',
  imports: [TranslatePipe],
  template: `
    @if (message(); as fault) {
      {{ fault.text | translate: fault.values }}
    }
  `,
  // Beside the strut that Material puts in front, the text's first blank would be seen.
  styles: `
    :host {
      display: inline-block;
      vertical-align: top;
    }
  `,
})
export class FieldMessageComponent {
  readonly message = input.required<FieldMessage | undefined>();
}
