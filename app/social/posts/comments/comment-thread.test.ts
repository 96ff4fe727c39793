/*
 * Checks how CommentThread copes with a lost connection, with comments that come and go between
 * reads, and with the rights of different people. The thread, its lists and the comment cache are
 * real; CommentService is a fake that answers from `onServer` and fails while `isOffline` is set.
 * A test usually fills `onServer`, calls `open`, changes one of the two variables and looks at the
 * thread again. `offered` holds what the action sheet or a notice would have shown.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import type { PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { ActionSheet, type SheetEntry } from '../../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../../core/logger.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import type { QueryPart } from '../../../core/rest/query-text.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { PageCacheSettings } from '../../../core/sync/page-cache-settings.ts';
import { CommentService } from './comment-service.ts';
import { CommentThread, type Commented } from './comment-thread.ts';

// Keeps the sheet's real component from being loaded; the ActionSheet service is replaced by a
// provider further down.
vi.mock('../../../core/dialogs/action-sheet.component.ts', () => ({}));

const [ME, OTHER, POST] = [1, 2, 100];
/**
 * Failures reach the thread as JSON text; status 0 stands for a request that got no answer.
 */
const OFFLINE = JSON.stringify({ status: 0 });
/**
 * `more` is spread last, so it can replace the defaults, such as the post that a comment belongs
 * to.
 */
const by = (author: number, _id: number, more: Partial<PostComment> = {}) =>
  ({ _id, post_id: POST, created_by: { _id: author }, commentLikes: [], ...more }) as PostComment;

let onServer: PostComment[];
let isOffline: boolean;
let offered: string[];
let thread: CommentThread;

/**
 * A timer fires after the promise callbacks that are already queued, which lets the fake service's
 * answers come through first.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));
const ids = () => thread.comments.rows().map(({ _id }) => _id);
/**
 * Looks at `isOffline` when called, so a test can cut the connection halfway.
 */
const answer = async () => (isOffline ? Promise.reject(OFFLINE) : undefined);

async function open(id = POST, author = OTHER) {
  thread.show('POST', id, { enterprise: { enterprise_id: 1 }, created_by: { _id: author } } as Commented);
  await settle();
}

beforeEach(() => {
  [onServer, isOffline, offered] = [[], false, []];
  // Makes ME the signed-in user, before the thread is created at the end of this setup.
  localStorage.setItem(storageKeysEnum.USER, JSON.stringify({ user_profile_id: ME }));
  const queue = { waiting: signal([]), sent: new Subject() };
  const service = {
    queue: () => queue,
    likeComment: answer,
    deleteComment: answer,
    // `skip` is a page number that starts at 1: with a limit of 10, page 1 gives rows 0 to 9 and
    // page 2 rows 10 to 19.
    async list(query: QueryPart[]) {
      await answer();
      const { post_id, skip, limit } = Object.fromEntries(query) as { post_id: number; skip: number; limit: number };
      const all = onServer.filter((row) => row.post_id === post_id);
      return { rows: all.slice((skip - 1) * limit, skip * limit), totalCount: all.length, commentsCount: all.length };
    },
  };
  // Keeps the part of each entry's text after its last underscore, so a key that ends in `_DELETE`
  // is recorded as `DELETE`.
  const present = (entries: SheetEntry[]) => (offered = entries.map(({ text }) => text.split('_').at(-1)!));
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      CommentThread,
      { provide: CommentService, useValue: service },
      { provide: ActionSheet, useValue: { present } },
      { provide: UiUtilsService, useValue: { displayNotice: () => (offered = ['refusal']) } },
      { provide: Dialogs, useValue: {} },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: AuthService, useValue: {} },
      { provide: Refusals, useValue: { explain: () => 'offline', show: () => undefined } },
      { provide: RightsService, useValue: { validateAccess: () => false } },
      { provide: LoggerService, useValue: { setLoggerError: () => undefined } },
      { provide: PageCacheSettings, useValue: { getCacheSettings: async () => ({}) } },
    ],
  });
  thread = TestBed.inject(CommentThread);
});

// Comments of all records share one cache entry, so posts 100 and 200 are both in it when the
// connection goes. Post 300 was never read and must show nothing; post 100 must show comment 2
// alone.
test('without a connection a record shows its own cached comments, and never those of another', async () => {
  onServer = [by(OTHER, 2), by(OTHER, 1, { post_id: 200 })];
  await open();
  await open(200);
  isOffline = true;
  await open(300);
  expect([ids(), thread.comments.status()]).toEqual([[], 'failed']);
  await open();
  expect(ids()).toEqual([2]);
});

// Both calls of `show` name the same post and differ only in `is_left`, so comparing ids alone
// wouldn't notice that a new read is due.
test('an author who is taken back into the group reads what was said meanwhile', async () => {
  const own = { enterprise: { enterprise_id: 1 }, created_by: { _id: ME }, count_comments: 1 } as Commented;
  thread.show('POST', POST, { ...own, is_left: true });
  await settle();
  onServer = [by(OTHER, 2)];
  thread.show('POST', POST, own);
  await settle();
  expect(ids()).toEqual([2]);
});

// The first check comes before the fake has answered, so it sees the like that was applied in
// advance; the later ones see it undone.
test('a failed like flips back, and a failed delete keeps the comment and the count', async () => {
  onServer = [by(OTHER, 2), by(ME, 1)];
  await open();
  isOffline = true;
  thread.comlike(thread.comments.rows()[0]!);
  expect(thread.comments.rows()[0]).toMatchObject({ isCommentLiked: true, commentLikes: [{}] });
  await thread.remove(thread.commentRows()[1]!);
  await settle();
  expect(thread.comments.rows()[0]).toMatchObject({ isCommentLiked: false, commentLikes: [] });
  expect([ids(), thread.count(), thread.error()]).toEqual([[2, 1], 2, 'offline']);
});

// Comments 27 and 26 arrive and 25 goes, which leaves 26 on the server. With pages of ten, `more`
// reads the first 20 and then the first 30, always from the start, so nothing is missed at a
// page's edge. The bound of five ends the loop even if `hasMore` stays true.
test('paging neither skips nor repeats when comments come and go in between', async () => {
  onServer = Array.from({ length: 25 }, (_, i) => by(OTHER, 25 - i));
  await open();
  onServer = [by(OTHER, 27), by(OTHER, 26), ...onServer.slice(1)];
  for (let pages = 0; pages < 5 && thread.comments.hasMore(); pages++) await thread.comments.more().then(settle);
  expect(ids()).toEqual(onServer.map(({ _id }) => _id));
});

// The places are collected while each comment is being edited, since `placeOf('edit')` goes by
// `editing`. Then comment 1 disappears from the server. The draft for comment 2 can be taken once,
// and the second attempt gives undefined.
test('an edit that is left waits for its comment; once that is deleted, it goes to the box for new ones', async () => {
  onServer = [by(ME, 2), by(ME, 1)];
  await open();
  const [kept, deleted] = thread.commentRows().map(({ key }) => {
    thread.editing.set(key);
    return thread.placeOf('edit');
  });
  onServer = onServer.slice(0, 1);
  thread.refresh();
  await settle();
  thread.leave(kept!, 'Later');
  expect([thread.leftOver(), thread.takeDraft(kept!), thread.takeDraft(kept!)]).toEqual(['', 'Later', undefined]);
  thread.leave(deleted!, 'Long text');
  expect([thread.leftOver(), thread.error()]).toEqual(['Long text', 'COMMENTS.GONE']);
});

// The columns are a label, the authors of the reply, the comment and the post, and the options
// expected. ME moves from one author's place to the next; in the last row it has none, so a notice
// appears in place of the sheet.
test.for([
  ['its author', ME, OTHER, OTHER, ['EDIT', 'DELETE']],
  ['the author of the comment above', OTHER, ME, OTHER, ['DELETE']],
  ['the author of the post', OTHER, OTHER, ME, ['DELETE']],
  ['anybody else', OTHER, OTHER, OTHER, ['refusal']],
] as const)('the options of a reply for %s', async ([, ofReply, ofComment, ofPost, options]) => {
  // The reply comes nested in its comment, which lets `latestReplies` find it without opening the
  // list of replies.
  onServer = [by(ofComment, 1, { replyComment: [by(ofReply, 2, { parent_comment_id: 1 })] })];
  await open(POST, ofPost);
  await thread.commentOptions(thread.latestReplies(onServer[0]!)[0]!);
  expect(offered).toEqual(options);
});
