/*
 * Adapts a form control to the action table: the stored value becomes rows, each passed through
 * `read` where one is given, and the field's label becomes the title.
 */
import { Component, computed, inject, Injector, input, runInInjectionContext } from '@angular/core';
import type { LogAction } from '../../../domain/records/action-history.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { ActionTableComponent } from './action-table.component.ts';

@Component({
  selector: 'app-action-history-field',
  imports: [ActionTableComponent],
  template: `<app-action-table [title]="field().label()" [entries]="entries()" [numbered]="numbered()" />`,
})
export class ActionHistoryFieldComponent extends BoundControl {
  readonly numbered = input(false);
  readonly read = input<(entry: never) => LogAction>();
  readonly #injector = inject(Injector);

  /**
   * `read` may call `inject()`, which a computed alone does not allow. An empty value gives no
   * rows.
   */
  protected readonly entries = computed(() =>
    runInInjectionContext(this.#injector, () =>
      ((this.field().value() || []) as never[]).map((entry): LogAction => this.read()?.(entry) ?? entry),
    ),
  );
}
