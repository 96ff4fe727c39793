import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { PostComment } from '../domain/social/posts/comments/comment.ts';
import { startApp } from './app.ts';

const app = await startApp();
const api = await app.server.signIn('ridge.coach');
const postId = async (words: string) => (await api.list(`posts?type=list&search=${words}`)).rows[0]!._id;
const comment = (page: Page, text: string) => page.locator('app-comment-row').filter({ hasText: text }).last();

/** How many entries the browser keeps in the outbox. */
const countStored = () =>
  new Promise<number>((resolve) => {
    const opening = indexedDB.open('outbox');
    opening.onsuccess = () => {
      const counting = opening.result.transaction('entries').objectStore('entries').count();
      counting.onsuccess = () => resolve(counting.result);
    };
  });

async function write(page: Page, box: string, text: string, button = 'Send comment') {
  await page.getByRole('textbox', { name: box }).fill(text);
  await page.getByRole('button', { name: button }).click();
}
async function choose(page: Page, text: string, option: string) {
  await comment(page, text).getByRole('button', { name: 'Options of this comment' }).first().click();
  await page.getByRole('dialog').getByText(option).click();
}

test('two people comment, like, reply, edit and delete, and each sees the other without a reload', async () => {
  const path = `/posts/${await postId('small gym')}/view`;
  const [{ page: member, errors }, { page: coach }] = await Promise.all([
    app.openAs('ridge.member', 'phone', path),
    app.openAs('ridge.coach', 'desktop', path),
  ]);
  await comment(coach, 'five minutes late').waitFor();
  await write(member, 'Write a comment', '  ');
  await member.getByText('Write a comment first.').waitFor();
  await write(member, 'Write a comment', 'Do we need indoor shoos?');

  await comment(coach, 'shoos').getByRole('button', { name: 'Like' }).click();
  await comment(coach, 'shoos').getByRole('button', { name: 'Like 1', pressed: true }).waitFor();
  await comment(member, 'shoos').getByRole('button', { name: 'Like 1', pressed: false }).waitFor();
  await comment(coach, 'shoos').getByRole('button', { name: 'Reply' }).click();
  await coach.getByRole('textbox', { name: /^Reply to/ }).fill('Yes, with light soles.');
  await coach.keyboard.press('Enter');
  await comment(member, 'light soles').waitFor();
  await member.getByRole('tab', { name: 'Comments 3' }).waitFor();

  await choose(member, 'shoos', 'Edit');
  await write(member, 'Edit comment', 'Do we need indoor shoes?', 'Save comment');
  await comment(member, 'indoor shoes').waitFor();
  await comment(coach, 'indoor shoes').waitFor();
  await choose(member, 'indoor shoes', 'Delete');
  await member.getByRole('button', { name: 'Yes', exact: true }).click();
  await coach.getByRole('tab', { name: 'Comments 1' }).waitFor();
  await expect
    .poll(() => coach.locator('app-comment-row').allTextContents())
    .toEqual([expect.stringContaining('five minutes late')]);
  expect(errors).toEqual([]);
});

test('comments written offline wait over a restart of the app, and arrive once, in order, with their picture', async () => {
  const id = await postId('lights on');
  const { page } = await app.openAs('ridge.member', 'phone', `/posts/${id}/view/true`);
  const context = page.context();
  await page.getByRole('main').getByText('No comments yet').waitFor();
  const buffer = await page.screenshot();
  await context.setOffline(true);
  await page
    .locator('app-comments input[type=file]')
    .setInputFiles({ name: 'shelf.png', mimeType: 'image/png', buffer });
  await write(page, 'Write a comment', 'First');
  await comment(page, 'First').getByText('Waiting for a connection').waitFor();
  await write(page, 'Write a comment', 'Second');
  await comment(page, 'Second').waitFor();
  // A comment shows at once, and is stored just after.
  await expect.poll(() => page.evaluate(countStored)).toBe(2);
  await page.close();

  await context.setOffline(false);
  const again = await context.newPage();
  await again.goto(new URL('/posts/posts/list', app.server.address).href);
  const stored = async () => (await api.list<PostComment>(`postcomments?type=list&post_id=${id}`)).rows;
  await expect
    .poll(stored)
    .toMatchObject([
      { post_comment: 'Second' },
      { post_comment: 'First', comment_file_name: expect.stringMatching(/\.jpe?g$/) },
    ]);
});

test('a reported post reaches the moderator, who blocks it', async () => {
  const id = await postId('telescope');
  const { page } = await app.openAs('ridge.member', 'desktop', `/posts/${id}/view`);
  await page.getByRole('button', { name: 'Options for this post' }).click();
  await page.getByRole('menuitem', { name: 'Report' }).click();
  const report = page.getByRole('dialog').getByRole('button', { name: 'Report' });
  await report.click();
  await page.getByText('Choose a reason.').waitFor();
  await page.getByRole('radio', { name: 'Spam' }).check();
  await report.click();
  await page.getByText('Your report has been sent.').waitFor();

  const { page: admin } = await app.openAs('ridge.admin', 'phone', '/flaggedposts/flaggedposts/list');
  await admin.getByText('Grace Liu').click();
  await admin.getByText('Spam').waitFor();
  await admin.getByRole('button', { name: 'Block the post' }).click();
  await admin.getByRole('button', { name: /^Grace Liu .* Blocked All · Text$/ }).waitFor();
  await page.locator('app-post-card').waitFor({ state: 'detached' });
});
