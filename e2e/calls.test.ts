/*
 * Holds calls between three browser windows that stay open through the tests, and checks them by
 * what the pages show and by the statistics of their peer connections. The first two tests cover
 * calls between the windows themselves, answered and declined. The third puts a small class in the
 * place of the conference service's script, and the last hands a push message to the service
 * worker through the browser's developer tools. Order matters, since the windows, the call logs
 * and the settings carry over from test to test.
 */
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { findWholeChromium } from '../scripts/find-chromium.ts';
import { eventually } from '../server/engine/testing/eventually.ts';
import { changeGeneralSettings } from '../server/engine/testing/general-settings.ts';
import { startApp, type AppWindow, type WindowKind } from './app.ts';

// A call is announced by a notification, which only a whole browser shows.
vi.stubEnv('CHROMIUM_PATH', findWholeChromium());
/**
 * The flags give each window a made-up camera and microphone, answer the permission prompt, and
 * let connections run between windows on one machine. The conference domain is the one that the
 * third test puts into the settings.
 */
const app = await startApp(
  { CONFERENCE_DOMAINS: 'meet.example.org', CONFERENCE_SECRET: 'shared with the conference service' },
  ['--use-fake-device-for-media-stream=fps=5', '--use-fake-ui-for-media-stream', '--allow-loopback-in-peer-connection'],
);

/**
 * How long one delivered push message may take to show before it is delivered again.
 */
const SHOWN_MS = 10_000;
/**
 * Runs as text inside the page and swaps the constructor for one that keeps a list of its
 * connections. It has to be in place before a call begins, and a page load takes it away again.
 */
const WATCH_CONNECTIONS = `
  globalThis.connections = [];
  globalThis.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(...given) { super(...given); connections.push(this); }
  }`;
/** For each open connection, whether both pictures and sound have come in. */
const RECEIVED = `Promise.all(connections.filter((one) => one.signalingState !== 'closed').map(async (one) => {
  const streams = [...(await one.getStats()).values()].filter(({ type }) => type === 'inbound-rtp');
  return streams.some((each) => each.framesDecoded > 2) && streams.some((each) => each.totalAudioEnergy > 0);
}))`;

/**
 * Returns once the page is drawn, its connections are watched and the account can be reached, so
 * that a call may follow at once.
 */
async function openAs(account: string, kind: WindowKind): Promise<AppWindow> {
  const opened = await app.openAs(account, kind, 'callrecords/list');
  await opened.page.getByRole('heading', { level: 1 }).waitFor();
  await opened.page.evaluate(WATCH_CONNECTIONS);
  await opened.isReachable();
  return opened;
}
const windows = await Promise.all([
  openAs('ridge.coach', 'desktop'),
  openAs('ridge.member', 'phone'),
  openAs('ridge.athlete', 'desktop'),
]);
const [coach, maya, athlete] = windows.map(({ page }) => page) as [Page, Page, Page];

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();
/**
 * Compares the full list: with two others it must be exactly [true, true]. A missing connection,
 * one too many, or one without picture or sound keeps the poll going until it fails.
 */
const receivesFrom = (page: Page, others: number) =>
  expect.poll(() => page.evaluate(RECEIVED)).toEqual(Array.from({ length: others }, () => true));
async function hangUp(page: Page): Promise<void> {
  await press(page, 'Hang up');
  await page.waitForURL('**/callrecords/list');
}
const newestRow = (page: Page) => page.locator('tbody tr').first();

test('two see and hear each other, a third is invited, and the log keeps the call', async () => {
  await newestRow(coach).getByRole('button', { name: 'Call again' }).click();
  await coach.getByRole('status').getByText('Ringing…').waitFor();
  await press(maya, 'Answer');
  for (const page of [coach, maya]) await receivesFrom(page, 1);
  // A video can be on the page and yet stand still, so both of hers are asked whether they play.
  await expect
    .poll(() => maya.evaluate(`[...document.querySelectorAll('video')].map((one) => !one.paused)`))
    .toEqual([true, true]);

  await press(coach, 'Invite');
  await coach.getByRole('dialog').getByRole('button', { name: 'Arjun Nair' }).click();
  await press(coach, 'Add');
  await press(athlete, 'Answer');
  // Each of the three holds a connection to both others, hence two apiece.
  for (const page of [coach, maya, athlete]) await receivesFrom(page, 2);

  await press(maya, 'Mute');
  await coach.getByRole('group', { name: /^Maya/ }).getByRole('img', { name: 'Muted' }).waitFor();
  await press(athlete, 'People in the call');
  await expect.poll(() => athlete.getByRole('dialog').getByText('Call joined:').count()).toBe(3);
  await press(athlete, 'Close');

  // The notice is awaited from before she hangs up, so it is seen even if it stays only briefly.
  await Promise.all([coach.getByText('Maya Fernandes Disconnected').waitFor(), hangUp(maya)]);
  // The call goes on between the other two, so her log offers a way back in.
  await maya.getByRole('button', { name: 'Join' }).waitFor();
  // Closed connections are left out of the count, which leaves the coach with the one to the
  // athlete.
  await receivesFrom(coach, 1);
  await hangUp(athlete);
  await hangUp(coach);
  await newestRow(coach).getByText('Ended').waitFor();
  expect(windows.flatMap(({ errors }) => errors)).toEqual([]);
});

test('a group call that everybody declines ends, and counts as missed until it is seen', async () => {
  // Away from the call logs, which would show the missed call at once; a reload would drop the socket.
  await athlete.evaluate(
    `history.pushState(null, '', '/changepassword'); dispatchEvent(new PopStateEvent('popstate'))`,
  );
  const [team] = (await (await app.server.signIn('ridge.coach')).list('groups?type=list&search=Basketball')).rows;
  // This page load ends the watching of the coach's connections, so `receivesFrom` can't be used
  // on this window from here on.
  await coach.goto(new URL(`groups/groups/${team!._id}/groupcallinvite`, app.server.address).href);
  await coach.getByRole('checkbox', { name: 'Arjun Nair' }).check();
  await press(coach, 'Call');
  await athlete.getByRole('alertdialog').getByText('Basketball').waitFor();
  await press(athlete, 'Decline');
  await coach.getByText('declined the call').waitFor();
  await newestRow(coach).getByText('Not answered').waitFor();

  const badge = athlete.getByRole('button', { name: 'Missed calls: 1' });
  await badge.click();
  await athlete.waitForURL('**/missed_calls');
  await newestRow(athlete).getByText('Basketball').waitFor();
  // Opening the list counts as having seen the call, and the badge goes without a reload.
  await badge.waitFor({ state: 'detached' });

  // The open log follows.
  const missedCalls = await athlete.locator('tbody tr').count();
  await newestRow(coach).getByRole('button', { name: 'Call again' }).click();
  await press(athlete, 'Decline');
  // The athlete's page isn't loaded again in between, so the added row has to arrive by itself.
  await expect.poll(() => athlete.locator('tbody tr').count()).toBe(missedCalls + 1);
});

test("the enterprise's conference service holds the call when one is named", async () => {
  await changeGeneralSettings(await app.server.signIn('ridge.admin'), { jitsi_domain_url: 'meet.example.org' });
  // Keeps what it was given in `meeting`, where the test can read it, and the listeners by event
  // name, so that the test can set them off.
  const body = `globalThis.JitsiMeetExternalAPI = class {
    listeners = {};
    constructor(domain, { roomName, jwt }) { globalThis.meeting = Object.assign(this, { domain, roomName, jwt }); }
    addListener(event, listener) { this.listeners[event] = listener; }
    getParticipantsInfo() { return []; }
    getNumberOfParticipants() { return 1; }
    dispose() { this.isDisposed = true; }
  }`;
  // Set up before the page is opened, because the page asks for the script while it starts the
  // call.
  await coach.route('https://meet.example.org/external_api.js', (route) => route.fulfill({ body }));
  await coach.goto(new URL('call/team sync', app.server.address).href);
  await coach.getByText('Nobody else is here yet').waitFor();
  // The room "team sync" from the address becomes "team-sync". A JWT begins with "ey", which is
  // how the opening `{"` of its header looks in base64.
  await expect
    .poll(() => coach.evaluate('meeting'))
    .toMatchObject({
      domain: 'meet.example.org',
      roomName: 'team-sync',
      jwt: expect.stringMatching(/^ey/),
    });
  // Plays the service's report that the user has left; the app must then return to the log and
  // dispose of the meeting.
  await coach.evaluate('meeting.listeners.videoConferenceLeft()');
  await coach.waitForURL('**/callrecords/list');
  await expect.poll(() => coach.evaluate('meeting.isDisposed')).toBe(true);
});

test('the push worker shows a group call', async () => {
  const { origin } = new URL(app.server.address);
  await coach.context().grantPermissions(['notifications'], { origin });
  const devtools = await coach.context().newCDPSession(coach);
  let registrationId = '';
  // Listens before the domain is enabled, as that is when known registrations are reported. An
  // update with an empty list keeps the id found earlier.
  devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
    registrationId = registrations[0]?.registrationId ?? registrationId;
  });
  await devtools.send('ServiceWorker.enable');
  await coach.reload();
  // A push needs an active worker to receive it, and the delivery below needs the registration's
  // id as well.
  await coach.waitForFunction(`navigator.serviceWorker.ready.then(({ active }) => !!active)`);
  await expect.poll(() => registrationId).not.toBe('');

  const data = { groupId: 12, roomnumber: 'k3Tz', message: 'Clara invited you' };
  // The worker gets the fields wrapped in an outer `data`; the notification must carry the inner
  // object unchanged, and its title ends in the group's id, 12.
  const message = { origin, registrationId, data: JSON.stringify({ data }) };
  const shown = `navigator.serviceWorker.ready.then((worker) => worker.getNotifications())
    .then((all) => all.map(({ title, data }) => ({ title, data })))`;
  // The browser sometimes drops a message that its tools deliver. Each takes the place of the one before.
  await eventually(async () => {
    await devtools.send('ServiceWorker.deliverPushMessage', message);
    const notification = { title: 'Tavrin Suite - Group Call - 12', data };
    await expect.poll(() => coach.evaluate(shown), { timeout: SHOWN_MS }).toEqual([notification]);
  });
});
