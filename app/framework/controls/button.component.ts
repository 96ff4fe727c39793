import { booleanAttribute, Component, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'app-button',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    <button
      type="button"
      [matButton]="primary() ? 'filled' : 'outlined'"
      [disabled]="disabled()"
      [attr.aria-description]="about() ? (about() | translate) : null"
      (click)="press($event)"
    >
      @if (icon()) {
        <i class="fas fa-{{ icon() }}" aria-hidden="true"></i>
      }
      {{ label() | translate }}
    </button>
  `,
})
export class ButtonComponent {
  readonly label = input.required<string>();
  readonly icon = input('');
  /** What the label is about, for screen readers, where the page has several buttons of the same name. */
  readonly about = input('');
  readonly primary = input(true, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Lets the click bubble, for a button inside a clickable element. */
  readonly isEmitMouseEvent = input(false, { transform: booleanAttribute });
  readonly buttonOnClick = output<MouseEvent | undefined>();

  protected press(event: MouseEvent): void {
    this.buttonOnClick.emit(this.isEmitMouseEvent() ? event : undefined);
  }
}
