import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import type { PersonRef, TenantRecord } from '../../../../domain/records/references.ts';
import { isBy, mayDeleteComment, withLike } from '../../../../domain/social/posts/comments/comment-rules.ts';
import {
  COMMENT_IMAGE,
  commentKinds,
  type CommentObjectType,
  type PostComment,
} from '../../../../domain/social/posts/comments/comment.ts';
import { ConnectionService } from '../../../core/connection.ts';
import { ActionSheet } from '../../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../../core/logger.ts';
import { InterruptedInput } from '../../../core/navigation/interrupted-input.ts';
import { SpokenNotices } from '../../../core/notices/spoken-notices.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import type { Waiting } from '../../../core/outbox/outbox.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { session } from '../../../core/session/session.ts';
import { removeSeen } from '../../../framework/actions/remove-seen.ts';
import type { ListName } from './comment-cache.ts';
import { CommentList } from './comment-list.ts';
import { CommentService, type CommentBody } from './comment-service.ts';

/** The post or media item that is commented on. */
export interface Commented extends Pick<TenantRecord, 'enterprise' | 'created_by'> {
  readonly count_comments?: number;
  readonly is_published?: boolean;
  readonly is_blocked?: boolean;
  readonly is_left?: boolean;
}

/** A comment as it is shown: stored, or still in the outbox. */
export interface CommentRow {
  /** Stays the same when a waiting comment has been stored. */
  readonly key: string;
  readonly author?: PersonRef;
  readonly text: string;
  readonly time: string;
  readonly parentId?: number;
  readonly stored?: PostComment;
  readonly waiting?: Waiting<CommentBody>;
}

/** What a composer hands over. */
export interface Written {
  readonly text: string;
  readonly image: Blob | '';
  /** Of an edit: the picture that the comment had is to go. */
  readonly dropsImage?: boolean;
}

/** The boxes that may be open at once: for a new comment, for a reply, and for an edit. */
const BOXES = ['edit', 'reply', 'comment'] as const;
export type Box = (typeof BOXES)[number];

/** What a box is for: a row, or new comments on the record. */
export interface BoxPlace {
  readonly input: string;
  readonly row?: string;
}

/** What stood in a box when the session ended, and what was open then. */
export interface InterruptedComment {
  readonly text: string;
  readonly opened?: PostComment;
  readonly editing: string;
}

const TOAST_MS = 3000;

/** The state of one comments block: the record's comments, the replies that are open, and what can be done to them. */
@Injectable()
export class CommentThread {
  readonly #service = inject(CommentService);
  readonly #sheet = inject(ActionSheet);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #spoken = inject(SpokenNotices);
  readonly #interrupted = inject(InterruptedInput);
  readonly #user = session.user!;
  readonly #subject = signal<{ objectType: CommentObjectType; objectId: number; record: Commented } | undefined>(
    undefined,
  );
  readonly #kind = computed(() => commentKinds[this.#objectType()]);
  readonly #objectType = computed(() => this.#subject()?.objectType ?? 'POST');
  /** One comment's likes are sent one after the other, so that the last tap wins. */
  readonly #liking = new Map<number, Promise<void>>();
  readonly #opened = signal<PostComment | undefined>(undefined);

  readonly me: PersonRef = { ...this.#user, _id: this.#user.user_profile_id };
  readonly isGuest = inject(RightsService).validateAccess();
  readonly comments = new CommentList((...asked) => this.#read(...asked));
  readonly replies = new CommentList((...asked) => this.#read(...asked));
  /** Whose replies were shown until it was deleted. */
  #gone?: string;
  /** Comments and replies together. */
  readonly count = signal<number | undefined>(undefined);
  /** The key of the row whose edit box is open. */
  readonly editing = signal('');
  readonly error = signal('');
  /** What was being written about a comment that is gone; the box for new comments takes it over. */
  readonly leftOver = signal('');
  /** What stood in boxes that were closed before it was sent. */
  readonly #drafts = signal<ReadonlyMap<string, string>>(new Map());
  readonly hasDrafts = computed(() => this.#drafts().size > 0);
  /** The record is gone. What was being written stays in the box for new comments, but can't be sent. */
  readonly isOver = signal(false);

  /** Drafts and blocked posts take no comments, and nobody takes part in groups that they have left. */
  readonly isOpenToComments = computed(() => {
    const record = this.#subject()?.record;
    return record?.is_published !== false && !record?.is_blocked && !record?.is_left;
  });
  /** The comment whose replies are shown. */
  readonly parent = computed(() => {
    const opened = this.#opened();
    return opened && this.#rowOf(this.comments.rows().find(({ _id }) => _id === opened._id) ?? opened);
  });
  readonly commentRows = computed(() => this.#rows(this.comments.rows()));
  readonly replyRows = computed(() => this.#rows(this.replies.rows(), this.#opened()?._id ?? -1));
  readonly countReplies = computed(
    () =>
      (this.replies.total() ?? this.parent()?.stored?.count_replies ?? 0) +
      this.replyRows().filter(({ waiting }) => waiting).length,
  );

  constructor() {
    // Loaded ahead, so that a waiting comment can be edited or deleted without a connection.
    import('../../../core/dialogs/action-sheet.component.ts').catch(() => undefined);
    effect((onCleanup) => {
      const watch = this.#queue().sent.subscribe(({ stored }) => untracked(() => this.#arrived(stored)));
      onCleanup(() => watch.unsubscribe());
    });
    inject(ConnectionService)
      .monitor()
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => this.refresh());
  }

  /** Starts on a record, or reads again when others have written or deleted there, or its author has left or come back. */
  show(objectType: CommentObjectType, objectId: number, record: Commented): void {
    const before = this.#subject();
    this.#subject.set({ objectType, objectId, record });
    if (before?.objectId !== objectId) {
      this.count.set(record.count_comments ?? 0);
      const interrupted = BOXES.map((box) => this.#interrupted.find<InterruptedComment>(this.inputKey(box)));
      const found = interrupted.find((one) => one);
      this.showReplies(found?.opened);
      this.editing.set(found?.editing ?? '');
      this.comments.open({ objectId });
    } else if (
      before.record.is_left !== record.is_left ||
      ![before.record.count_comments, this.count()].includes(record.count_comments)
    )
      this.refresh();
  }

  /** By which a box finds its text again. */
  inputKey(box: Box): string {
    const { objectType, objectId } = this.#subject()!;
    return `${box} ${objectType} ${objectId}`;
  }
  placeOf(box: Box): BoxPlace {
    const row = box === 'edit' ? this.editing() : box === 'reply' ? this.parent()?.key : undefined;
    return { input: this.inputKey(box), row };
  }
  takeDraft({ input, row }: BoxPlace): string | undefined {
    const key = `${input} ${row}`;
    const draft = this.#drafts().get(key);
    this.#drafts.update((drafts) => new Map([...drafts].filter(([one]) => one !== key)));
    return draft;
  }
  /** A box was closed while this stood in it: by the person, or because somebody has deleted the comment. */
  leave({ input, row }: BoxPlace, text: string): void {
    const [isReply, isEdit] = [this.inputKey('reply') === input, this.inputKey('edit') === input];
    // The box of another record closes when this one is shown.
    if (!row || !(isReply || isEdit)) return;
    const isGone = isReply ? row === this.#gone : !this.#find(row);
    if (!isGone) return this.#drafts.update((drafts) => new Map([...drafts, [`${input} ${row}`, text]]));
    this.leftOver.set(text);
    this.error.set(this.isOver() ? '' : 'COMMENTS.GONE');
  }
  /** The record is gone, and all comments with it. */
  end(): void {
    this.isOver.set(true);
    this.#closeGone();
    this.comments.open();
  }
  /** It has come back. */
  resume(): void {
    if (!this.isOver()) return;
    this.isOver.set(false);
    this.comments.open({ objectId: this.#subject()!.objectId });
  }
  interrupt(text: string): InterruptedComment {
    return { text, opened: this.#opened(), editing: this.editing() };
  }

  refresh(): void {
    void this.comments.refresh();
    void this.replies.refresh();
  }

  /** Without a comment, goes back to the list. */
  showReplies(comment?: PostComment): void {
    this.#opened.set(comment);
    this.editing.set('');
    this.error.set('');
    this.replies.open(comment && { objectId: this.#subject()!.objectId, parentId: comment._id });
  }

  /** What stands below a comment in the list: its last reply, and those that still wait. */
  latestReplies({ _id, replyComment = [] }: PostComment): CommentRow[] {
    const waiting = this.#rows(replyComment, _id).filter((row) => row.waiting);
    return [...replyComment.slice(-1).map((reply) => this.#rowOf(reply)), ...waiting.reverse()];
  }

  create({ text, image }: Written, parent_comment_id?: number): boolean {
    if (this.isGuest) return this.#refuse('VALID_GROUP_COMMENT');
    this.error.set('');
    const body = { ...this.#about(), [this.#kind().text]: text, parent_comment_id };
    this.#service.createComment(body, image, this.#objectType());
    return true;
  }

  /** Throws when the server has refused. */
  async edit({ stored, waiting }: CommentRow, { text, image, dropsImage }: Written): Promise<boolean> {
    const kind = this.#kind();
    if (waiting) {
      const files = image || dropsImage ? { [COMMENT_IMAGE]: image } : undefined;
      if (!this.#queue().revise(waiting.id, { [kind.text]: text }, files)) return this.#isOnItsWay();
    } else {
      const body = {
        ...this.#about(),
        [kind.text]: text,
        [kind.commentId]: stored!._id,
        [kind.originalFile]: stored![kind.file] ?? '',
        removed_files: dropsImage ? [kind.folder] : [],
      };
      const edited = (await this.#service.editComment(body, stored!._id, image, this.#objectType()))[kind.edited];
      this.#patch(stored!._id, (comment) => ({ ...comment, ...edited }));
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT_COMMENT');
    }
    this.editing.set('');
    return true;
  }

  comlike(comment: PostComment): void {
    if (this.isGuest) return void this.#refuse('VALID_GROUP_COMMENT');
    if (isBy(comment, this.me._id)) return void this.#refuse('VALID_NOLIKE_COMMENT');
    const [{ _id }, like] = [comment, !comment.isCommentLiked];
    const mark = (liked: boolean) => this.#patch(_id, (one) => withLike(one, this.me._id, liked));
    const request = { ...this.#about(), [this.#kind().commentId]: _id, like };
    mark(like);
    const sent = (this.#liking.get(_id) ?? Promise.resolve()).then(async () => {
      let liked = like;
      try {
        await this.#service.likeComment(_id, request, this.#objectType());
      } catch (error) {
        liked = !like;
        this.#logger.setLoggerError('CommentThread', 'comlike', error);
        this.#refusals.show(error);
      }
      if (this.#liking.get(_id) === sent) mark(liked);
    });
    this.#liking.set(_id, sent);
  }

  /** Authors edit and delete; those who may only delete are offered that. */
  commentOptions(row: CommentRow): Promise<void> | boolean {
    const isOwn = row.author?._id === this.me._id;
    const parent = this.comments.rows().find(({ _id }) => _id === row.parentId) ?? this.#opened();
    const above = row.parentId ? parent : undefined;
    if (!isOwn && !mayDeleteComment(this.me._id, row.stored!, this.#subject()?.record, above))
      return this.#refuse('VALID_OTHERS_POST_NOT_TO_DELETE_OR_EDIT');
    const edit = { text: 'COMMON_BUTTONS.BUTTON_EDIT', icon: 'pen', handler: () => this.editing.set(row.key) };
    const remove = { text: 'COMMON_BUTTONS.BUTTON_DELETE', icon: 'trash-can', handler: () => this.remove(row) };
    return this.#sheet.present(isOwn ? [edit, remove] : [remove]);
  }

  /** Asks first when other people's words would go, and always below a media item. */
  async remove({ key, stored, waiting }: CommentRow): Promise<void> {
    this.error.set('');
    // It may have been sent while its sheet was open.
    const comment = stored ?? this.#find(key);
    if (!comment) return void (this.#queue().discard(waiting!.id) ? this.#sayDeleted() : this.#isOnItsWay());
    const isOnAsset = this.#objectType() === 'DIGITAL_ASEETS';
    const question = {
      title: 'COMMON_BUTTONS.BUTTON_DELETE',
      text: comment.count_replies
        ? 'COMMENTS.CONFIRM_ANSWERED_DELETE'
        : `COMMON_VALIDATION_MESSAGES.VALID_${isOnAsset ? 'DIGITAL_ASSET' : 'POST'}_DELETE_VALIDATION`,
      ...(isOnAsset && { no: 'COMMON_BUTTONS.BUTTON_CANCEL', yes: 'COMMON_BUTTONS.BUTTON_DELETE' }),
    };
    const asks = isOnAsset || !isBy(comment, this.me._id) || comment.count_replies;
    if (asks && !(await this.#dialogs.confirm(question))) return;
    try {
      await removeSeen(this.#service.deleteComment(comment, this.#objectType()), () => this.refresh());
    } catch (failure) {
      this.#logger.setLoggerError('CommentThread', 'deleteComment', failure);
      if (parseApiError(failure).status !== 404) return this.error.set(this.#refusals.explain(failure));
    }
    if (this.#opened()?._id === comment._id) this.#closeGone();
    for (const list of [this.comments, this.replies])
      list.change((rows) => rows.filter(({ _id }) => _id !== comment._id));
    this.#sayDeleted();
    this.refresh();
  }

  /** On the screen the comment's absence says it. */
  #sayDeleted(): void {
    this.#spoken.say('COMMENTS.DELETED');
  }

  #closeGone(): void {
    this.#gone = this.parent()?.key;
    this.showReplies();
  }

  #arrived(comment: PostComment): void {
    if (comment[this.#kind().hostId] !== this.#subject()?.objectId) return;
    const others = (rows: readonly PostComment[] = []) => rows.filter(({ _id }) => _id !== comment._id);
    const parentId = comment.parent_comment_id;
    if (!parentId) this.comments.change((rows) => [comment, ...others(rows)]);
    else this.#patch(parentId, (one) => ({ ...one, replyComment: [...others(one.replyComment), comment] }));
    if (parentId && parentId === this.#opened()?._id) this.replies.change((rows) => [comment, ...others(rows)]);
    // Counts come from the server: adding one here would count twice when the room has announced it first.
    this.refresh();
  }

  async #read({ objectId, parentId }: ListName, limit: number) {
    const reply = await this.#service.list(
      [
        ['enterprise.enterprise_id', this.#about().enterprise.enterprise_id],
        [this.#kind().hostId, objectId],
        parentId ? ['parent_comment_id', parentId] : ['replies', false],
        ['skip', 1],
        ['limit', limit],
      ],
      this.#objectType(),
    );
    if (objectId === this.#subject()?.objectId) this.count.set(reply.commentsCount);
    if (reply.isGone && parentId === this.#opened()?._id) this.#closeGone();
    return reply;
  }

  #rows(stored: readonly PostComment[], parentId?: number): CommentRow[] {
    const { hostId, text } = this.#kind();
    const waiting = this.#queue()
      .waiting()
      .filter(({ record }) => record[hostId] === this.#subject()?.objectId && record.parent_comment_id === parentId)
      .filter(({ id }) => !stored.some(({ offline_comment_id }) => offline_comment_id === id))
      .map((entry) => {
        const [key, time] = [`${this.me._id}/${entry.id}`, entry.writtenAt];
        return { key, author: this.me, text: entry.record[text] ?? '', time, parentId, waiting: entry };
      });
    return [...waiting.reverse(), ...stored.map((comment) => this.#rowOf(comment))];
  }

  #rowOf(stored: PostComment): CommentRow {
    const { _id, offline_comment_id, created_by: author, createdAt: time, parent_comment_id: parentId } = stored;
    const key = `${author?._id}/${offline_comment_id ?? _id}`;
    return { key, author, text: stored[this.#kind().text] ?? '', time, parentId, stored };
  }

  #find(key: string): PostComment | undefined {
    return [...this.comments.rows(), ...this.replies.rows()]
      .flatMap((comment) => [comment, ...(comment.replyComment ?? [])])
      .find((comment) => this.#rowOf(comment).key === key);
  }

  /** Changes a comment wherever it is shown. */
  #patch(id: number, change: (comment: PostComment) => PostComment): void {
    const patched = (rows: readonly PostComment[]): PostComment[] =>
      rows.map((row) => {
        if (row._id === id) return change(row);
        return row.replyComment ? { ...row, replyComment: patched(row.replyComment) } : row;
      });
    this.comments.change(patched);
    this.replies.change(patched);
  }

  #about(): CommentBody {
    const { objectId, record } = this.#subject()!;
    return { enterprise: { enterprise_id: record.enterprise.enterprise_id }, [this.#kind().hostId]: objectId };
  }

  #queue() {
    return this.#service.queue(this.#objectType());
  }

  #refuse(message: string): false {
    this.#notices.displayNotice(`COMMON_VALIDATION_MESSAGES.${message}`, TOAST_MS);
    return false;
  }

  #isOnItsWay(): false {
    this.#notices.displayNotice('COMMENTS.ON_ITS_WAY', TOAST_MS);
    return false;
  }
}
