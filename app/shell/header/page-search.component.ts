/*
 * Shows a search button while the open page is the one that asked for searching, and passes the
 * typed text on through Screen. Opening creates the form and focuses its field, typing sends the
 * text after a pause, and closing sends an empty text at once. The pending timer is shared by
 * search and stop, so at most one text is waiting at a time.
 */
import { Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { stepsOf } from '../../../domain/admin/config/menu-routes.ts';
import { Screen } from '../../core/screen.ts';
import { MenuState } from '../menus/menu-state.ts';

/**
 * Typing 'a', 'ab' and 'abc' at 0, 100 and 200 ms sends only 'abc', at about 500 ms.
 */
const PAUSE_MS = 300;

/** Searches the open page's list, when the page has asked for it. */
@Component({
  selector: 'app-page-search',
  imports: [TranslatePipe],
  template: `
    @if (searchEnable()) {
      <button type="button" [attr.aria-label]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate" (click)="start()">
        <i class="fas fa-magnifying-glass" aria-hidden="true"></i>
      </button>
      @if (open()) {
        <form role="search" (submit)="$event.preventDefault()" (keydown.escape)="stop()">
          <input
            #text
            type="search"
            enterkeyhint="search"
            [attr.aria-label]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
            (input)="search(text.value)"
          />
          <button type="button" [attr.aria-label]="'COMMON_BUTTONS.BUTTON_CLOSE' | translate" (click)="stop()">
            <i class="fas fa-xmark" aria-hidden="true"></i>
          </button>
        </form>
      }
    }
  `,
  styles: `
    button {
      width: var(--touch);
      height: var(--touch);
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: inherit;
      cursor: pointer;
    }
    button:focus-visible {
      outline-color: currentcolor;
      outline-offset: -2px;
    }
    form {
      position: absolute;
      inset: 0;
      z-index: 1;
      display: flex;
      align-items: center;
      padding: 0 8px;
      background: var(--surface-color);
      color: var(--body-text-color);
    }
    input {
      flex: 1;
      min-width: 0;
      height: var(--touch);
      padding: 0 12px;
      border: 1px solid var(--line-color);
      border-radius: 20px;
      background: var(--background);
      color: inherit;
      font-size: 1rem;
    }
  `,
})
export class PageSearchComponent {
  readonly #screen = inject(Screen);
  readonly #address = inject(MenuState).address;
  /**
   * Undefined while the form is closed, as the field exists only inside it.
   */
  protected readonly text = viewChild<ElementRef<HTMLInputElement>>('text');
  /**
   * An empty page name means that no page has asked. Both addresses go through stepsOf before they
   * are compared, so that they have the same form.
   */
  protected readonly searchEnable = computed(() => {
    const page = this.#screen.searchedPage();
    return page !== '' && stepsOf(page).join('/') === stepsOf(this.#address()).join('/');
  });
  protected readonly open = signal(false);
  #pause?: ReturnType<typeof setTimeout>;

  protected start(): void {
    this.open.set(true);
    // The field is not there until Angular has rendered the opened form, so the focus has to wait
    // for a later task.
    setTimeout(() => this.text()?.nativeElement.focus());
  }
  protected search(text: string): void {
    // Drops the text that is still waiting, so only the latest one goes out.
    clearTimeout(this.#pause);
    this.#pause = setTimeout(() => this.#screen.mobileGlobalSearch.next(text), PAUSE_MS);
  }
  protected stop(): void {
    // Without this, a waiting text could go out after the empty one and bring the search back with
    // the form closed.
    clearTimeout(this.#pause);
    this.open.set(false);
    this.#screen.mobileGlobalSearch.next('');
  }
}
