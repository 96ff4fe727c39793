import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';

export interface ShownPost {
  readonly _id: number;
  readonly text: string;
  readonly kind: string;
  /** Undefined when the post has no media, or when they are archived. */
  readonly media?: string;
  readonly poster?: string;
  /** Width by height of the picture or video. */
  readonly ratio?: number;
}

@Component({
  selector: 'app-latest-posts',
  imports: [RouterLink, TranslatePipe],
  template: `
    <div class="line">
      <h2>{{ 'COMMON_BLOCK_TITLES.LATEST_POSTS' | translate }}</h2>
      @if (allPosts(); as address) {
        <a class="reach" [routerLink]="address">{{ 'DIGITAL_ASSETS.VIEW_ALL' | translate }}</a>
      }
    </div>
    @for (post of posts(); track post._id) {
      <article>
        @if (post.text) {
          <p>{{ post.text }}</p>
        }
        @if (post.media) {
          @switch (post.kind) {
            @case ('IMAGE') {
              <img [src]="post.media" [style.aspect-ratio]="post.ratio || usual" alt="" loading="lazy" />
            }
            @case ('VIDEO') {
              <video
                controls
                preload="none"
                [id]="'video' + $index"
                [style.aspect-ratio]="post.ratio || usual"
                [poster]="post.poster ?? ''"
                [src]="post.media"
              ></video>
            }
            @case ('AUDIO') {
              <audio controls preload="none" [src]="post.media"></audio>
            }
          }
        }
      </article>
    } @empty {
      <p class="none">{{ 'HOME.NO_POSTS' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      align-content: start;
    }
    .line {
      display: flex;
      align-items: baseline;
      justify-content: space-between;
      gap: 16px;
    }
    h2 {
      font-size: 1.125rem;
    }
    article {
      display: grid;
      gap: 12px;
      padding: 16px;
      border: 1px solid var(--line-color);
      border-radius: 12px;
      background: var(--surface-color);
    }
    article p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    img,
    video {
      display: block;
      width: 100%;
      max-height: 360px;
      border-radius: 8px;
      background: var(--quiet-color);
      object-fit: cover;
    }
    audio {
      width: 100%;
    }
    .none {
      color: var(--muted-text-color);
    }
  `,
})
export class LatestPostsComponent {
  readonly posts = input.required<readonly ShownPost[]>();
  /** Where all posts are, for those who may see them. */
  readonly allPosts = input<string>();
  /** Keeps the room of one whose shape isn't known. */
  protected readonly usual = 16 / 9;
}
