import { Component, computed, input, output } from '@angular/core';
import { MAT_TOOLTIP_DEFAULT_OPTIONS, MatTooltip } from '@angular/material/tooltip';
import type { RowAction } from '../../../domain/row-actions/row-actions.ts';
import { DangerDirective } from '../../core/dialogs/danger.directive.ts';
import { controlsAt, type IconPlaces, usableOf } from './icon-places.ts';
import type { ListRow } from './list-row.ts';
import type { RowControl } from './row-control.ts';
import { StatusSwitchComponent } from './status-switch.component.ts';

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
  /** The same for all rows of the table, so that an action stands in one column. */
  readonly places = input.required<IconPlaces>();
  readonly menuName = input('');
  /** The menu has something beside the row's actions. */
  readonly hasMore = input(false);
  readonly pressed = output<RowAction>();
  readonly menuOpened = output<void>();

  protected readonly atHand = computed(() => controlsAt(this.places(), this.controls()));
  protected readonly hasMenu = computed(
    () => this.hasMore() || usableOf(this.controls()).length > this.atHand().filter(({ control }) => control).length,
  );

  protected isWorded({ action }: RowControl): boolean {
    return action.control === 'button' && !action.icon;
  }
}
