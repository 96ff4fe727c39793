import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { MatPaginatorIntl, MatPaginatorModule } from '@angular/material/paginator';
import { profilePageOf } from '../../../../domain/admin/users/managing-people.ts';
import type { PostPerson, PostSupporter } from '../../../../domain/social/posts/post.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { ActionSheet } from '../../../core/dialogs/action-sheet.ts';
import { LoggerService } from '../../../core/logger.ts';
import { Screen } from '../../../core/screen.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { NearViewDirective } from '../../../framework/table/near-view.directive.ts';
import { PaginatorTexts } from '../../../framework/table/paginator-texts.ts';
import { PersonActions } from '../../groups/people/person-actions.ts';
import { nameOf, pictureOf } from '../comments/person-looks.ts';
import { PostReader } from '../post-reader.ts';
import { PostService } from '../post-service.ts';

/** Who gave a post a hi-five, or who shared it: page by page on a wide screen, as a growing list on a phone. */
@Component({
  selector: 'app-post-supporters',
  imports: [AvatarComponent, ListNoticeComponent, MatPaginatorModule, NearViewDirective],
  providers: [{ provide: MatPaginatorIntl, useClass: PaginatorTexts }],
  template: `
    @for (row of shown(); track row._id) {
      <button
        type="button"
        class="person"
        [disabled]="!hasActions(row.created_by)"
        (click)="rowActions(row.created_by, row.userName)"
      >
        <app-avatar [picture]="row.imageDisplay" [name]="row.imageName" />
        <span>
          <strong>{{ row.userName }}</strong>
          <small>{{ row.time }}</small>
        </span>
      </button>
    }
    @if (hasFailed()) {
      <app-list-notice reason="failed" (retried)="load(1)" />
    } @else if (!count()) {
      <app-list-notice reason="empty" [emptyText]="kind() === 'likes' ? 'POSTS.NO_LIKES' : 'POSTS.NO_SHARES'" />
    } @else if (!isPhone() && total() > rowsPerPage) {
      <mat-paginator
        hidePageSize
        [length]="total()"
        [pageSize]="rowsPerPage"
        [pageIndex]="page() - 1"
        (page)="load($event.pageIndex + 1)"
      />
    } @else if (page() * rowsPerPage < total()) {
      @for (last of [page()]; track last) {
        <div (appNearView)="load(last + 1)"></div>
      }
    }
  `,
  styleUrl: '../person-row.scss',
})
export class PostSupportersComponent {
  readonly #posts = inject(PostService);
  readonly #reader = inject(PostReader);
  readonly #people = inject(PersonActions);
  readonly #sheet = inject(ActionSheet);
  readonly #dates = inject(DatesService);
  readonly #forms = inject(TextForms);
  readonly #logger = inject(LoggerService);
  readonly postId = input.required<number>();
  readonly kind = input.required<'likes' | 'shares'>();
  /** The list starts over when this changes. */
  readonly count = input.required<number>();

  protected readonly isPhone = inject(Screen).phoneWindow;
  protected readonly rowsPerPage = this.#reader.rowsPerPage;
  protected readonly page = signal(1);
  protected readonly total = signal(0);
  protected readonly hasFailed = signal(false);
  readonly #rows = signal<readonly PostSupporter[]>([]);
  #asked = 0;
  protected readonly shown = computed(() =>
    this.#rows().map((row) => ({
      ...row,
      userName: this.#forms.changeUserNameFormat(row.created_by),
      imageName: nameOf(row.created_by),
      imageDisplay: pictureOf(row.created_by),
      time: this.#dates.dbTimezoneFormatWithHours(row.liked_at ?? row.createdAt),
    })),
  );

  constructor() {
    effect(() => {
      this.count();
      untracked(() => void this.load(1));
    });
  }

  protected async load(page: number): Promise<void> {
    const [asked, isLikes] = [++this.#asked, this.kind() === 'likes'];
    try {
      const read = isLikes ? 'getPostLikedMembers' : 'getPostSharedMembers';
      const { rows, totalCount } = await this.#posts[read](this.postId(), page, this.rowsPerPage);
      if (asked !== this.#asked) return;
      const earlier = this.isPhone() && page > 1 ? this.#rows() : [];
      this.#rows.set([...earlier.filter((row) => !rows.some(({ _id }) => _id === row._id)), ...rows]);
      this.page.set(page);
      this.total.set(totalCount);
      this.hasFailed.set(false);
    } catch (error) {
      this.#logger.setLoggerError('PostSupportersComponent', isLikes ? 'getLikedUsers' : 'getSharedUsers', error);
      this.hasFailed.set(true);
    }
  }

  protected hasActions(person: PostPerson): boolean {
    return !!profilePageOf(person, this.#reader) || (this.isPhone() && this.#offers('chat', person));
  }
  #offers(tool: 'chat' | 'call', { _id, f_name, l_name }: PostPerson): boolean {
    return !this.#reader.isGuest && this.#people.offers(tool, { user_id: _id, f_name, l_name });
  }
  protected rowActions(person: PostPerson, name: string): Promise<unknown> {
    const opens = !!profilePageOf(person, this.#reader);
    if (!this.isPhone()) return this.#people.profile(person._id);
    const entries = [
      this.#offers('call', person) && {
        text: 'COMMON_FIELDS.CALL',
        icon: 'phone',
        handler: () => this.#people.call({ user_id: person._id, f_name: person.f_name, l_name: person.l_name }),
      },
      opens && { text: 'COMMON_FIELDS.DETAILS', icon: 'circle-user', handler: () => this.#people.profile(person._id) },
      this.#offers('chat', person) && {
        text: 'COMMON_PAGE_TITLES.MESSAGE',
        icon: 'comment',
        handler: () => this.#people.chat({ user_id: person._id }),
      },
    ];
    return this.#sheet.present(
      entries.filter((entry) => entry !== false),
      name,
    );
  }
}
