/*
 * Draws one conversation as a line of the list, with everything on it derived from the single
 * conversation input. The template falls back where data is absent: a person without a listed name
 * gets a translated label, and a deleted or empty last message gives way to the text of its kind.
 * An unread count of 999 is shown in full and 1000 as 999+, while the label for screen readers
 * keeps the exact number.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { statusOf, type Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { session } from '../../core/session/session.ts';
import { faceOf, KIND_MARKS } from './chat-labels.ts';
import { ChatTimes } from './chat-times.ts';

/** A conversation's name, last message, time and unread counts. */
@Component({
  selector: 'app-conversation-line',
  imports: [TranslatePipe],
  template: `
    @let one = conversation();
    @let counts = one.conversation_summary;
    <span class="name ellipsis">{{ face().listed || ('CHAT.REMOVED_PERSON' | translate) }}</span>
    <time [class.new]="counts.unread_count" [title]="times.full(one.updatedTime!)">{{
      times.short(one.updatedTime!)
    }}</time>
    <span class="last ellipsis">
      @if (status(); as status) {
        <i
          role="img"
          [class]="status === 'UNREAD' ? 'fas fa-check' : 'fas fa-check-double'"
          [class.new]="status === 'READ'"
          [attr.aria-label]="'CHAT.STATUS.' + status | translate"
        ></i>
      }
      {{ sender() }}
      @if (mark(); as mark) {
        <i class="fas fa-{{ mark.icon }}" aria-hidden="true"></i>
      }
      {{ (one.last_message_type !== 'DELETED' && one.last_message) || (mark()?.text ?? '' | translate) }}
    </span>
    <span class="badges">
      @if (counts.unread_tagcount) {
        <b role="img" [attr.aria-label]="'CHAT.MENTIONS' | translate: { count: counts.unread_tagcount }">&#64;</b>
      }
      @if (counts.unread_count; as count) {
        <b role="img" [attr.aria-label]="'CHAT.UNREAD' | translate: { count }">{{ count > 999 ? '999+' : count }}</b>
      }
    </span>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      gap: 2px 8px;
      min-width: 0;
      text-align: start;
    }
    .name {
      font-weight: 600;
    }
    time,
    .last {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    time {
      justify-self: end;
    }
    .new {
      color: var(--accent-text-color);
    }
    .badges {
      display: flex;
      justify-content: end;
      gap: 4px;
    }
    .badges:empty {
      display: none;
    }
    /* Nothing stands beside it. */
    .last:has(+ .badges:empty) {
      grid-column: 1 / -1;
    }
    b {
      min-width: 1.25rem;
      padding-inline: 6px;
      border-radius: 1rem;
      background: var(--accent-color);
      color: var(--button-primary-text-color);
      font-size: 0.6875rem;
      line-height: 1.25rem;
      text-align: center;
    }
    /* Letters enlarged on a phone: the name and the message have lines of their own. */
    @media (max-width: 19.9rem) {
      :host {
        grid-auto-flow: dense;
      }
      .name,
      .last {
        grid-column: 1 / -1;
        white-space: normal;
      }
      time {
        justify-self: start;
      }
    }
  `,
})
export class ConversationLineComponent {
  readonly #texts = inject(TranslateService);
  protected readonly times = inject(ChatTimes);
  readonly conversation = input.required<Conversation>();

  /**
   * The check marks and the sender's label share this, so both agree on whose message it is.
   */
  readonly #isMine = computed(() => this.conversation().last_sender?.user_profile_id === session.me);
  protected readonly face = computed(() => faceOf(this.conversation()));
  /**
   * A missing type counts as TEXT. A kind without an entry yields undefined, which the template
   * takes as no icon.
   */
  protected readonly mark = computed(() => KIND_MARKS[this.conversation().last_message_type ?? 'TEXT']);
  protected readonly status = computed(() => {
    const one = this.conversation();
    // Check marks are for the person's own last message in a chat between two, unless it was
    // deleted; otherwise the result is false and the icon is left out. statusOf comes last, so the
    // message id is asserted to exist only once the earlier tests have passed. UNREAD shows one
    // check, other statuses two, and READ gets the accent color.
    return this.#isMine() && !one.group && one.last_message_type !== 'DELETED' && statusOf(one.last_message_id!, one);
  });
  protected readonly sender = computed(() => {
    const { group, last_sender } = this.conversation();
    // Between two people the line needs no sender. In a group the person's own message begins with
    // the translated CHAT.YOU and another's with the first name, each followed by a colon.
    if (!group) return '';
    return `${this.#isMine() ? (this.#texts.instant('CHAT.YOU') as string) : last_sender?.f_name}:`;
  });
}
