import type { Page } from 'playwright-core';
import { io } from 'socket.io-client';
import { afterAll, expect, test } from 'vitest';
import { eventually } from '../server/engine/testing/eventually.ts';
import { socketEventsEnum } from '../domain/constants/channels.ts';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import { callRoomOf, callStatusRoomOf, signalEvents } from '../domain/messaging/call-signals.ts';
import type { LoginReplyBody } from '../domain/admin/users/login.ts';
import { startApp, type WindowKind } from './app.ts';

const app = await startApp();

/** A signed-in person and what one of their devices hears. */
async function signIn(user_account: string) {
  const reply = await app.server.visitor.ask('POST', 'users?action=Login', { user_account, password: 'secret' });
  const token = reply.headers.get('token')!;
  const socket = io(app.server.address, { query: { token }, transports: ['websocket'] });
  const heard: [event: string, payload: unknown][] = [];
  socket.onAny((event: string, payload: unknown) => heard.push([event, payload]));
  const { user } = reply.body as LoginReplyBody;
  return { id: user.user_profile_id, user, token, socket, heard };
}
const owen = await signIn('ridge.office');
const maya = await signIn('ridge.member');
afterAll(() => [owen, maya].forEach(({ socket }) => socket.close()));

async function openAsMaya(kind: WindowKind): Promise<Page> {
  const { page } = await app.open(kind);
  await page.evaluate((values) => Object.entries(values).forEach(([key, value]) => localStorage.setItem(key, value)), {
    [storageKeysEnum.TOKEN]: maya.token,
    [storageKeysEnum.LOG_IN_USER_ID]: String(maya.id),
    [storageKeysEnum.LOGIN_USER_ROLE]: maya.user.user_role.lookup_name,
    [storageKeysEnum.SELECTED_ENTERPRISE]: '1',
    [storageKeysEnum.S3_URL]: app.server.address,
  });
  await page.reload();
  return page;
}

test.for([
  ['desktop', 'Answer', 'callanswered'],
  ['phone', 'Decline', 'callcanceled'],
] as const)('a call rings on a %s, and %s ends it on all devices', async ([kind, choice, status]) => {
  const page = await openAsMaya(kind);
  const room = `room-${kind}`;
  owen.socket.emit(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, callRoomOf(maya.id));
  const alert = page.getByRole('alertdialog');
  // The page receives calls only once its socket is open.
  await eventually(async () => {
    owen.socket.emit(signalEvents.CALL_SIGNAL, { data: { room } });
    await alert.waitFor({ timeout: 500 });
  });
  await expect.poll(() => alert.innerText()).toContain('Owen Pratt');
  await expect.poll(() => page.title()).toContain('Owen Pratt');
  if (kind === 'phone') await alert.getByRole('button', { name: choice }).tap();
  else {
    // Typing while it rings must not answer the call.
    await alert.and(page.locator(':focus-within')).waitFor();
    await page.keyboard.press('Enter');
    await expect.poll(() => alert.isVisible()).toBe(true);
    await page.keyboard.press('Tab');
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
  }
  await alert.waitFor({ state: 'detached' });
  await expect
    .poll(() => maya.heard)
    .toContainEqual([callStatusRoomOf(maya.id, room), { msg: { user_profile_id: maya.id, status } }]);
  await expect.poll(() => page.title()).toMatch(/^(?!.*Owen Pratt).*Tavrin$/);
});
