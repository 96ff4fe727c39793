/*
 * Lets the person pick conversations and forwards the given messages to them. It has a
 * ConversationList of its own, so searching and paging here leave the rows of the page behind as
 * they are. The picks are kept apart from the rows, which is why they last through a new search or
 * page; each row just looks up whether it is among them. Sending closes the dialog on success and
 * otherwise shows why it failed.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckbox } from '@angular/material/checkbox';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { mayWriteIn, type Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { LoggerService } from '../../core/logger.ts';
import { SearchbarComponent } from '../../framework/header/searchbar.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { NearViewDirective } from '../../framework/table/near-view.directive.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { faceOf, failureTexts, KIND_MARKS } from './chat-labels.ts';
import { ChatdetailsService } from './chatdetails-service.ts';
import { ConversationList } from './conversation-list.ts';

/** Forwards the messages whose ids it is given. It closes with true once they are sent. */
@Component({
  selector: 'app-forward-dialog',
  imports: [
    FoundCountComponent,
    AvatarComponent,
    MatButtonModule,
    MatCheckbox,
    MatDialogModule,
    NearViewDirective,
    SearchbarComponent,
    TranslatePipe,
  ],
  providers: [ConversationList],
  template: `
    <header>
      <h2 mat-dialog-title>{{ 'CHAT.FORWARD_TO' | translate }}</h2>
      <app-searchbar (onEnter)="list.listMsgConversations($event)" (onClose)="list.listMsgConversations('')" />
    </header>
    <mat-dialog-content class="choices">
      <app-found-count [count]="list.found()" />
      @for (row of rows(); track row.one.message_room) {
        <mat-checkbox [checked]="row.checked" (change)="toggle(row.one)">
          <span class="row">
            <app-avatar [picture]="row.face.picture" [name]="row.face.name" />
            <span class="lines">
              <span class="ellipsis">{{ row.face.name }}</span>
              <span class="ellipsis fs-11">{{ row.text || (row.mark | translate) }}</span>
            </span>
          </span>
        </mat-checkbox>
      }
      @if (list.state() === 'failed') {
        <button matButton type="button" (click)="list.listMsgConversations()">
          {{ 'LISTS.TRY_AGAIN' | translate }}
        </button>
      } @else if (list.state() === 'ready' && list.hasMore()) {
        <div (appNearView)="list.getConversations()"></div>
      } @else if (list.state() === 'ready' && !rows().length) {
        <p>{{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}</p>
      }
    </mat-dialog-content>
    @if (error()) {
      <p class="fault" role="alert">{{ error() | translate }}</p>
    }
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close type="button">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" type="button" [disabled]="!chosen().length || isSending()" (click)="forwardArr()">
        {{ 'CHAT.FORWARD' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    header {
      position: relative;
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin: 8px 16px 0 0;
    }
    app-searchbar {
      --search-width: 200px;
    }
    mat-checkbox {
      display: block;
      overflow: hidden;
    }
    .row {
      display: flex;
      align-items: center;
      gap: 12px;
      padding-block: 6px;
    }
    .lines {
      width: min(280px, 46vw);
    }
    .fault {
      padding-inline: 24px;
      color: var(--danger-color);
    }
  `,
})
export class ForwardDialogComponent {
  /**
   * The opener must pass the ids as the dialog's data; they are read once here and sent unchanged.
   */
  readonly #ids = inject<readonly number[]>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #service = inject(ChatdetailsService);
  readonly #logger = inject(LoggerService);
  readonly #failureText = failureTexts();
  protected readonly list = inject(ConversationList);

  /**
   * Whole conversations are kept, not ids, because forwardMessages takes them and a picked one may
   * be missing from the rows after a search.
   */
  protected readonly chosen = signal<readonly Conversation[]>([]);
  protected readonly isSending = signal(false);
  protected readonly error = signal('');
  /**
   * Conversations that fail mayWriteIn are dropped after loading, so a page can add fewer rows
   * than it brought, or none. The template therefore tests hasMore before it says that nothing was
   * found. Picks are matched by _id, since a reload can bring new objects for the same
   * conversations.
   */
  protected readonly rows = computed(() =>
    this.list
      .rows()
      .filter(mayWriteIn)
      .map((one) => ({
        one,
        face: faceOf(one),
        text: one.last_message_type === 'DELETED' ? '' : one.last_message,
        mark: KIND_MARKS[one.last_message_type ?? 'TEXT']?.text ?? '',
        checked: this.chosen().some(({ _id }) => _id === one._id),
      })),
  );

  protected toggle(one: Conversation): void {
    // A shorter list means that the conversation was picked. With A and B picked, toggling B
    // leaves one of two, and that is kept; toggling C leaves both, so C is added at the end.
    const others = this.chosen().filter(({ _id }) => _id !== one._id);
    this.chosen.set(others.length < this.chosen().length ? others : [...others, one]);
  }

  protected async forwardArr(): Promise<void> {
    // The button is disabled while sending, but a second call can come before the view shows that.
    if (this.isSending()) return;
    this.isSending.set(true);
    try {
      await this.#service.forwardMessages(this.#ids, this.chosen());
      this.#dialog.close(true);
    } catch (error) {
      this.#logger.setLoggerError('ForwardDialogComponent', 'forwardArr', error);
      this.error.set(this.#failureText(error));
      // Only a failure lifts the flag; after a success it stays on while the dialog closes. The
      // picks are still there, so the same request can be tried again.
      this.isSending.set(false);
    }
  }
}
