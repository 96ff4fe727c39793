import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { RouterOutlet } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, Subject } from 'rxjs';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { Analytics } from '../../core/analytics.ts';
import { ChatInbox } from '../../core/chat/chat-inbox.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LoggerService } from '../../core/logger.ts';
import type { ChatdetailsComponent } from './chatdetails.component.ts';
import { ChatsummaryComponent } from './chatsummary.component.ts';

const ANNOUNCE_MS = 2000;
const SHOW_MS = 1000;

/** The web chat page: the conversations, and beside them the open one. */
@Component({
  selector: 'app-chat',
  imports: [ChatsummaryComponent, RouterOutlet, TranslatePipe],
  template: `
    <app-chatsummary #conversations [inWebChat]="true" [activeRoom]="activeRoom()">
      <span class="total" role="img" [attr.aria-label]="'CHAT.UNREAD' | translate: { count: total() }">
        <i class="fas fa-envelope" aria-hidden="true"></i> {{ total() }}
      </span>
    </app-chatsummary>
    <div class="room">
      <router-outlet (activate)="opened($event)" (deactivate)="activeRoom.set(undefined)" />
      @if (!activeRoom()) {
        <i class="fas fa-comments" aria-hidden="true"></i>
        @if (conversations.newChats.length) {
          <p>{{ 'CHAT.CHOOSE_CONVERSATION' | translate }}</p>
        }
      }
    </div>
  `,
  styles: `
    :host {
      position: absolute;
      inset: 16px 24px calc(8px + var(--footer-offset, 0px));
      display: grid;
      grid-template: minmax(0, 1fr) / clamp(280px, 32%, 380px) minmax(0, 1fr);
      overflow: hidden;
      border: 1px solid var(--line-color);
      border-radius: var(--surface-radius);
      background: var(--surface-color);
    }
    .total {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    .room {
      position: relative;
      display: grid;
      place-content: center;
      justify-items: center;
      border-inline-start: 1px solid var(--line-color);
      background: var(--quiet-color);

      > i,
      > p {
        margin: 8px;
        color: var(--muted-text-color);
      }
      > i {
        font-size: 2.5rem;
      }
    }
  `,
  host: { class: 'fills-page' },
})
export class ChatComponent {
  readonly #inbox = inject(ChatInbox);
  protected readonly activeRoom = signal<string | undefined>(undefined);
  readonly #announced = signal<number | undefined>(undefined);
  protected readonly total = computed(() => this.#announced() ?? this.#inbox.total());

  constructor() {
    inject(Analytics).trackView('CHAT');
    const [bus, logger] = [inject(EventBusService), inject(LoggerService)];
    toObservable(this.#inbox.total)
      .pipe(debounceTime(ANNOUNCE_MS), takeUntilDestroyed())
      .subscribe((total) => bus.publish(eventTopicsEnum.WebChat, total));
    const totals = new Subject<number>();
    const listening = bus.subscribe<number>(eventTopicsEnum.WebChat, (total) => totals.next(total));
    inject(DestroyRef).onDestroy(() => listening.unsubscribe());
    totals.pipe(debounceTime(SHOW_MS), takeUntilDestroyed()).subscribe((total) => {
      logger.setLoggerInfo(2, 'ChatComponent', 'WebChat', 'unread messages called');
      this.#announced.set(Math.max(total, 0));
    });
  }

  protected opened({ room }: ChatdetailsComponent): void {
    this.activeRoom.set(room.name);
  }
}
