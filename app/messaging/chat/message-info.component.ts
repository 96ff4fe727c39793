import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import type { MessageReader } from '../../../domain/messaging/chat/conversation.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import { session } from '../../core/session/session.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { NearViewDirective } from '../../framework/table/near-view.directive.ts';
import { ChatTimes } from './chat-times.ts';
import { ChatdetailsService } from './chatdetails-service.ts';
import { MessageContentComponent } from './message-content.component.ts';
import { MessageInfoService } from './message-info-service.ts';
import { MessageQuoteComponent } from './message-quote.component.ts';

const PER_PAGE = 10;
const READ_AT = 'MMM DD YYYY hh:mm A';

/** One of the person's own messages, and who has read or received it. */
@Component({
  selector: 'app-message-info',
  imports: [
    AvatarComponent,
    MatButtonModule,
    MatDialogModule,
    MessageContentComponent,
    MessageQuoteComponent,
    NearViewDirective,
    TranslatePipe,
  ],
  providers: [ChatTimes],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_BUTTONS.BUTTON_MESSAGE_INFO' | translate }}</h2>
    <mat-dialog-content>
      <div class="message">
        <p class="fs-11">{{ times.full(message.createdAt) }}</p>
        @if (message.parent_message; as parent) {
          <app-message-quote [message]="parent" />
        }
        <app-message-content [message]="message" />
      </div>
      @let total = readers.total();
      @if (total !== undefined) {
        <h3>
          <i class="fas fa-check-double" [class.read]="isRead()" aria-hidden="true"></i>
          {{ (isRead() ? 'COMMON_BUTTONS.BUTTON_READ_BY' : 'COMMON_BLOCK_TITLES.DELIVERED_TO') | translate }}
          <!-- The sender is among the readers. -->
          ({{ isRead() ? total - 1 : total }})
        </h3>
      }
      @for (reader of readers.rows(); track reader.user_profile_id._id) {
        @let person = reader.user_profile_id;
        @if (person._id !== me) {
          <div class="reader">
            <app-avatar [picture]="pictureOf(person)" [name]="fullName(person)" />
            <span>{{ fullName(person) }}<br /><span class="fs-11">{{ timeOf(reader) }}</span></span>
          </div>
        }
      }
      @if (readers.state() === 'failed') {
        <button matButton type="button" (click)="readers.loadMore()">{{ 'LISTS.TRY_AGAIN' | translate }}</button>
      } @else if (readers.state() === 'ready' && readers.hasMore()) {
        <div (appNearView)="readers.loadMore()"></div>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close type="button">{{ 'COMMON_BUTTONS.BUTTON_BACK' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    .message,
    .reader,
    h3 {
      color: var(--body-text-color);
    }
    .message {
      padding: 8px 12px;
      border-radius: 12px;
      background: color-mix(in srgb, var(--accent-color) 16%, var(--surface-color));
    }
    h3 {
      margin-block: 16px 8px;
      font-size: inherit;
    }
    .read {
      color: var(--accent-text-color);
    }
    .reader {
      display: flex;
      align-items: center;
      gap: 12px;
      padding-block: 4px;
    }
  `,
})
export class MessageInfoComponent {
  readonly #service = inject(ChatdetailsService);
  readonly #info = inject(MessageInfoService);

  protected readonly message = inject<ChatMessage>(MAT_DIALOG_DATA);
  protected readonly times = inject(ChatTimes);
  protected readonly me = session.me;
  protected readonly fullName = fullName;
  protected readonly pictureOf = pictureOf;
  protected readonly isRead = signal(false);
  protected readonly readers = new GrowingList<MessageReader>({
    params: () => this.message._id,
    read: async (_id, page) => {
      if (page === 1) this.isRead.set((await this.#info.messageStatusInfo(this.message._id)).displayStatus === 'Read');
      const status = this.isRead() ? 'Read' : 'Delivered';
      const { rows, totalCount } = (await this.#service.getMessageData(this.message._id, status, page, PER_PAGE))
        .messageInfo;
      return { rows, totalCount, pages: Math.ceil(totalCount / PER_PAGE) };
    },
    key: ({ user_profile_id }) => user_profile_id._id,
    log: ['MessageInfoComponent', 'getMessageData'],
  });

  protected timeOf({ read_at, delivered_at }: MessageReader): string {
    const at = read_at ?? delivered_at;
    return at ? this.times.full(at, READ_AT) : '';
  }
}
