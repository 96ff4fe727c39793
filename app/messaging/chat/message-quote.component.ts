import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { kindOf, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { fullName } from '../../../domain/records/person.ts';
import { KIND_MARKS } from './chat-labels.ts';
import { MessageFiles } from './message-files.ts';

/** A message in two lines: inside the reply to it, and above the composer. */
@Component({
  selector: 'app-message-quote',
  imports: [TranslatePipe],
  template: `
    <span class="lines">
      <strong class="ellipsis">{{ sender() }}</strong>
      <span class="ellipsis">
        @if (mark(); as mark) {
          <i class="fas fa-{{ mark.icon }}" aria-hidden="true"></i>
          {{ text() || (mark.text | translate) }}
        } @else {
          {{ text() }}
        }
      </span>
    </span>
    @if (picture(); as url) {
      <img [src]="url" alt="" />
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
      min-width: 0;
      overflow: hidden;
      border-inline-start: 3px solid var(--accent-text-color);
      border-radius: var(--radius-small);
      background: color-mix(in srgb, var(--body-text-color) 6%, transparent);
      font-size: 0.8125rem;
      text-align: start;
    }
    .lines {
      flex: 1;
      min-width: 0;
      padding: 4px 8px;
    }
    img {
      width: 48px;
      height: 48px;
      object-fit: cover;
    }
  `,
})
export class MessageQuoteComponent {
  readonly #files = inject(MessageFiles);
  readonly message = input.required<ChatMessage>();

  readonly #kind = computed(() => (this.message().is_deleted ? 'DELETED' : kindOf(this.message())));
  protected readonly sender = computed(() => fullName(this.message().created_by));
  protected readonly mark = computed(() => KIND_MARKS[this.#kind()]);
  protected readonly text = computed(
    () => this.message().plain_text || (this.#kind() === 'OTHER' ? this.message().file_title : ''),
  );
  protected readonly picture = computed(() => this.#kind() === 'IMAGE' && this.#files.urlOf(this.message()));
}
