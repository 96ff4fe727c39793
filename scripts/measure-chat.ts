import { chromium, type Page } from 'playwright-core';
import { chatMessage, type ChatMessage } from '../domain/messaging/chat/chat-message.ts';
import { conversation, lastMessageOf, type Conversation } from '../domain/messaging/chat/conversation.ts';
import { signIn } from '../e2e/sign-in.ts';
import type { Database } from '../server/engine/database/database.ts';
import { Records } from '../server/engine/records/records.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';
import { findChromium } from './find-chromium.ts';

export const MESSAGES = 50_000;
const AT_ONCE = 5_000;
const FIRST_ID = 2_000_000;
const SENDS = 15;
/** More than the REST layer's limit on writes asks for, read receipts included. */
const PAUSE_MS = 600;
const [SENDER, READER] = ['ridge.coach', 'ridge.member'];

/** Writes the message of which `fillRoom` makes copies. */
export async function startRoom(address: string): Promise<ChatMessage> {
  const sender = await new Visitor(address).signIn(SENDER, 'secret');
  const { rows } = await sender.list<Conversation>('conversations?type=mine');
  const { message_room } = rows.find(({ group }) => !group)!;
  return sender.post<ChatMessage>(chatMessage.path, { message_room, message_text: 'Training is at five today.' });
}

export function fillRoom(database: Database, first: ChatMessage): Promise<void> {
  return database.transaction(async (tx) => {
    const records = new Records(tx, new Date(), undefined, () => undefined);
    const copy = (i: number): ChatMessage => ({
      ...first,
      _id: FIRST_ID + i,
      previousMessageId: i ? FIRST_ID + i - 1 : first._id,
      message_number: first.message_number + i + 1,
      offline_msg_id: `copy${i}`,
    });
    for (let next = 0; next < MESSAGES; next += AT_ONCE)
      await records.insertAll(
        chatMessage,
        Array.from({ length: AT_ONCE }, (_, i) => copy(next + i)),
      );
    const last = copy(MESSAGES - 1);
    await records.update(conversation, first.conversation.conversation_id, {
      ...lastMessageOf(last),
      message_count: last.message_number,
    });
    await tx.query(`select setval('record_ids', $1)::int`, [last._id]);
  });
}

/** The two requests with which the app opens the room. */
export async function roomOpener(address: string, { message_room, created_by }: ChatMessage) {
  const reader = await new Visitor(address).signIn(READER, 'secret');
  return () =>
    Promise.all([
      reader.get(`conversations?type=with&kind=USER&with=${created_by!._id}`),
      reader.get(`${chatMessage.path}?type=room&message_room=${message_room}`),
    ]);
}

/** Both pages read the same clock. */
async function sendOne(from: Page, to: Page, text: string): Promise<number> {
  const box = from.getByRole('textbox', { name: 'Write a message' });
  await box.fill(text);
  await from.waitForTimeout(PAUSE_MS);
  const shown = to.evaluate(
    (wanted) =>
      new Promise<number>((resolve) => {
        const area = document.querySelector('[role=log]')!;
        const watch = new MutationObserver(() => {
          if (!area.textContent.includes(wanted)) return;
          watch.disconnect();
          requestAnimationFrame(() => resolve(Date.now()));
        });
        watch.observe(area, { childList: true, subtree: true });
      }),
    text,
  );
  const sent = await box.evaluate((element) => {
    const start = Date.now();
    element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    return start;
  });
  return (await shown) - sent;
}

/** From the key press to the frame that shows the message to the other person: the median in milliseconds. */
export async function measureDelivery(
  address: string,
  { user1_id, user2_id, created_by }: ChatMessage,
): Promise<number> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--disable-background-networking'] });
  const enter = async (account: string, friendId: number) => {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.goto(new URL('login', address).href);
    await signIn(page, account);
    await page.goto(new URL(`messages/messages/list/${friendId}`, address).href);
    await page.locator('app-message-bubble').first().waitFor();
    return page;
  };
  try {
    const from = await enter(SENDER, created_by!._id === user1_id ? user2_id! : user1_id!);
    const to = await enter(READER, created_by!._id);
    const times: number[] = [];
    for (let i = 0; i < SENDS; i++) times.push(await sendOne(from, to, `Message ${i}.`));
    return times.sort((a, b) => a - b)[Math.floor(SENDS / 2)]!;
  } finally {
    await browser.close();
  }
}
