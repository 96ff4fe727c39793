import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export type PolicyKind = 'TERMS' | 'PRIVACY' | 'COOKIES';

/** What people agree to, in plain words. */
@Component({
  selector: 'app-policy',
  imports: [TranslatePipe],
  template: `{{ 'POLICIES.' + kind() + '_TEXT' | translate }}`,
  styles: `
    :host {
      display: block;
      white-space: pre-line;
    }
  `,
})
export class PolicyComponent {
  readonly kind = input.required<PolicyKind>();
}
