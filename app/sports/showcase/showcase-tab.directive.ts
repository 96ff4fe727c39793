import { Directive, inject, input, output, TemplateRef } from '@angular/core';

/** A tab of a showcase. Its content is created when the tab is first opened, and kept from then on. */
@Directive({ selector: 'ng-template[appShowcaseTab]' })
export class ShowcaseTabDirective {
  /** The label's translation key. */
  readonly label = input.required<string>({ alias: 'appShowcaseTab' });
  readonly count = input<number>();
  /** The person switches to it, or clicks its label while it is open. */
  readonly chosen = output<void>();
  readonly content = inject(TemplateRef);
}
