/*
 * Draws a button for each view that the page's settings switch on, and nothing while there are
 * fewer than two. The selected view starts from the default handed in, goes out once at the start
 * and again with every click. The parent learns the view from that one output and needs no rule of
 * its own for the first.
 */
import { Component, computed, input, linkedSignal, type OnInit, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { displayViewsEnum } from '../../../domain/constants/vocabulary.ts';
import type { PublishedPage } from '../../core/configuration/configuration-service.ts';

/**
 * Their order is that of the buttons. `field` is the key in the page's settings, the value emitted
 * and the end of the translation key.
 */
const VIEWS = [
  { field: displayViewsEnum.LIST_VIEW, iconClass: 'fas fa-list' },
  { field: displayViewsEnum.GRID_VIEW, iconClass: 'fas fa-table-cells-large' },
  { field: displayViewsEnum.CALENDAR_VIEW, iconClass: 'fas fa-calendar-days' },
] as const;

/** Switches between the views that the enterprise has switched on for a page. */
@Component({
  selector: 'app-display-views',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    @if (views().length > 1) {
      <div role="group" [attr.aria-label]="'PAGE_HEADER.VIEWS' | translate">
        @for (view of views(); track view.field) {
          <button
            matIconButton
            type="button"
            [class]="view.field === selected() ? 'link-active' : 'cursor-pointer'"
            [attr.aria-pressed]="view.field === selected()"
            [attr.aria-label]="'PAGE_HEADER.' + view.field | translate"
            (click)="choose(view.field)"
          >
            <i [class]="view.iconClass" aria-hidden="true"></i>
          </button>
        }
      </div>
    }
  `,
  styles: `
    div {
      display: flex;
    }
    .link-active {
      background: var(--sidebar-menu-link-active-bg-color);
      color: var(--sidebar-menu-link-active-color);
    }
    @media (max-width: 767px) {
      .link-active {
        display: none;
      }
    }
  `,
})
export class DisplayViewsComponent implements OnInit {
  readonly defaultView = input('');
  readonly selectedPageObj = input<PublishedPage>();
  readonly selectedViewType = output<string>();

  /**
   * A click overrides it until `defaultView` changes.
   */
  protected readonly selected = linkedSignal<string>(() => this.defaultView() || displayViewsEnum.LIST_VIEW);
  /**
   * Empty until the page's settings have arrived.
   */
  protected readonly views = computed(() =>
    VIEWS.filter(({ field }) => this.selectedPageObj()?.display_setttings[field]),
  );

  /** The page and its table take their first view from here. */
  ngOnInit(): void {
    // The inputs are set by now; in a constructor `defaultView` would still be empty.
    this.selectedViewType.emit(this.selected());
  }

  /**
   * Also emits when the selected view is pressed again.
   */
  protected choose(view: string): void {
    this.selected.set(view);
    this.selectedViewType.emit(view);
  }
}
