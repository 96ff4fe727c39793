import { inject, Injectable } from '@angular/core';
import { MatSnackBar } from '@angular/material/snack-bar';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { isPossible } from '../../../domain/records/action-rules.ts';
import { authorIdOf, isLive, post as postCore, type Post, type PostTag } from '../../../domain/social/posts/post.ts';
import { ActionSheet, type SheetEntry } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { STANDARD_HOME } from '../../core/session/session-service.ts';
import { PostChanges } from './post-changes.ts';
import { PostListService } from './post-list-service.ts';
import { PostReader } from './post-reader.ts';
import { PostService } from './post-service.ts';
import { ReportPopup } from './reports/report-popup.ts';
import { SharePostComponent } from './share/share-post.component.ts';

/** Where a card stands. */
export type PostPlace = 'feed' | 'view';

const REFUSAL_MS = 3000;
const UNDO_MS = 5000;
const POPUP = { panelClass: 'cancelstatuspopup', autoFocus: 'dialog' } as const;

/** What can be done with a post, from the feed and from its own page. A failed action leaves the card as it was. */
@Injectable({ providedIn: 'root' })
export class PostActions {
  readonly #posts = inject(PostService);
  readonly #lists = inject(PostListService);
  readonly #changes = inject(PostChanges);
  readonly #reader = inject(PostReader);
  readonly #reports = inject(ReportPopup);
  readonly #gate = inject(AccountGate);
  readonly #dialogs = inject(Dialogs);
  readonly #sheet = inject(ActionSheet);
  readonly #notices = inject(UiUtilsService);
  readonly #bar = inject(MatSnackBar);
  readonly #refusals = inject(Refusals);
  readonly #navigation = inject(PageNavigation);
  readonly #router = inject(Router);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);

  async liked(post: Post): Promise<void> {
    if (this.#reader.isGuest) return this.#gate.accessDeniedPopup();
    if (this.#isOwn(post)) return this.#refuse('VALID_NOHIFIVE_POST');
    await this.#attempt('liked', post, () => this.#posts.likePost(post._id, !post.isliked));
  }

  async checkGroup(post: Post): Promise<void> {
    if (this.#reader.isGuest) return this.#gate.accessDeniedPopup();
    if (!isLive(post)) return this.#refuse('VALID_GROUP_SHARE');
    this.#lists.changeMessage(post);
    await this.#dialogs.open(SharePostComponent, { ...POPUP, width: '560px' });
  }

  async popUp(tags: readonly PostTag[]): Promise<void> {
    const { TaggedUsersComponent } = await import('./tagged-users.component.ts');
    this.#lists.changeMessage(tags);
    await this.#dialogs.open(TaggedUsersComponent, { ...POPUP, data: tags, width: '400px' });
  }

  entriesOf(post: Post, place: PostPlace): SheetEntry[] {
    const entry = (button: string, icon: string, handler: () => unknown) => ({
      text: `COMMON_BUTTONS.BUTTON_${button}`,
      icon,
      handler,
    });
    if (!this.#isOwn(post)) {
      const hide = {
        text: 'POSTS.HIDE',
        icon: 'eye-slash',
        handler: () => this.#gate.requireAccount(() => this.hide(post, true)),
      };
      const report = entry('REPORT', 'flag', () => this.#gate.requireAccount(() => this.#reportpopup(post)));
      return place === 'feed' ? [hide, report] : [report];
    }
    if (post.is_archive) return [entry('UNARCHIVE', 'box-open', () => this.#unarchiveAlertConfirm(post))];
    const allows = (action: string) =>
      this.#reader.can(postCore.actions![action]!.right!) && isPossible(postCore, action, post, this.#reader);
    return [
      allows('EDIT') && entry('EDIT', 'pen', () => this.#router.navigate(['/posts', post._id, 'post-edit'])),
      allows('DELETE') && entry('DELETE', 'trash-can', () => this.#presentAlertConfirm(post, place)),
      allows('publish') && entry('PUBLISH', 'paper-plane', () => this.publishRecord(post)),
    ].filter((one) => one !== false);
  }

  async present(entries: readonly SheetEntry[]): Promise<void> {
    if (entries.length) await this.#sheet.present(entries);
    else this.#notices.displayWarningMessage('COMMON_VALIDATION_MESSAGES.VALID_PERFORM_ACTIONS');
  }

  async publishRecord(post: Post): Promise<void> {
    const { _id, is_published } = post;
    if (!(await this.#dialogs.confirm('COMMON_VALIDATION_MESSAGES.VALID_DO_YOU_WANT_TO_TO_PUBLISH_RECORD')))
      return this.#changes.doubted.next();
    await this.#attempt('publishRecord', post, async () => {
      await this.#lists.patchPublishPost(_id, { is_published: true, original_is_published: is_published });
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_PUBLISH_POST');
      this.#navigation.changeEvent('posts');
      if (!this.#router.url.startsWith('/myprofile')) await this.#router.navigateByUrl('/posts');
    });
  }

  async hide(post: Post, hide: boolean): Promise<void> {
    await this.#attempt('hidePostalert', post, async () => {
      await this.#lists.HidePost(post._id, { post_id: post._id, enterprise: post.enterprise, hide });
      if (!hide) return this.#bar.dismiss();
      const [text, undo] = ['COMMON_TOAST_MESSAGES.TOAST_SUCCESS_HIDE_POST', 'COMMON_BUTTONS.BUTTON_UNDO'];
      this.#bar
        .open(this.#texts.instant(text) as string, this.#texts.instant(undo) as string, {
          duration: UNDO_MS,
          verticalPosition: 'top',
        })
        .onAction()
        .subscribe(() => void this.hide(post, false));
    });
  }

  async #presentAlertConfirm(post: Post, place: PostPlace): Promise<void> {
    const question = {
      title: 'COMMON_BUTTONS.BUTTON_DELETE',
      text: post.count_comments
        ? 'POSTS.CONFIRM_COMMENTED_DELETE'
        : 'COMMON_VALIDATION_MESSAGES.VALID_POST_DELETE_VALIDATION',
    };
    if (!(await this.#dialogs.confirm(question))) return;
    await this.#attempt('presentAlertConfirm', post, async () => {
      await this.#posts.delete(post);
      this.#lists.postDraftCount.next();
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DELETE');
      if (place === 'view') await this.#router.navigateByUrl(STANDARD_HOME, { replaceUrl: true });
    });
  }

  async #unarchiveAlertConfirm(post: Post): Promise<void> {
    const [yes, no] = ['COMMON_BUTTONS.BUTTON_UNARCHIVE', 'COMMON_BUTTONS.BUTTON_CANCEL'];
    const text = 'COMMON_VALIDATION_MESSAGES.VALID_POST_UNARCHIVE_VALIDATION';
    if (await this.#dialogs.confirm({ title: yes, text, yes, no }))
      await this.#attempt('UnarchiveAlertConfirm', post, () => this.#posts.unArchivePost(post._id));
  }

  #reportpopup(post: Post): Promise<void> {
    const reported = { ...post, userdata: post.created_by };
    this.#lists.changeMessage(reported);
    return this.#attempt('reportpopup', post, () => this.#reports.open(reported));
  }

  #isOwn(post: Post): boolean {
    return authorIdOf(post) === this.#reader.me;
  }

  #refuse(message: string): void {
    this.#notices.displayNotice(`COMMON_VALIDATION_MESSAGES.${message}`, REFUSAL_MS);
  }

  async #attempt(operation: string, { _id: id }: Post, step: () => Promise<unknown>): Promise<void> {
    try {
      await step();
    } catch (error) {
      this.#logger.setLoggerError('PostActions', operation, error);
      this.#refusals.show(error);
      // What was on offer and is refused has changed since it was read.
      const { status } = parseApiError(error);
      if (status === 404) this.#changes.tell({ kind: 'removed', id });
      if (status === 403 || status === 409) this.#changes.doubted.next();
    }
  }
}
