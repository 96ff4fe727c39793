import {
  afterNextRender,
  Component,
  computed,
  inject,
  resource,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, skip } from 'rxjs';
import { MESSAGE_TILES, type MessageFilter } from '../../../domain/messaging/chat/chat-message.ts';
import { tilesNow } from '../../framework/tiles/list-stats.ts';
import { StatsComponent } from '../../framework/tiles/stats.component.ts';
import { KIND_MARKS } from './chat-labels.ts';
import { ChatRoom } from './chat-room.ts';
import { ChatdetailsService } from './chatdetails-service.ts';

const PAUSE_MS = 300;

/** Narrows a room's messages by text, sender, kind and period. */
@Component({
  selector: 'app-message-search',
  imports: [StatsComponent, TranslatePipe],
  template: `
    <input
      #text
      type="search"
      [placeholder]="'CHAT.SEARCH' | translate"
      [attr.aria-label]="'CHAT.SEARCH' | translate"
      (input)="ask({ search: text.value.trim() })"
    />
    <select
      #sender
      [attr.aria-label]="'CHAT.SENDER' | translate"
      (change)="ask({ sender: +sender.value || undefined })"
    >
      <option value="">{{ 'CHAT.ANY_SENDER' | translate }}</option>
      @for (one of senders.value(); track one._id) {
        <option [value]="one._id">{{ one.f_name }} {{ one.l_name }}</option>
      }
    </select>
    <select #kind [attr.aria-label]="'CHAT.KIND' | translate" (change)="ask({ kind: kinds[kind.selectedIndex - 1] })">
      <option value="">{{ 'CHAT.ANY_KIND' | translate }}</option>
      @for (one of kinds; track one) {
        <option>{{ marks[one]?.text ?? 'CHAT.TEXT' | translate }}</option>
      }
    </select>
    <app-stats
      [statsDisplay]="tiles()"
      [statData]="counts.value() ?? {}"
      [statusDisplay]="tile()"
      (changeStats)="statusData($event.value)"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      padding: 8px 12px;
      border-bottom: 1px solid var(--line-color);
      background: var(--surface-color);
    }
    input,
    select {
      flex: 1 1 120px;
      min-width: 0;
      height: max(36px, var(--touch-dense));
      padding-inline: 8px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius-small);
      background: var(--surface-color);
      color: inherit;
    }
    input {
      flex: 3 1 260px;
    }
    input::placeholder {
      color: var(--muted-text-color);
    }
    app-stats {
      width: 100%;
    }
  `,
  host: { role: 'search' },
})
export class MessageSearchComponent {
  readonly #room = inject(ChatRoom);
  readonly #service = inject(ChatdetailsService);
  readonly #asked = signal<MessageFilter>({});

  protected readonly field = viewChild.required<ElementRef<HTMLElement>>('text');
  protected readonly kinds = ['TEXT', 'IMAGE', 'VIDEO', 'AUDIO', 'OTHER'] as const;
  protected readonly marks = KIND_MARKS;
  protected readonly tile = signal('');
  protected readonly senders = resource({ loader: () => this.#service.senders(this.#room.name).catch(() => []) });
  protected readonly counts = resource({
    params: () => ({ ...this.#room.filter() }),
    loader: ({ params }) => this.#service.counts(this.#room.name, params).catch(() => undefined),
  });
  protected readonly tiles = computed(() => tilesNow(Object.keys(MESSAGE_TILES), this.counts.value(), this.tile()));

  constructor() {
    afterNextRender(() => this.field().nativeElement.focus());
    toObservable(this.#asked)
      .pipe(skip(1), debounceTime(PAUSE_MS), takeUntilDestroyed())
      .subscribe((filter) => void this.#room.narrow(filter));
  }

  protected ask(more: MessageFilter): void {
    this.#asked.update((filter) => ({ ...filter, ...more }));
  }

  protected statusData(value: string): void {
    this.tile.update((chosen) => (chosen === value ? '' : value));
    const days = MESSAGE_TILES[this.tile()];
    this.ask({ period: days ? `ACTIVITY_${days}` : undefined });
  }
}
