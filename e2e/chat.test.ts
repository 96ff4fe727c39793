/*
 * Lets a coach and a member write to each other from two open windows and checks in each what the
 * other has done. Both windows serve the whole run, so every test starts from the conversation,
 * and with the messages, that the one before left open. Lost connections and failing requests are
 * brought about in the member's browser, while the long conversation is filled through the API,
 * which is quicker than typing.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Conversation } from '../domain/messaging/chat/conversation.ts';
import type { Visitor } from '../server/engine/testing/visitor.ts';
import { startApp } from './app.ts';

const app = await startApp();
const coach = await app.openAs('ridge.coach', 'desktop', 'messages/messages/list');
const maya = await app.openAs('ridge.member', 'phone', 'messages/chatsummary');

const box = (page: Page) => page.getByRole('textbox', { name: 'Write a message' });
/**
 * Matches any part of a message's text. The words have to fit a single bubble, because Playwright
 * refuses to click when a locator finds several.
 */
const bubble = (page: Page, text: string) =>
  page.locator('app-message-bubble').filter({ has: page.locator('.text', { hasText: text }) });
const open = (page: Page, name: string) => page.locator('app-conversation-line', { hasText: name }).first().click();
async function write(page: Page, text: string): Promise<void> {
  await box(page).fill(text);
  await box(page).press('Enter');
}
/**
 * Waits until the sheet has gone, since it would lie over whatever is clicked next.
 */
async function choose(page: Page, text: string, action: string): Promise<void> {
  await bubble(page, text).getByRole('button', { name: 'Message options' }).click();
  await page.getByRole('dialog').getByText(action, { exact: true }).click();
  await page.locator('mat-bottom-sheet-container').waitFor({ state: 'detached' });
}

test('two people write, read, answer, edit and delete, and each sees it happen', async () => {
  await open(coach.page, 'Maya');
  // The tags are there to be shown as typed: Maya's list is searched for them letter by letter.
  await write(coach.page, 'Training moves to five <b>sharp</b>');
  await bubble(coach.page, 'five').getByRole('img', { name: 'Delivered' }).waitFor();
  // The count is two after one new message, so another was waiting already.
  await maya.page
    .locator('app-conversation-line', { hasText: 'five <b>sharp</b>' })
    .getByRole('img', { name: 'Unread messages: 2' })
    .waitFor();
  await open(maya.page, 'Clara');
  await bubble(coach.page, 'five').getByRole('img', { name: 'Read' }).waitFor();

  // A long press opens the menu, and lifting the finger chooses nothing in it.
  const touch = await maya.page.context().newCDPSession(maya.page);
  // The finger goes down 8 pixels inside the corner of the text, and no touch end is sent until
  // the menu has opened.
  const { x, y } = (await bubble(maya.page, 'five').locator('.text').boundingBox())!;
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 8, y: y + 8 }] });
  const reply = maya.page.getByRole('dialog').getByText('Reply', { exact: true });
  // A trial click waits until the entry could be clicked but doesn't click it, so the menu is
  // known to be open while the finger is still down.
  await reply.click({ trial: true });
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  // Works only if the menu is still open, which shows that lifting the finger neither chose an
  // entry nor closed it.
  await reply.click();
  await maya.page.getByRole('img', { name: 'Reply' }).waitFor();
  await maya.page.locator('#profileimg').setInputFiles('app/assets/img/image_placeholder.jpg');
  // The picture has to be in the cropper before the text is written, because Enter sends the
  // message.
  await maya.page.locator('image-cropper .ngx-ic-cropper').waitFor();
  await write(maya.page, 'Here is the note');
  const picture = bubble(coach.page, 'the note').locator('.picture img');
  // The width stays 0 until the image has been loaded and decoded, so a broken picture fails here.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);

  await choose(coach.page, 'five', 'Edit');
  await write(coach.page, 'Training moves to six');
  // Maya's answer quotes the edited message, and the quote must change along with it.
  await bubble(maya.page, 'the note').locator('app-message-quote', { hasText: 'six' }).waitFor();
  await choose(coach.page, 'six', 'Delete');
  await coach.page.getByRole('button', { name: 'Yes', exact: true }).click();
  // Two places show it: the deleted message itself and the quote in her answer.
  await expect.poll(() => maya.page.getByText('This message was deleted').count()).toBe(2);
  expect([...coach.errors, ...maya.errors]).toEqual([]);
});

test('what is written offline arrives once and in order, and what was missed is there afterwards', async () => {
  await maya.page.context().setOffline(true);
  for (const text of ['Offline one', 'Offline two', 'Offline three']) await write(maya.page, text);
  await bubble(maya.page, 'Offline three').getByRole('img', { name: 'Waiting for a connection' }).waitFor();
  await write(coach.page, 'Are you there?');
  // Any of the three states means that the server has the message. It is thus stored before Maya
  // is back, which settles the order expected below.
  await bubble(coach.page, 'Are you there?')
    .getByRole('img', { name: /Sent|Delivered|Read/ })
    .waitFor();
  await maya.page.context().setOffline(false);
  for (const { page } of [coach, maya])
    await expect
      .poll(async () => (await page.locator('app-message-bubble .text').allInnerTexts()).slice(-4))
      .toEqual(['Are you there?', 'Offline one', 'Offline two', 'Offline three']);

  // An unfinished message outlasts a reload.
  await box(maya.page).fill('See you');
  await maya.page.reload();
  await expect.poll(() => box(maya.page).innerText()).toContain('See you');
  // Emptied so that the draft doesn't turn up in the tests that follow.
  await box(maya.page).fill('');
});

test('a conversation that could not be read is there with the next message', async () => {
  const away = '**/api/v1/conversations?*';
  // Set before the reload, so that the first reading of the conversation already fails.
  await maya.page.route(away, (route) => route.fulfill({ status: 503, json: {} }));
  await maya.page.reload();
  await maya.isReachable();
  await maya.page.getByText('The messages could not be loaded.').waitFor();
  // Lifted before the coach writes, as the new message is what should make the page read the
  // conversation again.
  await maya.page.unroute(away);
  await write(coach.page, 'All well again');
  await bubble(maya.page, 'All well again').waitFor();
});

test('a message that is refused says why', async () => {
  const refusal = { status: 400, json: { statusCode: 400, message: 'The disk is full' } };
  // Refuses one request and then lets later ones through.
  await maya.page.route('**/conversationmessages', (route) => route.fulfill(refusal), { times: 1 });
  await write(maya.page, 'Never mind');
  await bubble(maya.page, 'Never mind').getByText('Not sent: The disk is full.').waitFor();
  await maya.page.getByRole('button', { name: 'Discard' }).click();
});

test('a member is tagged in a group, and forwards the message', async () => {
  // Maya leaves the open conversation, so that the mention is counted in her list.
  await maya.page.getByRole('button', { name: 'Back' }).click();
  await open(coach.page, 'Basketball');
  await coach.page.getByRole('heading', { name: 'Basketball' }).waitFor();
  await box(coach.page).pressSequentially('Captain is @may');
  await coach.page.getByRole('option', { name: 'Maya' }).click();
  await coach.page.keyboard.type('today\n');
  await maya.page.getByRole('img', { name: 'Mentions of you: 2' }).click();
  await expect.poll(() => bubble(maya.page, 'Captain is @Maya today').locator('.boldfont').innerText()).toBe('@Maya');

  await choose(maya.page, 'Captain', 'Forward');
  await maya.page.getByRole('button', { name: 'Forward' }).click();
  await maya.page.getByRole('checkbox', { name: 'Clara' }).check();
  await maya.page.getByRole('dialog').getByRole('button', { name: 'Forward' }).click();
  // The `s` flag lets the dot run across line breaks between the names and the message.
  await coach.page.locator('app-conversation-line', { hasText: /, Maya.*Captain is/s }).waitFor();
  await choose(coach.page, 'Captain', 'Message details');
  await coach.page.getByRole('heading', { name: 'Read by (1)' }).waitFor();
});

test('a long conversation opens at the first new message, and the reader stays there while older ones load', async () => {
  const [arjun, member] = await Promise.all([app.server.signIn('ridge.athlete'), app.server.signIn('ridge.member')]);
  // Asks anew at each call, because the unread count changes while the test runs.
  const team = async () =>
    (await member.list<Conversation>('conversations?type=mine')).rows.find(
      ({ group }) => group?.group_name === 'Basketball',
    )!;
  const { message_room } = await team();
  // Each message is awaited before the next is sent, so the numbers follow the order in the
  // conversation.
  const send = async (from: Visitor, words: string, count = 1) => {
    for (let i = 1; i <= count; i++)
      await from.post(
        'conversationmessages',
        from.form(['messageData', { message_room, message_text: `${words} ${i}` }]),
      );
  };
  await send(arjun, 'Read', 45);
  // Maya's window still has the group open and reads along. Leaving before the count is 0 would
  // put the first new message too early.
  await expect.poll(async () => (await team()).conversation_summary.unread_count).toBe(0);
  await maya.page.goto(new URL('messages/chatsummary', app.server.address).href);
  // Her own message lies between the read ones and the new ones, and the separator must come after
  // it.
  await send(member, 'Own');
  await send(arjun, 'New', 45);

  await open(maya.page, 'Basketball');
  // This one is 35 places before the last read message. It needs to be attached, not visible, as
  // it lies far above the view.
  await bubble(maya.page, 'Read 10').waitFor({ state: 'attached' });
  const separator = maya.page.getByText('New messages', { exact: true });
  // Measured after the older messages have come in: had they pushed the text down, the separator
  // would be below the window's lower edge.
  expect((await separator.boundingBox())!.y).toBeLessThan(maya.page.viewportSize()!.height);
  await expect.poll(() => separator.evaluate((one) => one.nextElementSibling!.textContent)).toContain('New 1');
});
