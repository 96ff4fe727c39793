import { expect, test } from 'vitest';
import { startApp } from './app.ts';
import { signIn } from './sign-in.ts';

const app = await startApp();

test.for(['phone', 'desktop'] as const)('a member opens the home page on a %s and reads a page', async (kind) => {
  const { page, errors } = await app.openAs('ridge.member', kind, 'home/home');
  await page.getByRole('heading', { name: 'Welcome to Ridge School' }).waitFor();
  await expect
    .poll(() => page.getByRole('link', { name: '+91 8055550112' }).getAttribute('href'))
    .toBe('tel:+91 8055550112');

  await page.getByRole('link', { name: 'Sports and teams' }).click();
  await page.getByRole('heading', { level: 1, name: /Sports and teams/ }).waitFor();
  const block = page.getByRole('button', { name: 'Training times' });
  await block.waitFor();
  expect(await page.getByText('Football: Monday').count()).toBe(0);
  await block.press('Enter');
  await page.getByText('Football: Monday').waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('heading', { name: 'Welcome to Ridge School' }).waitFor();
  expect(errors).toEqual([]);
});

test('what is on: pictures, posts and events, also when one of them fails', async () => {
  const { page } = await app.open('desktop', 'login');
  await signIn(page, 'harbour.employee');
  // A first sign-in starts with the onboarding slides.
  await page.getByRole('heading', { name: 'Welcome to Harbour Works' }).waitFor();
  expect(new URL(page.url()).pathname).toBe('/onboardingui/list');
  await page.getByRole('button', { name: 'Skip' }).click();
  await page.waitForURL('**/posts/posts/list');

  await page.route('**/api/v1/posts?*', (route) => route.abort());
  await page.goto(new URL('/home/homescreen', page.url()).href);
  await page.getByRole('main').getByText('No posts yet').waitFor();
  await page.getByText('Guided tour of the yard (Location: Main gate)').waitFor();
  const carousel = page.locator('app-image-carousel');
  await carousel.getByRole('img', { name: 'Loading below crane 2' }).waitFor();
  await carousel.getByRole('button', { name: 'Previous' }).click();
  await carousel.getByRole('img', { name: 'The summer party' }).waitFor();
});

test('the first steps end at home, and visitors see those of the platform', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'onboardingui/list');
  const slides = page.locator('app-slides');
  await slides.getByRole('heading', { name: 'Welcome to Ridge School' }).waitFor();
  await expect.poll(() => slides.locator('.top, .ways').getByRole('button').allInnerTexts()).toEqual(['Skip', '']);
  await slides.getByRole('button', { name: 'Next' }).click();
  await page.keyboard.press('ArrowRight');
  await slides.getByRole('heading', { name: 'Stay in touch' }).waitFor();
  expect(await slides.getByRole('button', { name: 'Next' }).count()).toBe(0);
  await slides.getByRole('button', { name: 'Get started' }).click();
  await page.waitForURL('**/posts/posts/list');

  const visitor = await app.open('phone', 'onboarding');
  await visitor.page.getByRole('heading', { name: 'Welcome', exact: true }).waitFor();
  await visitor.page.getByRole('button', { name: 'Skip' }).click();
  await visitor.page.waitForURL('**/login');
  expect(await visitor.page.evaluate(() => localStorage.getItem('user_check'))).toBe('true');
  expect(visitor.errors).toEqual([]);
});

test('an empty tab leads on to a fuller one, and going back finds the results of a search', async () => {
  const { page } = await app.openAs('ridge.fan', 'phone', 'donateprojects/donateprojects/projects-list');
  await page.locator('app-list-notice').getByRole('button', { name: 'Others' }).click();
  await page.getByText('A minibus for away games').waitFor();

  await page.getByRole('navigation').getByRole('button', { name: 'Search' }).click();
  await page.waitForURL('**/globalsearch*');
  await page.getByRole('searchbox').fill('open evening');
  await page.keyboard.press('Enter');
  const result = page.getByRole('link', { name: 'Open evening' });
  await result.click();
  await page.getByRole('heading', { name: 'Open evening' }).waitFor();
  await page.locator('main').getByRole('button', { name: 'Back', exact: true }).click();
  await result.waitFor();
});
