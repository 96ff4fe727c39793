import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getFiletype, truncate } from '../../../domain/social/posts/post-texts.ts';
import type { PostContent } from '../../../domain/social/posts/post.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';

/** Taller and wider pictures are fitted into a frame of these proportions. */
const [TALLEST, WIDEST, USUAL] = [0.8, 3, 1.6];

/** A post's picture, film, recording or document. Its room is reserved before it loads, so that feeds don't jump. */
@Component({
  selector: 'app-post-media',
  imports: [TranslatePipe],
  template: `
    @if (post().is_archive && kind() !== 'TEXT') {
      <p class="plate"><i class="fas fa-box-archive" aria-hidden="true"></i>{{ 'POSTS.ARCHIVED' | translate }}</p>
    } @else if (mediaData(); as source) {
      @switch (kind()) {
        @case ('IMAGE') {
          <button
            type="button"
            class="frame"
            [style.aspect-ratio]="ratio()"
            [attr.aria-label]="'POSTS.OPEN_PICTURE' | translate"
            (click)="pictureChosen.emit(source)"
          >
            @if (isMissing()) {
              <i class="fas fa-image" aria-hidden="true"></i>
            } @else {
              <img [src]="source" alt="" decoding="async" loading="lazy" (error)="isMissing.set(true)" />
            }
          </button>
        }
        @case ('VIDEO') {
          <video
            class="frame"
            controls
            playsinline
            [preload]="poster() ? 'none' : 'metadata'"
            [style.aspect-ratio]="ratio()"
            [attr.poster]="poster()"
            [src]="source"
          ></video>
        }
        @case ('AUDIO') {
          <div class="plate sound">
            <i class="fas fa-music" aria-hidden="true"></i>
            <span class="ellipsis">{{ shortLabel() }}</span>
            <audio controls preload="metadata" [src]="source" [attr.aria-label]="label()"></audio>
          </div>
        }
        @default {
          <a
            class="plate"
            [href]="source"
            [download]="label()"
            [attr.aria-label]="('COMMON_BUTTONS.BUTTON_DOWNLOAD' | translate) + ': ' + label()"
          >
            <i class="fas fa-file-{{ fileIcon() }}" aria-hidden="true"></i>
            <span class="ellipsis">{{ shortLabel() }}</span>
            <i class="fas fa-download small" aria-hidden="true"></i>
          </a>
        }
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    :host(:empty) {
      display: none;
    }
    .frame {
      position: relative;
      display: block;
      width: 100%;
      max-height: var(--post-media-height, 640px);
      padding: 0;
      overflow: hidden;
      border: 0;
      border-radius: var(--radius);
      background: var(--quiet-color);
      color: var(--muted-text-color);
      cursor: pointer;
    }
    video.frame {
      background: #000;
    }
    img {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      object-fit: contain;
    }
    .plate {
      display: flex;
      align-items: center;
      gap: 8px 12px;
      padding: 12px;
      border-radius: var(--radius);
      background: var(--quiet-color);
      color: var(--body-text-color);
      text-decoration: none;
    }
    .plate span {
      flex: 1;
    }
    i {
      font-size: 1.375rem;
    }
    .plate i {
      color: var(--accent-text-color);
    }
    .small {
      font-size: 1rem;
    }
    .sound {
      flex-wrap: wrap;
    }
    audio {
      width: 100%;
      height: 40px;
    }
  `,
})
export class PostMediaComponent {
  readonly #media = inject(MediaUrls);
  readonly post = input.required<PostContent & { imgSrc?: string }>();
  readonly pictureChosen = output<string>();

  protected readonly kind = computed(() => this.post().post_type?.lookup_name);
  protected readonly mediaData = computed(() => {
    const { imgSrc, post_file_path, post_file_name } = this.post();
    return (
      imgSrc ?? (post_file_path && post_file_name && this.#media.imageManipulation(post_file_path, post_file_name))
    );
  });
  protected readonly poster = computed(() => {
    const path = this.post().post_file_thumbnail_path;
    return path ? this.#media.imageManipulation(path) : null;
  });
  protected readonly isMissing = linkedSignal({ source: this.mediaData, computation: () => false });
  protected readonly ratio = computed(() => Math.min(WIDEST, Math.max(TALLEST, this.post().post_file_ratio || USUAL)));
  protected readonly label = computed(() => this.post().post_file_label || this.post().post_file_name || '');
  protected readonly shortLabel = computed(() => truncate(this.label()));
  protected readonly fileIcon = computed(() => getFiletype(this.label()) ?? 'lines');
}
