/*
 * A text box that emits its trimmed text on Enter, not while typing, and a separate event when
 * Escape or the cross empties it. The field's value isn't bound, so two signals tell the template
 * whether it has text and whether it is expanded. `clear` resets all three together.
 */
import { afterRenderEffect, Component, type ElementRef, output, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';

/** A list's search box. On phones it is an icon that expands over the title. */
@Component({
  selector: 'app-searchbar',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    <button
      class="opener"
      matIconButton
      type="button"
      (click)="isOpen.set(true)"
      [attr.aria-label]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
      [attr.aria-expanded]="isOpen()"
    >
      <i class="fas fa-magnifying-glass" aria-hidden="true"></i>
    </button>
    <div class="box" role="search" [class.open]="isOpen()">
      <i class="fas fa-magnifying-glass" aria-hidden="true"></i>
      <input
        #field
        type="text"
        enterkeyhint="search"
        autocomplete="off"
        [placeholder]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
        [attr.aria-label]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
        (input)="hasText.set(!!field.value)"
        (keydown.enter)="onEnter.emit(field.value.trim())"
        (keydown.escape)="close()"
      />
      @if (hasText() || isOpen()) {
        <button
          matIconButton
          type="button"
          (click)="close()"
          [attr.aria-label]="'PAGE_HEADER.CLOSE_SEARCH' | translate"
        >
          <i class="fas fa-xmark" aria-hidden="true"></i>
        </button>
      }
    </div>
  `,
  styleUrl: './searchbar.component.scss',
})
export class SearchbarComponent {
  /** The text, when Enter is pressed. */
  readonly onEnter = output<string>();
  /**
   * Emitted when the person empties the box, not when the page calls `clear`.
   */
  readonly onClose = output<void>();

  protected readonly isOpen = signal(false);
  /**
   * Setting the field's value from code fires no input event, so whoever does that must set this
   * too.
   */
  protected readonly hasText = signal(false);
  protected readonly input = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    // Waits until the `open` class is in the page, as a field that isn't displayed can't take the
    // focus.
    afterRenderEffect(() => this.isOpen() && this.input().nativeElement.focus());
  }

  /** Empties the box without telling the page. */
  clear(): void {
    this.input().nativeElement.value = '';
    this.hasText.set(false);
    this.isOpen.set(false);
  }

  /**
   * Emits even if the box was empty already. With a coarse pointer the field isn't focused again,
   * which could bring the on-screen keyboard back.
   */
  protected close(): void {
    this.clear();
    // The pressed button goes with the text.
    if (!matchMedia('(pointer: coarse)').matches) this.input().nativeElement.focus();
    this.onClose.emit();
  }
}
