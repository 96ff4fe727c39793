import { Component, computed, inject, input, linkedSignal, type OnInit, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatTabsModule } from '@angular/material/tabs';
import { TranslatePipe } from '@ngx-translate/core';
import { groupIdOf, isLive, type Post } from '../../../../domain/social/posts/post.ts';
import { LoggerService } from '../../../core/logger.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { CommentsComponent } from '../comments/comments.component.ts';
import { PostCardComponent } from '../post-card.component.ts';
import { PostChanges, type PostChange } from '../post-changes.ts';
import { PostReader } from '../post-reader.ts';
import { PostReturn } from '../post-return.ts';
import { PostRooms } from '../post-rooms.ts';
import { PostService } from '../post-service.ts';
import { PostSupportersComponent } from './post-supporters.component.ts';

const SECTIONS = ['comments', 'likes', 'shares'];

/** One post, with its comments and the people who liked and shared it. */
@Component({
  selector: 'app-post-view',
  imports: [
    CommentsComponent,
    ListNoticeComponent,
    MatTabsModule,
    PageheaderComponent,
    PostCardComponent,
    PostSupportersComponent,
    TranslatePipe,
  ],
  providers: [PostRooms],
  template: `
    <app-pageheader pageName="POST" [pageTitle]="titles" [back]="back" />
    @if (list(); as post) {
      <app-post-card place="view" [post]="post" [isGone]="absence() === 'gone'" (commentChosen)="openCommentBox()" />
      @if (absence() === 'gone') {
        <p class="gone" role="status">{{ 'POSTS.GONE' | translate }}</p>
      }
      @if (post.is_published) {
        <mat-tab-group
          mat-stretch-tabs
          animationDuration="0ms"
          preserveContent
          disablePagination
          [class.gone]="absence() === 'gone'"
          [(selectedIndex)]="tab"
        >
          <mat-tab [label]="('POSTS.POST_COMMENTS' | translate) + ' ' + post.count_comments">
            <app-comments
              [object_id]="post._id"
              [selectedRecordData]="post"
              [hasHeading]="false"
              [isGone]="absence() === 'gone'"
              [write]="commentBox()"
              (commentsCountEmitter)="getCommentsCount($event)"
            />
          </mat-tab>
          <mat-tab [disabled]="isGuest" [label]="('POSTS.HIFIVES' | translate) + ' ' + post.count_likes">
            <ng-template matTabContent>
              <app-post-supporters kind="likes" [postId]="post._id" [count]="post.count_likes" />
            </ng-template>
          </mat-tab>
          <mat-tab [disabled]="isGuest" [label]="('POSTS.POST_SHARES' | translate) + ' ' + post.count_shares">
            <ng-template matTabContent>
              <app-post-supporters kind="shares" [postId]="post._id" [count]="post.count_shares" />
            </ng-template>
          </mat-tab>
        </mat-tab-group>
      }
    } @else if (absence() === 'gone') {
      <p class="gone" role="status">{{ 'POSTS.GONE' | translate }}</p>
    } @else if (absence()) {
      <app-list-notice reason="failed" (retried)="load()" />
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: 640px;
      margin-inline: auto;
    }
    mat-tab-group {
      margin-top: 12px;
      border: 1px solid var(--line-color);
      border-radius: var(--surface-radius);
      background: var(--surface-color);
    }
    :host ::ng-deep .mat-mdc-tab {
      padding-inline: 8px;
    }
    /* Its count is there to be read. */
    :host ::ng-deep .mat-mdc-tab.mat-mdc-tab-disabled {
      opacity: 1;
    }
    mat-tab-group.gone ::ng-deep .mat-mdc-tab-header {
      display: none;
    }
    p.gone {
      padding: 40px 16px;
      color: var(--muted-text-color);
      text-align: center;
    }
    app-post-supporters {
      display: block;
    }
    app-comments,
    app-post-supporters {
      padding: 12px;
    }
  `,
})
export class PostViewComponent implements OnInit {
  readonly #posts = inject(PostService);
  readonly #changes = inject(PostChanges);
  readonly #rooms = inject(PostRooms);
  readonly #reader = inject(PostReader);
  readonly #logger = inject(LoggerService);
  readonly #unsaved = inject(UnsavedInput);
  /** From the route and its query. */
  readonly id = input.required<string>();
  readonly commB = input<string>();
  readonly section = input<string>();

  protected readonly comments = viewChild(CommentsComponent);
  protected readonly titles = [{ key: 'COMMON_PAGE_TITLES.POST' }];
  protected readonly back = inject(PostReturn).back;
  protected readonly list = signal<Post | undefined>(undefined);
  protected readonly absence = signal<'gone' | 'failed' | undefined>(undefined);
  /** Guests see the counts, not who it was. */
  protected readonly isGuest = this.#reader.isGuest;
  protected readonly tab = linkedSignal(() => (this.isGuest ? 0 : Math.max(0, SECTIONS.indexOf(this.section() ?? ''))));
  protected readonly commentBox = computed(() => this.commB() === 'true');
  readonly #postId = computed(() => Number(this.id()));

  constructor() {
    this.#changes.stream.pipe(takeUntilDestroyed()).subscribe((change) => this.#follow(change));
    this.#rooms.reconnected.pipe(takeUntilDestroyed()).subscribe(() => void this.load());
    this.#rooms.commentChanged
      .pipe(takeUntilDestroyed())
      .subscribe((id) => id === this.#postId() && this.comments()?.refresh());
    this.#rooms.written.pipe(takeUntilDestroyed()).subscribe(({ id }) => id === this.#postId() && void this.load());
  }

  async ngOnInit(): Promise<void> {
    void this.#reader.getGeneralSettingsJson();
    this.list.set(this.#changes.cachedRows()?.find(({ _id }) => _id === this.#postId()));
    await this.load();
    const post = this.list();
    if (!post || !isLive(post) || this.#reader.isGuest) return;
    await this.#posts
      .viewPost(post)
      .catch((error: unknown) =>
        this.#logger.setLoggerError('PostViewComponent', 'Viewcount', parseApiError(error).status),
      );
  }

  protected async load(): Promise<void> {
    try {
      const post = await this.#posts.get(this.#postId());
      this.absence.set(undefined);
      this.list.set(post);
      this.#changes.patch(post._id, post);
      this.#rooms.listen(post.groups.map(groupIdOf));
    } catch (error) {
      this.#logger.setLoggerError('PostViewComponent', 'get', error);
      const isGone = [403, 404].includes(parseApiError(error).status);
      if (isGone) this.#close();
      else this.absence.set('failed');
    }
  }

  protected openCommentBox(): void {
    this.tab.set(0);
    this.comments()?.focus();
  }

  protected getCommentsCount(count_comments: number): void {
    this.#changes.patch(this.#postId(), { count_comments });
  }

  #follow(change: PostChange): void {
    if ((change.kind === 'saved' ? change.post._id : change.id) !== this.#postId()) return;
    if (change.kind === 'saved') return this.list.set(change.post);
    if (change.kind === 'patched') return this.list.update((post) => post && { ...post, ...change.changes });
    this.#close();
  }

  /** The post is gone. A comment that is being written stays in sight, and nothing else that could be done with it. */
  #close(): void {
    this.absence.set('gone');
    if (!this.#unsaved.isThere()) return this.list.set(undefined);
    this.tab.set(0);
  }
}
