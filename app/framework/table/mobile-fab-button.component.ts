/*
 * Draws nothing for no actions, a direct button for one, and for several a button that shows or
 * hides the rest. Choosing an action closes the menu and then either navigates or raises a window
 * event. Apart from that, the component keeps whether the tiles above the list are shown; it
 * reports this once at the start and again at each call of `toggle`, which its own template
 * doesn't use.
 */
import { Component, inject, input, type OnInit, output, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import type { PageActionItem } from '../header/page-header-items.ts';

/** What a page offers on phones, on one small button that opens upwards when there is more than one thing to do. */
@Component({
  selector: 'app-mobile-fab-button',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    @if (actionData().length > 1) {
      @if (isOpen()) {
        @for (action of actionData(); track action.actionName) {
          <button matMiniFab type="button" [attr.aria-label]="action.displayName | translate" (click)="choose(action)">
            <i [class]="action.iconClass" aria-hidden="true"></i>
          </button>
        }
      }
      <button
        matMiniFab
        type="button"
        [attr.aria-expanded]="isOpen()"
        [attr.aria-label]="'COMMON_FIELDS.ACTIONS' | translate"
        (click)="isOpen.set(!isOpen())"
      >
        <i class="fas {{ isOpen() ? 'fa-times' : 'fa-caret-up' }}" aria-hidden="true"></i>
      </button>
    } @else if (actionData()[0]; as action) {
      <button matMiniFab type="button" [attr.aria-label]="action.displayName | translate" (click)="choose(action)">
        <i [class]="action.iconClass" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: `
    :host {
      position: fixed;
      inset-inline-end: 16px;
      bottom: calc(72px + env(safe-area-inset-bottom));
      z-index: 5;
      display: grid;
      gap: 12px;
    }
    @media (min-width: 768px) {
      :host {
        display: none;
      }
    }
  `,
})
export class MobileFabButtonComponent implements OnInit {
  readonly #navigation = inject(PageNavigation);
  readonly #route = inject(ActivatedRoute);

  readonly actionData = input<readonly PageActionItem[]>([]);
  /** Whether the tiles above the list are shown. */
  readonly statsEmitter = output<boolean>();
  protected readonly isOpen = signal(false);
  /**
   * The template doesn't read this, so it needs no signal; the parent learns of it through
   * `statsEmitter` alone.
   */
  #showsTiles = true;

  /**
   * In the constructor the parent's listener would not be attached yet, and the first value would
   * be lost.
   */
  ngOnInit(): void {
    this.statsEmitter.emit(this.#showsTiles);
  }

  /**
   * The state starts as true, so the first call reports false.
   */
  toggle(): void {
    this.#showsTiles = !this.#showsTiles;
    this.statsEmitter.emit(this.#showsTiles);
  }

  /** An action without an address opens the page's filters. */
  protected choose({ redirectURL, isClearCache, isRelativeRoute, queryParams }: PageActionItem): void {
    // Comes before the branch so that the menu closes on either path.
    this.isOpen.set(false);
    // `length` covers an empty string as well as an empty list. For the navigation, `flat` brings
    // both forms to a list: 'a' and ['a'] each become ['a']. The route is passed along as the
    // starting point for relative addresses.
    if (!redirectURL.length) dispatchEvent(new Event('userFilterEnabled'));
    else
      void this.#navigation.redirectToUrl(
        [redirectURL].flat(),
        isClearCache,
        isRelativeRoute,
        queryParams,
        this.#route,
      );
  }
}
