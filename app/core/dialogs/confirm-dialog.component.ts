import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';

export interface Question {
  /** Keys or finished texts. */
  readonly title?: string;
  readonly text: string;
  readonly yes?: string;
  /** An empty text leaves the button out. */
  readonly no?: string;
}

@Component({
  selector: 'app-confirm-dialog',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    @if (question.title) {
      <h2 mat-dialog-title>{{ question.title | translate }}</h2>
    }
    <mat-dialog-content>{{ question.text | translate }}</mat-dialog-content>
    <mat-dialog-actions align="end">
      @if (question.no !== '') {
        <button matButton [mat-dialog-close]="false">
          {{ question.no ?? 'COMMON_CONFIRM_MESSAGES.NO' | translate }}
        </button>
      }
      <button
        matButton="filled"
        [class.danger]="loses"
        [mat-dialog-close]="true"
        [attr.cdkFocusInitial]="loses ? null : ''"
      >
        {{ question.yes ?? 'COMMON_BUTTONS.BUTTON_YES' | translate }}
      </button>
    </mat-dialog-actions>
  `,
})
export class ConfirmDialogComponent {
  readonly question = inject<Question>(MAT_DIALOG_DATA);
  /**
   * A yes loses something for good. It doesn't get the focus then, so that a key that is pressed twice, or too long, answers
   * no. The keys of all such questions say so.
   */
  protected readonly loses = /_(DELETE|UNSAVED)/.test(this.question.text);
}
