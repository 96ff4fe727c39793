import { Component, computed, input, output } from '@angular/core';
import { MAT_TOOLTIP_DEFAULT_OPTIONS, MatTooltip } from '@angular/material/tooltip';
import type { RowAction } from '../../../domain/row-actions/row-actions.ts';
import { DangerDirective } from '../../core/dialogs/danger.directive.ts';
import type { ListRow } from './list-row.ts';
import type { RowControl } from './row-control.ts';
import { StatusSwitchComponent } from './status-switch.component.ts';

const MOST_AT_HAND = 4;

/** The actions of one row of a table: a few at hand, the others in the menu. */
@Component({
  selector: 'app-row-actions',
  imports: [DangerDirective, MatTooltip, StatusSwitchComponent],
  templateUrl: './row-actions.component.html',
  styleUrl: './row-actions.component.scss',
  // A tooltip covers the next row's buttons, so it must let the pointer through.
  providers: [
    {
      provide: MAT_TOOLTIP_DEFAULT_OPTIONS,
      useValue: { showDelay: 0, hideDelay: 0, touchendHideDelay: 1500, disableTooltipInteractivity: true },
    },
  ],
})
export class RowActionsComponent {
  readonly row = input.required<ListRow>();
  readonly controls = input.required<readonly RowControl[]>();
  readonly menuName = input('');
  /** The menu has something beside the row's actions. */
  readonly hasMore = input(false);
  readonly pressed = output<RowAction>();
  readonly menuOpened = output<void>();

  /** Switches show their state even where it can't be changed. */
  readonly #usable = computed(() =>
    this.controls().filter(({ isInert, action }) => !isInert || action.control === 'switch'),
  );
  protected readonly atHand = computed(() => {
    const usable = this.#usable();
    if (usable.length <= MOST_AT_HAND) return usable;
    const first = [...usable]
      .sort((a, b) => Number(b.action.inTable) - Number(a.action.inTable))
      .slice(0, MOST_AT_HAND);
    return usable.filter((control) => first.includes(control));
  });
  protected readonly hasMenu = computed(() => this.hasMore() || this.#usable().length > this.atHand().length);
}
