/*
 * Follows posts from the form to other people's feeds: who gets to see them, how they arrive live,
 * how they wait for a connection, and how the feed keeps its scroll position while things come
 * late. Pages do what is being tested, while signed-in clients write or read at the server
 * directly. Several tests hold, abort or replace replies by routes, which must be in place before
 * the reload or click that sends the request. The server is shared, so posts stay from test to
 * test and are told apart by their texts.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { configOptionNamesEnum } from '../domain/constants/config-options.ts';
import type { Post } from '../domain/social/posts/post.ts';
import { startApp } from './app.ts';

const app = await startApp();

/**
 * The text is matched anywhere in the card and without regard to case, so several cards may fit.
 * Callers that need one take the first or the last.
 */
const cardOf = (page: Page, text: string) => page.locator('app-post-card', { hasText: text });

/** Waits for the card above the posts. One that came late takes its place where nobody sees the posts move. */
async function highlighted(page: Page): Promise<void> {
  const scroll = (top: number) => page.evaluate((to) => scrollTo(0, to), top);
  // Scrolls again on each attempt, since a feed that is still short can't be scrolled as far as
  // 900.
  await expect.poll(() => scroll(900).then(() => page.locator('app-highlights h2').count())).toBe(1);
  await scroll(0);
}

async function chooseGroups(page: Page, ...names: string[]): Promise<void> {
  await page.getByRole('combobox', { name: 'Audience' }).click();
  for (const name of names) await page.getByRole('option', { name, exact: true }).click();
  // The list has to be still open after the last choice; Tab then leaves the field.
  await page.getByRole('listbox').waitFor();
  await page.keyboard.press('Tab');
}

async function write(page: Page, text: string, ...groups: string[]): Promise<void> {
  await page.getByRole('button', { name: 'New post', exact: true }).click();
  // One can write at once.
  await page.getByLabel('Text of the post').and(page.locator(':focus')).waitFor();
  // Keys go to whatever has the focus, which is why the focused field is awaited first. The post
  // is left unsent for the caller to publish.
  await page.keyboard.type(text);
  await chooseGroups(page, ...groups);
}

test('a picture for three groups arrives live, and both sides count the same', async () => {
  const [maya, arjun] = await Promise.all([
    app.openAs('ridge.member', 'desktop'),
    app.openAs('ridge.athlete', 'phone'),
  ]);
  // Arjun's feed is complete before Maya writes, so her post can't come with its first load and
  // has to arrive live.
  await cardOf(arjun.page, 'valley cup').first().waitFor();
  // The tags are part of the text and are searched for as typed, so the cards must show them as
  // characters and not as bold print.
  await write(maya.page, 'Team photo <b>day</b>', 'Basketball', 'Class of 2027', 'Science Club');
  await maya.page
    .locator('input[name=IMAGE]')
    .setInputFiles({ name: 'team.png', mimeType: 'image/png', buffer: await maya.page.screenshot() });
  // What is pressed twice is sent once.
  await maya.page.getByRole('button', { name: 'Publish' }).dblclick();

  // Locators are looked up anew at each use. `last()` takes the lowest match, so another card with
  // the same text arriving further up doesn't change which one is meant.
  const [mine, theirs] = [maya, arjun].map(({ page }) => cardOf(page, 'Team photo <b>day</b>').last());
  await expect
    .poll(() => theirs!.locator('app-post-media img').evaluate((img: HTMLImageElement) => img.naturalWidth))
    .toBe(1300);
  await theirs!.getByRole('button', { name: 'Hi-five' }).click();
  await theirs!.getByRole('button', { name: 'Share', exact: true }).click();
  await chooseGroups(arjun.page, 'Basketball');
  await arjun.page.getByRole('dialog').getByRole('button', { name: 'Share', exact: true }).dblclick();
  await theirs!.getByRole('link', { name: '1 share' }).waitFor();
  await theirs!.getByRole('button', { name: 'Comment' }).click();
  await arjun.page.locator('app-comment-composer textarea').fill('Great shot');
  await arjun.page.locator('app-comment-composer').getByRole('button', { name: 'Send' }).click();

  // Maya's page is neither reloaded nor touched: the reactions have to reach her live. One share
  // also shows that the double press on Share counted once.
  await expect.poll(() => mine!.locator('.counts a').allInnerTexts()).toEqual(['1 hi-five', '1 comment', '1 share']);
  await expect
    .poll(() => arjun.page.getByRole('tab').allInnerTexts())
    .toEqual(['Comments 1', 'Hi-fives 1', 'Shares 1']);
  const member = await app.server.signIn('ridge.member');
  // One row, although Publish was pressed twice.
  expect((await member.list('posts?type=list&search=Team photo')).rows).toHaveLength(1);
  await mine!.getByRole('button', { name: 'Options for this post' }).click();
  await maya.page.getByRole('menuitem', { name: 'Delete' }).click();
  // A second Enter deletes nothing.
  await maya.page.getByRole('button', { name: 'No', exact: true }).and(maya.page.locator(':focus')).waitFor();
  await maya.page.getByRole('button', { name: 'Yes', exact: true }).click();
  await arjun.page.getByText('This post has been removed').waitFor();
  // A slow page can still be reading the comments when the post goes.
  expect([...maya.errors, ...arjun.errors].filter((error) => !/ 404 .*postcomments/.test(error))).toEqual([]);
});

test('a post is shown to the members of its groups, while they are members; a highlight accepts an invitation', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  const arjun = await app.server.signIn('ridge.athlete');
  const options = await arjun.get<{ ID: number; NAME: string }[]>('posts?type=audience');
  // Turns group names into the form in which a post names its audience. A name that isn't among
  // the options is dropped silently, so a misspelt one would only make the audience smaller.
  const to = (...names: string[]) =>
    options.filter(({ NAME }) => names.includes(NAME)).map(({ ID }) => ({ group_id: ID }));
  const record = { post_text: 'Lost: a whistle', is_published: true, groups: to('Basketball', 'Class of 2027') };
  const { _id } = await arjun.post<Post>('posts', record);
  await cardOf(page, 'Lost: a whistle').waitFor();
  // The new audience is Basketball alone, so that losing this one membership is enough to lose the
  // post below.
  await arjun.put(`posts/${_id}`, { post_text: 'Found: a whistle', groups: to('Basketball') });
  await cardOf(page, 'Found: a whistle').waitFor();

  // The open feed follows who is let in and who has to go.
  const [coach, maya] = [await app.server.signIn('ridge.coach'), await app.server.signIn('ridge.member')];
  const [{ group_id }, [own]] = [to('Basketball')[0]!, (await maya.list('userprofiles')).rows];
  // Every change of membership goes to the same address; the action in the query tells a change of
  // status from an invitation.
  const membership = (who: typeof maya, body: object, action = 'membership') =>
    who.ask('PATCH', `groups/${group_id}?action=${action}`, body);
  const user_profile = { user_profile_id: own!._id };
  // Maya's feed stays open throughout. The card has to go without a reload, then come back once
  // she has been invited and has accepted the invitation herself.
  await membership(coach, { user_profile, currentStatus: 'is_self_rejected' });
  await cardOf(page, 'Found: a whistle').waitFor({ state: 'detached' });
  await membership(coach, { user_profile_ids: [own!._id] }, 'invite');
  await membership(maya, { currentStatus: 'is_active' });
  await cardOf(page, 'Found: a whistle').waitFor();

  await highlighted(page);
  const highlights = page.locator('app-highlights');
  const title = highlights.getByRole('heading');
  for (let shown; (shown = await title.innerText()) !== 'Open evening';) {
    await highlights.getByRole('button', { name: 'Next' }).click();
    // Waits until the title differs from the one just read. Otherwise a slow change would be read
    // as the old card, and a second press could skip past the one wanted. Two neighbours with the
    // same title would make this wait in vain.
    await title.filter({ hasNotText: shown }).waitFor();
  }
  await highlights.getByRole('button', { name: 'Accept invitation' }).click();
  await page.getByText('You have a place', { exact: true }).waitFor();
});

test('a post written without a connection waits, outlasts a reload and is sent once', async () => {
  const { page } = await app.openAs('ridge.coach', 'phone');
  // Until then it still loads what the form needs without a connection.
  await page.waitForLoadState('networkidle');
  // The groups to choose from must be stored before the connection goes, as the form is opened
  // only after that.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith('post_audience')));
  await page.context().setOffline(true);
  // Three spaces are typed here and one is expected in the saved text at the end.
  await write(page, 'Bus   leaves at nine', 'Basketball');
  await page.getByRole('button', { name: 'Publish' }).click();
  await cardOf(page, 'leaves at nine').locator('app-waiting-mark').waitFor();
  // The app itself must load again, so from here on only the sending fails.
  const sending = (url: URL) => url.pathname.endsWith('/v1/posts') && !url.search;
  // Aborts only requests to the posts address without a query, so reading the feed, which has one,
  // still works.
  await page.route(sending, (route) => route.abort());
  await page.context().setOffline(false);
  await page.reload();
  // The mark is back after a reload with sending still blocked, so the post was kept outside the
  // page's memory.
  await cardOf(page, 'leaves at nine').locator('app-waiting-mark').waitFor();
  await page.unroute(sending);
  await cardOf(page, 'leaves at nine').getByRole('button', { name: 'Hi-five' }).waitFor();
  // The waiting card and the one from the server must not both stay.
  await expect.poll(() => cardOf(page, 'leaves at nine').count()).toBe(1);
  const { rows } = await (await app.server.signIn('ridge.member')).list<Post>('posts?type=list&search=leaves at nine');
  expect(rows).toMatchObject([{ post_text: 'Bus leaves at nine', created_by: { f_name: 'Clara' } }]);
});

test('a feed that could not be read is read once the connection is back', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'groups/groups/list');
  // Covers the posts as well as the entries for the card above them, so that neither part of the
  // feed can be read at first.
  const reading = (url: URL) => url.pathname.endsWith('/v1/posts') || /Highlights/i.test(url.search);
  await page.route(reading, (route) => route.abort());
  await page.getByRole('button', { name: 'Posts', exact: true }).last().click();
  await page.getByText('This could not be loaded.').waitFor();
  await page.unroute(reading);
  // Too short for the socket to notice.
  await page.context().setOffline(true);
  await page.context().setOffline(false);
  // Nobody presses anything to try again: the return of the connection alone must bring the posts.
  await page.locator('app-post-card').first().waitFor();
  await highlighted(page);
});

test('a feed of 2,000 posts draws few of them, and keeps its place', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  const coach = await app.server.signIn('ridge.coach');
  const [real] = (await coach.list<Post>('posts?type=list&search=library now')).rows;
  // Copies one real post 2,000 times. Ids count down from 900,000, so row 1000 has 899,000, the
  // slot looked for below. Texts have 0 to 11 extra sentences and rows 0, 7, 14 and so on keep the
  // file name, which makes the cards differ in height.
  const rows = Array.from({ length: 2000 }, (_, i) => ({
    ...real!,
    _id: 900_000 - i,
    post_text: `Number ${i}. ${'More to tell. '.repeat(i % 12)}`,
    post_file_name: i % 7 ? '' : real!.post_file_name,
  }));
  // The lookahead leaves out requests with `&_id=` after the type; those still go to the server.
  await page.route(/type=feed(?!.*&_id=)/, (route) => route.fulfill({ json: { rows, hasMore: false } }));
  // The server has no such made-up post, so opening it later needs an answer of its own.
  await page.route(/v1\/posts\/899000/, (route) => route.fulfill({ json: rows[1000] }));
  const banners = Promise.withResolvers<void>();
  // Banners are held back until the place has been measured, so that their arrival can be seen to
  // move nothing.
  await page.route(/\/sponsor_banners\.json/, (route) => banners.promise.then(() => route.continue()));
  await page.reload();
  await highlighted(page);
  const slot = page.locator('[data-post="899000"]');
  await slot.waitFor();
  // The slot of post 1000 is already in the page, yet fewer than 60 cards are drawn. Posts thus
  // have a place to scroll to before they have a card.
  await expect.poll(() => page.locator('app-post-card').count()).toBeLessThan(60);
  await slot.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  await slot.getByText('Number 1000.').waitFor();
  const place = () => slot.evaluate((element) => Math.round(element.getBoundingClientRect().top));
  const before = await place();
  banners.resolve();
  await page.locator('app-sponsored-banner').first().waitFor({ state: 'attached' });
  expect(await place()).toBe(before);

  await coach.post('posts', { post_text: 'Just in', is_published: true, groups: real!.groups });
  // A new post is offered by a button instead of being put in above the reader, which would push
  // the posts down.
  await page.getByRole('button', { name: '1 new post' }).waitFor();
  expect(await place()).toBe(before);
  await slot.getByText('Number 1000.').click();
  await page.getByRole('tab', { name: /Comments/ }).waitFor();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect.poll(place).toBe(before);
});

test('posts keep their place when the card above them comes late', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  const hold = async (pattern: RegExp) => {
    const replies = Promise.withResolvers<void>();
    // A reload can drop a request while it is held, and continuing it then fails; the catch keeps
    // that from failing the test.
    await page.route(pattern, (route) => replies.promise.then(() => route.continue()).catch(() => undefined));
    return replies;
  };
  const first = page.locator('[data-post]').first();
  const place = () => first.evaluate((element) => Math.round(element.getBoundingClientRect().top));
  const card = page.locator('app-highlights h2');
  const listed = /v1\/configoptions\?.*Highlights/i;

  // Without a word of any card, no room is kept: it comes in where nobody sees the posts move.
  const entries = await hold(listed);
  await page.reload();
  await first.waitFor();
  const top = await place();
  entries.resolve();
  await page.waitForLoadState('networkidle');
  // The entries have been let go and the network is quiet, but the reader is at the top, so the
  // card must still be missing.
  expect(await card.count()).toBe(0);
  await page.evaluate(() => scrollTo(0, 900));
  await card.waitFor({ state: 'attached' });

  // The room is kept if the feed soon hears of a card, which a busy machine may not manage at once.
  const query = `configoptions?type=list&configoption_name=${configOptionNamesEnum.configHighlights}`;
  const json = await (await app.server.signIn('ridge.member')).list(query);
  // Of several routes that match, Playwright asks the one added last, so this prepared reply takes
  // over from the held one and comes without delay.
  await page.route(listed, (route) => route.fulfill({ json }));
  // Holds the records behind the cards. The feed then knows that a card will come but can't draw
  // it yet.
  const cards = await hold(/v1\/(events|polls|surveys|donateprojects)\/\d+$/);
  const afresh = () => page.reload().then(() => first.waitFor());
  // Each attempt reloads the page. A first post lower than `top` means that room was kept above
  // it, and the card must later fill that room without moving the post.
  await expect.poll(() => afresh().then(place)).toBeGreaterThan(top);
  const before = await place();
  cards.resolve();
  await card.waitFor();
  expect(await place()).toBe(before);
});

test('someone who has just entered as a guest gets news live', async () => {
  const { page } = await app.open('desktop');
  await page.getByRole('button', { name: 'Ridge', exact: true }).click();
  // The guest's feed is loaded before the post is written, so the post can only arrive as news.
  await page.locator('app-post-card').first().waitFor();
  const admin = await app.server.signIn('ridge.admin');
  const everyone = (await admin.get<{ ID: number; NAME: string }[]>('posts?type=audience')).find(
    ({ NAME }) => NAME === 'All',
  )!;
  const groups = [{ group_id: everyone.ID }];
  await admin.post('posts', { post_text: 'The gates are open', is_published: true, groups });
  await cardOf(page, 'The gates are open').waitFor();
});
