/*
 * Offers a page's actions as a row of buttons, the first one filled, or as one floating button.
 * Both ways end in the same output, which hands over the whole item; carrying it out is left to
 * the parent. The floating button runs a single action at once and puts several into an action
 * sheet.
 */
import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import type { PageActionItem } from './page-header-items.ts';

/** What a page as a whole can do: buttons in its header, or one floating button on phones. */
@Component({
  selector: 'app-page-actions',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    @if (isFabDisplay()) {
      @if (actionsList()[0]; as first) {
        @let name = isSingle() ? first.displayName : 'PAGE_HEADER.ACTIONS';
        <button matFab type="button" (click)="choose()" [attr.aria-label]="name | translate">
          <i [class]="isSingle() ? first.iconClass : 'fas fa-ellipsis-vertical'" aria-hidden="true"></i>
        </button>
      }
    } @else {
      @for (action of actionsList(); track action.actionName) {
        <button [matButton]="$first ? 'filled' : 'outlined'" type="button" (click)="selectedAction.emit(action)">
          <i [class]="action.iconClass" aria-hidden="true"></i>
          {{ action.displayName | translate }}
        </button>
      }
    }
  `,
  styleUrl: './page-actions.component.scss',
  host: { '[class.floating]': 'isFabDisplay()' },
})
export class PageActionsComponent {
  readonly isFabDisplay = input(false, { transform: booleanAttribute });
  readonly actionsList = input<readonly PageActionItem[]>([]);
  readonly selectedAction = output<PageActionItem>();
  readonly #sheet = inject(ActionSheet);

  /**
   * The template asks this too, so the floating button's icon and name match what a press does.
   */
  protected isSingle(): boolean {
    return this.actionsList().length === 1;
  }
  protected choose(): void {
    const actions = this.actionsList();
    if (this.isSingle()) return this.selectedAction.emit(actions[0]!);
    // The choice comes back through `handler`, so nothing waits for the sheet. It takes the bare
    // icon name: "fas fa-plus" becomes "plus", and a class without "fa-" gives no icon.
    void this.#sheet.present(
      actions.map((action) => ({
        text: action.displayName,
        icon: /fa-([\w-]+)/.exec(action.iconClass)?.[1],
        handler: () => this.selectedAction.emit(action),
      })),
    );
  }
}
