/*
 * Shows one chat message in a dialog: who wrote it, when, and its content through the message
 * content component. The opener hands the message over as dialog data; nothing is loaded or
 * changed here, and the only button closes the dialog.
 */
import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { fullName } from '../../../domain/records/person.ts';
import { ChatTimes } from './chat-times.ts';
import { MessageContentComponent } from './message-content.component.ts';

/** The whole of a quoted message, with its file. */
@Component({
  selector: 'app-parent-message-dialog',
  imports: [MatButtonModule, MatDialogModule, MessageContentComponent, TranslatePipe],
  providers: [ChatTimes],
  template: `
    <h2 mat-dialog-title>{{ 'CHAT.PARENT_MESSAGE' | translate }} - {{ 'COMMON_BUTTONS.BUTTON_VIEW' | translate }}</h2>
    <mat-dialog-content>
      <p class="fs-11">{{ sender }} · {{ times.full(message.createdAt) }}</p>
      <app-message-content [message]="message" />
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close type="button">{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    app-message-content {
      color: var(--body-text-color);
    }
  `,
})
export class ParentMessageDialogComponent {
  /**
   * The type argument isn't checked at run time, so whoever opens the dialog must pass a whole
   * ChatMessage as its data.
   */
  protected readonly message = inject<ChatMessage>(MAT_DIALOG_DATA);
  protected readonly times = inject(ChatTimes);
  /**
   * Worked out once, as the dialog's message never changes. It reads the field above, so message
   * has to stay declared first.
   */
  protected readonly sender = fullName(this.message.created_by);
}
