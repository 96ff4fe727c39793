import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import { LoggerService } from '../../core/logger.ts';
import { session } from '../../core/session/session.ts';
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
      @if (heading(); as heading) {
        <h3>
          <i class="fas fa-check-double" [class.read]="heading.isRead" aria-hidden="true"></i>
          {{ (heading.isRead ? 'COMMON_BUTTONS.BUTTON_READ_BY' : 'COMMON_BLOCK_TITLES.DELIVERED_TO') | translate }}
          ({{ heading.count }})
        </h3>
      }
      @for (reader of readers(); track reader.id) {
        <div class="reader">
          <app-avatar [picture]="reader.picture" [name]="reader.name" />
          <span>{{ reader.name }}<br /><span class="fs-11">{{ reader.datetime }}</span></span>
        </div>
      }
      @if (hasFailed()) {
        <button matButton type="button" (click)="getMessageInfo()">{{ 'LISTS.TRY_AGAIN' | translate }}</button>
      } @else if (hasMore()) {
        <div (appNearView)="getMessageInfo()"></div>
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
  readonly #logger = inject(LoggerService);
  #displayStatus?: string;
  #page = 1;

  protected readonly message = inject<ChatMessage>(MAT_DIALOG_DATA);
  protected readonly times = inject(ChatTimes);
  protected readonly heading = signal<{ isRead: boolean; count: number } | undefined>(undefined);
  protected readonly readers = signal<{ id: number; name: string; picture?: string; datetime?: string }[]>([]);
  protected readonly hasMore = signal(false);
  protected readonly hasFailed = signal(false);

  constructor() {
    void this.getMessageInfo();
  }

  protected async getMessageInfo(): Promise<void> {
    this.hasMore.set(false);
    this.hasFailed.set(false);
    try {
      const { _id } = this.message;
      this.#displayStatus ??= (await this.#info.messageStatusInfo(_id)).displayStatus;
      const { totalCount, rows } = (await this.#service.getMessageData(_id, this.#displayStatus, this.#page, PER_PAGE))
        .messageInfo;
      const isRead = this.#displayStatus === 'Read';
      // The sender is among the readers.
      this.heading.set({ isRead, count: totalCount - Number(isRead) });
      const others = rows
        .filter(({ user_profile_id: person }) => person._id !== session.me)
        .map(({ user_profile_id: person, read_at, delivered_at }) => {
          const at = read_at ?? delivered_at;
          return {
            id: person._id,
            name: fullName(person),
            picture: pictureOf(person),
            datetime: at && this.times.full(at, READ_AT),
          };
        });
      this.readers.update((shown) => [...shown, ...others]);
      this.hasMore.set(this.#page++ * PER_PAGE < totalCount);
    } catch (error) {
      this.hasFailed.set(true);
      this.#logger.setLoggerError('MessageInfoComponent', 'getMessageData', error);
    }
  }
}
