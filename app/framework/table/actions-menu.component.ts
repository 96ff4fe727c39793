/*
 * Shows the controls and related pages of one list row in a dialog and hands the pick back to its
 * opener. The row, its controls and its entries come in as dialog data; the template draws a
 * button for each control and entry, and a press closes the dialog with a choice that holds the
 * action or the entry. The row is only read here, for the state of its switches and ticks.
 * Carrying out the choice is left to the table that awaits the closing value.
 */
import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { SubmenuItem } from '../../../domain/admin/config/menu.ts';
import type { RowAction } from '../../../domain/row-actions/row-actions.ts';
import { ArrowKeysDirective } from '../../core/dialogs/arrow-keys.directive.ts';
import { DangerDirective } from '../../core/dialogs/danger.directive.ts';
import { placeMenu } from '../../core/dialogs/menu-place.ts';
import type { ListRow } from './list-row.ts';
import type { RowControl } from './row-control.ts';
import { SwitchMarkComponent } from './switch-mark.component.ts';

export interface ActionsMenu {
  readonly row: ListRow;
  readonly controls: readonly RowControl[];
  /** The pages about the record. */
  readonly entries: readonly SubmenuItem[];
}
/**
 * A pick fills one of the two fields. The opener tests each by itself, so a menu closed without a
 * pick has no effect.
 */
export interface MenuChoice {
  readonly action?: RowAction;
  readonly entry?: SubmenuItem;
}

/** Everything that can be done with one record of a list, and the pages that lead on from it. */
@Component({
  selector: 'app-actions-menu',
  imports: [ArrowKeysDirective, DangerDirective, MatDialogModule, SwitchMarkComponent, TranslatePipe],
  template: `
    <header>
      <h2>{{ 'COMMON_FIELDS.ACTIONS' | translate }}</h2>
      <button type="button" mat-dialog-close [aria-label]="'COMMON_BUTTONS.BUTTON_CLOSE' | translate">
        <i class="fas fa-xmark" aria-hidden="true"></i>
      </button>
    </header>
    <mat-dialog-content appArrowKeys>
      @for (control of menu.controls; track control.action) {
        <button
          type="button"
          class="entry"
          [appDanger]="control.action.icon"
          [attr.role]="control.action.control === 'button' ? null : 'switch'"
          [attr.aria-checked]="isOn(control)"
          [attr.aria-disabled]="control.isInert"
          [attr.aria-label]="control.action.control === 'switch' ? ('COMMON_FIELDS.ENABLED' | translate) : null"
          [title]="control.name"
          (click)="control.isInert || choose({ action: control.action })"
        >
          @if (control.action.control === 'switch') {
            <app-switch-mark [isOn]="!!isOn(control)" />
          } @else {
            <i class="fas fa-{{ iconOf(control) }}" aria-hidden="true"></i>
          }
          {{ control.label }}
        </button>
      }
      @for (entry of menu.entries; track entry.submenu_id) {
        <button
          type="button"
          class="entry"
          [class.apart]="$first"
          [title]="entry.submenu_display_name"
          (click)="choose({ entry })"
        >
          <i class="fas fa-{{ entry.icon_name }}" aria-hidden="true"></i>
          {{ entry.submenu_display_name }}
        </button>
      }
    </mat-dialog-content>
  `,
  styleUrl: './actions-menu.component.scss',
})
export class ActionsMenuComponent {
  protected readonly menu = inject<ActionsMenu>(MAT_DIALOG_DATA);
  readonly #dialog = inject<MatDialogRef<unknown, MenuChoice>>(MatDialogRef);

  constructor() {
    placeMenu();
  }

  /**
   * Inert controls don't get this far: the template stops at isInert, since aria-disabled alone
   * would still let the click through.
   */
  protected choose(choice: MenuChoice): void {
    this.#dialog.close(choice);
  }
  protected isOn({ action }: RowControl): boolean | null {
    // Null makes Angular drop aria-checked from plain buttons. Boolean turns an unset flag into
    // false, so an untouched switch or tick still states that it is off.
    return action.control === 'button'
      ? null
      : Boolean(action.control === 'switch' ? this.menu.row.isEnabled : this.menu.row.checked);
  }
  protected iconOf(control: RowControl): string {
    const isOn = this.isOn(control);
    // Compare with null, not for falsiness: an unticked row gives false and must go on to
    // 'square'. An empty icon name also falls back to 'circle-dot'.
    if (isOn === null) return control.action.icon || 'circle-dot';
    return isOn ? 'square-check' : 'square';
  }
}
