import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { linkedMarkup } from '../../../domain/records/linked-text.ts';
import { excerpt } from '../../../domain/records/shortened.ts';
import type { Post, PostContent } from '../../../domain/social/posts/post.ts';
import { ImageZoom } from '../../framework/files/image-zoom.ts';
import { PostAuthorComponent } from './post-author.component.ts';
import { PostMediaComponent } from './post-media.component.ts';
import { PostPeople } from './post-people.ts';
import { PostReader } from './post-reader.ts';

/** A post's text and media, and the post that it shares. What is projected stands below the text. */
@Component({
  selector: 'app-post-content',
  imports: [PostAuthorComponent, PostMediaComponent, TranslatePipe],
  template: `
    @if (post().post_text) {
      <p [class.leads]="leadsTo()" (click)="textClicked($event)">
        <span [innerHTML]="transformedText()"></span>
        @if (isExceeded() && !isExpanded()) {
          ...
          <button type="button" class="reach" (click)="seeMore()">{{ 'POSTS.SEE_MORE' | translate }}</button>
        }
      </p>
    }
    <ng-content />
    <app-post-media [post]="post()" (pictureChosen)="pictureChosen($event)" />
    @if (post().parent_post; as shared) {
      <div class="shared">
        @if (shared.sent_by; as author) {
          <app-post-author
            [person]="author"
            [post]="shared"
            (pictureChosen)="people.toProfile(author)"
            (nameChosen)="leadsTo() ? view() : people.toProfile(author)"
          />
          <app-post-content [post]="shared" [leadsTo]="leadsTo()" />
        } @else {
          <p class="gone">{{ 'POSTS.SHARED_GONE' | translate }}</p>
        }
      </div>
    }
  `,
  styles: `
    :host,
    .shared {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
    p {
      overflow-wrap: anywhere;
    }
    span {
      white-space: pre-wrap;
    }
    .leads {
      cursor: pointer;
    }
    button {
      padding: 0;
      border: 0;
      background: none;
      color: var(--accent-text-color);
      font-weight: 600;
      cursor: pointer;
    }
    /* A finger's room between the button and the words below. */
    @media (pointer: coarse) {
      p:has(> button):has(~ app-post-media:empty) {
        padding-bottom: 9px;
      }
    }
    .shared {
      padding: 12px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius);
    }
    .gone {
      color: var(--muted-text-color);
    }
  `,
})
export class PostContentComponent {
  readonly #router = inject(Router);
  readonly #zoom = inject(ImageZoom);
  readonly #expanded = inject(PostReader).expandedTexts;
  protected readonly people = inject(PostPeople);
  readonly post = input.required<PostContent & Pick<Post, 'parent_post'>>();
  /** The post whose page the text and the picture open. Without one the picture zooms. */
  readonly leadsTo = input<number>();

  protected readonly isExpanded = computed(() => this.#expanded().has(this.post().post_text));
  readonly #beginning = computed(() => excerpt(this.post().post_text));
  protected readonly isExceeded = computed(() => this.#beginning() !== undefined);
  protected readonly transformedText = computed(() =>
    linkedMarkup((!this.isExpanded() && this.#beginning()) || this.post().post_text),
  );

  protected view(): void {
    void this.#router.navigate(['/posts', this.leadsTo(), 'view']);
  }

  protected textClicked({ target }: MouseEvent): void {
    const isSelecting = getSelection()?.isCollapsed === false;
    if (this.leadsTo() && !isSelecting && !(target as Element).closest('a, button')) this.view();
  }

  protected seeMore(): void {
    this.#expanded.update((texts) => new Set([...texts, this.post().post_text]));
  }

  protected async pictureChosen(source: string): Promise<void> {
    if (this.leadsTo()) return this.view();
    await this.#zoom.open({ url: source, title: this.post().post_file_label });
  }
}
