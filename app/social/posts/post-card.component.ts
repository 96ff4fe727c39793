import { Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatMenuModule } from '@angular/material/menu';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { isLive, type PostTag } from '../../../domain/social/posts/post.ts';
import { Screen } from '../../core/screen.ts';
import { WaitingMarkComponent } from '../../framework/outbox/waiting-mark.component.ts';
import { PostActions, type PostPlace } from './post-actions.ts';
import { PostAuthorComponent } from './post-author.component.ts';
import { PostContentComponent } from './post-content.component.ts';
import { PostPeople } from './post-people.ts';
import { PostReader } from './post-reader.ts';
import type { ShownPost } from './post-service.ts';

const NAMED_IN_FEED = 2;

/** A post with its counts and actions. */
@Component({
  selector: 'app-post-card',
  imports: [
    MatButtonModule,
    MatMenuModule,
    PostAuthorComponent,
    PostContentComponent,
    RouterLink,
    TranslatePipe,
    WaitingMarkComponent,
  ],
  templateUrl: './post-card.component.html',
  styleUrl: './post-card.component.scss',
})
export class PostCardComponent {
  protected readonly actions = inject(PostActions);
  protected readonly reader = inject(PostReader);
  protected readonly people = inject(PostPeople);
  protected readonly isPhone = inject(Screen).phoneWindow;
  readonly post = input.required<ShownPost>();
  readonly place = input<PostPlace>('feed');
  /** It was deleted while it is being read, so nothing can be done with it any more. */
  readonly isGone = input(false);
  /** On the post's own page, where the comment box is. */
  readonly commentChosen = output<void>();

  protected readonly inFeed = computed(() => this.place() === 'feed');
  protected readonly isLive = computed(() => isLive(this.post()));
  protected readonly entries = computed(() => this.actions.entriesOf(this.post(), this.place()));
  protected readonly display_group_names = computed(() => this.reader.audienceOf(this.post()));
  protected readonly first = computed(() =>
    this.post().tagged_users.slice(0, this.inFeed() ? NAMED_IN_FEED : undefined),
  );
  protected readonly unnamed = computed(() => this.post().tagged_users.length - this.first().length);
  protected readonly canShare = computed(() => {
    const shared = this.post().parent_post;
    return this.reader.can('SHARE') && this.reader.sharePostEnabled() && (!shared || !!shared.sent_by);
  });
  protected readonly counts = computed(() => {
    const { count_likes, count_comments, count_shares } = this.post();
    return Object.entries({ likes: count_likes, comments: count_comments, shares: count_shares })
      .filter(([, count]) => count > 0)
      .map(([section, count]) => ({ section, count, text: `POSTS.COUNT_${section.toUpperCase()}` }));
  });

  protected toProfile(tag: PostTag): Promise<void> {
    return this.inFeed() ? this.people.toProfile(tag) : this.people.toSportView(tag);
  }
  protected toAuthor(): void {
    const author = this.post().created_by;
    if (author) void this.people.toProfile(author);
  }
}
