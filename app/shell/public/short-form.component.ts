import { booleanAttribute, Component, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';

/** A few fields, what is wrong with them, and the buttons. The enter key sends it, too. */
@Component({
  selector: 'app-short-form',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    <form novalidate (submit)="$event.preventDefault(); submitted.emit()">
      <ng-content />
      <p class="fault" role="alert">{{ message() | translate }}</p>
      <div class="buttons">
        @if (submit()) {
          <button matButton="filled" type="submit" [disabled]="disabled()">{{ submit() | translate }}</button>
        }
        @if (cancel()) {
          <button matButton="outlined" type="button" (click)="cancelled.emit()">{{ cancel() | translate }}</button>
        }
      </div>
    </form>
  `,
  styles: `
    form {
      display: flex;
      flex-direction: column;
      gap: 16px;
    }
    .fault {
      color: var(--danger-color);
    }
    .fault:empty {
      display: none;
    }
    .buttons {
      display: flex;
      flex-flow: row-reverse wrap;
      gap: 12px;
    }
    button {
      flex: 1 1 7rem;
      min-height: 44px;
    }
  `,
})
export class ShortFormComponent {
  /** What the button says that sends the form; none while there is nothing to send. */
  readonly submit = input('');
  readonly cancel = input('');
  /** A key, or a finished text. */
  readonly message = input('');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly submitted = output();
  readonly cancelled = output();
}
