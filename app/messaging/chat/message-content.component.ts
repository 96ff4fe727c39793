import { Component, computed, DestroyRef, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { kindOf, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { folded, piecesOf, withLinks } from '../../../domain/messaging/chat/message-text.ts';
import { Screen } from '../../core/screen.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { ChatCache } from './chat-cache.ts';
import { MessageFiles } from './message-files.ts';

const FOLD_AT = { phone: 300, wide: 900 };

/** A message's attachment and text. The text is drawn from its pieces, never set as markup. */
@Component({
  selector: 'app-message-content',
  imports: [MediaPreviewComponent, TranslatePipe],
  templateUrl: './message-content.component.html',
  styleUrl: './message-content.component.scss',
})
export class MessageContentComponent {
  readonly #cache = inject(ChatCache);
  readonly #texts = inject(TranslateService);
  readonly #phone = inject(Screen).phoneWindow;
  protected readonly files = inject(MessageFiles);

  readonly message = input.required<ChatMessage>();
  /** The address of a file that is not uploaded yet. */
  readonly localUrl = input<string>();
  readonly textId = input<string>();

  readonly #remote = computed(() => this.files.urlOf(this.message()));
  readonly #copy = linkedSignal({ source: this.#remote, computation: () => '' });
  protected readonly isMissing = linkedSignal({ source: this.#remote, computation: () => false });
  protected readonly url = computed(() => this.localUrl() ?? (this.#copy() || this.#remote()));
  protected readonly kind = computed(() => kindOf(this.message()));
  protected readonly title = computed(
    () => this.message().file_title ?? (this.#texts.instant('COMMON_BUTTONS.BUTTON_IMAGE') as string),
  );

  readonly #markup = computed(() => this.message().message_text);
  readonly #pieces = computed(() => withLinks(piecesOf(this.#markup())));
  protected readonly isExpanded = signal(false);
  protected readonly start = computed(() =>
    this.isExpanded() ? undefined : folded(this.#pieces(), FOLD_AT[this.#phone() ? 'phone' : 'wide']),
  );
  protected readonly pieces = computed(() => this.start() ?? this.#pieces());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#copy() && URL.revokeObjectURL(this.#copy()));
  }

  protected zoom(): void {
    const download = this.localUrl() ? undefined : () => this.files.download(this.message());
    void this.files.photoview({ url: this.url()!, title: this.title(), download });
  }

  /** A failed load is tried once more, through the cache; after that the file is offered for download. */
  protected async getMediaFile(): Promise<void> {
    const remote = this.#remote();
    const data = remote && !this.#copy() ? await this.#cache.getMediaFile(remote).catch(() => undefined) : undefined;
    if (data) this.#copy.set(URL.createObjectURL(data));
    else this.isMissing.set(true);
  }
}
