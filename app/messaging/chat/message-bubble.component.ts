import { Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckbox } from '@angular/material/checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { MESSAGE_FILE, type ChatMessage, type MessageStatus } from '../../../domain/messaging/chat/chat-message.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import type { Waiting } from '../../core/outbox/outbox.ts';
import { WaitingMarkComponent } from '../../framework/outbox/waiting-mark.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { failureTexts } from './chat-labels.ts';
import { ChatTimes } from './chat-times.ts';
import { MessageContentComponent } from './message-content.component.ts';
import { MessageQuoteComponent } from './message-quote.component.ts';

const STATUS_ICONS: Readonly<Record<MessageStatus, string>> = {
  OFFLINE: 'clock',
  'IN-PROCESS': 'circle-notch fa-spin',
  UNREAD: 'check',
  DELIVERED: 'check-double',
  READ: 'check-double',
};
const LONG_PRESS_MS = 450;

@Component({
  selector: 'app-message-bubble',
  imports: [
    AvatarComponent,
    MatButtonModule,
    MatCheckbox,
    MessageContentComponent,
    MessageQuoteComponent,
    TranslatePipe,
    WaitingMarkComponent,
  ],
  templateUrl: './message-bubble.component.html',
  styleUrl: './message-bubble.component.scss',
  host: { '[class.mine]': 'status()', '[class.first]': 'startsRun()', '[class.chosen]': 'chosen()' },
})
export class MessageBubbleComponent {
  protected readonly times = inject(ChatTimes);
  readonly #failureText = failureTexts();
  #press?: ReturnType<typeof setTimeout>;
  #isTouched = false;
  #wasLongPress = false;

  readonly message = input.required<ChatMessage>();
  readonly position = input(0);
  /** Only the person's own messages have one. */
  readonly status = input<MessageStatus>();
  readonly waiting = input<Waiting>();
  readonly inGroup = input(false);
  /** The first of several messages of one sender. */
  readonly startsRun = input(true);
  /** Set while messages are being chosen. */
  readonly chosen = input<boolean>();
  readonly menu = output<void>();
  readonly toggled = output<void>();
  readonly parentAsked = output<ChatMessage>();

  protected readonly sender = computed(() => fullName(this.message().created_by));
  protected readonly picture = computed(() => pictureOf(this.message().created_by));
  protected readonly icon = computed(() => STATUS_ICONS[this.status() ?? 'UNREAD']);
  protected readonly localUrl = computed(() => this.waiting()?.urls[MESSAGE_FILE]);
  protected readonly refusal = computed(() => this.waiting()?.failure && this.#failureText(this.waiting()!.failure));

  protected pressed({ pointerType }: PointerEvent): void {
    this.#isTouched = pointerType === 'touch';
    this.#wasLongPress = false;
    if (!this.#isTouched) return;
    this.#press = setTimeout(() => {
      this.#wasLongPress = true;
      this.menu.emit();
    }, LONG_PRESS_MS);
  }
  protected released(): void {
    clearTimeout(this.#press);
  }

  /** Lifting the finger would otherwise click the sheet's entry that has opened under it. */
  protected lifted(event: TouchEvent): void {
    if (this.#wasLongPress && event.cancelable) event.preventDefault();
  }

  /** The browser has a long-press menu of its own for pictures and links. */
  protected contextMenu(event: Event): void {
    if (this.#isTouched) event.preventDefault();
  }
}
