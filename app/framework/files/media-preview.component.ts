import { Component, computed, effect, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { mediaKindOf, type MediaKind } from '../../../domain/media/media-kind.ts';
import { sizeText } from '../controls/accepted-file.ts';
import { ZoomableDirective } from './zoomable.directive.ts';

/** Shows or plays a chosen file, or else a stored one. */
@Component({
  selector: 'app-media-preview',
  imports: [TranslatePipe, ZoomableDirective],
  template: `
    @if (source(); as source) {
      @switch (shownAs()) {
        @case ('IMAGE') {
          <img
            appZoomable
            [src]="source"
            [alt]="label() || ('COMMON_BUTTONS.BUTTON_IMAGE' | translate)"
            (error)="failed.emit()"
          />
        }
        @case ('VIDEO') {
          <video
            controls
            playsinline
            preload="metadata"
            [src]="source"
            [attr.poster]="poster() || null"
            [attr.aria-label]="label() || null"
            (error)="failed.emit()"
          ></video>
        }
        @case ('AUDIO') {
          <audio
            controls
            preload="metadata"
            [src]="source"
            [attr.aria-label]="label() || null"
            (error)="failed.emit()"
          ></audio>
        }
        @default {
          <span class="document">
            <i class="fas fa-file-lines" aria-hidden="true"></i>
            <span class="ellipsis">{{ label() }}</span>
            <small>{{ size() }}</small>
          </span>
        }
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    img,
    video {
      display: block;
      width: var(--media-width, auto);
      max-width: 100%;
      object-fit: contain;
      max-height: var(--media-height, 280px);
      border-radius: var(--radius-small);
    }
    audio {
      display: block;
      width: 280px;
      max-width: 100%;
      height: 40px;
    }
    .document {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    i {
      color: var(--accent-text-color);
      font-size: 1.5rem;
    }
    small {
      color: var(--muted-text-color);
      white-space: nowrap;
    }
  `,
})
export class MediaPreviewComponent {
  readonly file = input<File>();
  readonly url = input<string>();
  /** Needed with `url`; a file tells its own. */
  readonly kind = input<MediaKind>();
  readonly name = input<string>();
  readonly poster = input<string>();
  readonly failed = output<void>();

  readonly #local = signal('');
  protected readonly source = computed(() => (this.file() ? this.#local() : this.url()));
  protected readonly shownAs = computed(() => this.kind() ?? mediaKindOf(this.file()?.type ?? ''));
  protected readonly label = computed(() => this.file()?.name ?? this.name() ?? '');
  protected readonly size = computed(() => (this.file() ? sizeText(this.file()!.size) : ''));

  constructor() {
    effect((onCleanup) => {
      const file = this.file();
      const url = file ? URL.createObjectURL(file) : '';
      this.#local.set(url);
      onCleanup(() => url && URL.revokeObjectURL(url));
    });
  }
}
