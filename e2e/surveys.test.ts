import { expect, it } from 'vitest';
import type { Poll } from '../domain/engagement/polls/poll.ts';
import type { Survey } from '../domain/engagement/surveys/survey.ts';
import { startApp } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();

it('a member votes once on a phone, and finds that vote and later ones in the charts and their figures', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'polls/polls/list');
  const vote = page.getByRole('button', { name: 'Vote', exact: true });
  const figures = page.getByRole('table', { name: 'Pie chart' }).getByRole('row', { name: 'Pygmalion' });
  const votes = async () => Number(await figures.getByRole('cell').first().innerText());

  await page.getByText('Spring play').click();
  const before = await votes();
  await vote.click();
  await page.getByRole('radio', { name: 'Pygmalion' }).check();
  await vote.click();

  await expect.poll(votes).toBe(before + 1);
  await page.locator('app-chart-card svg').getByText('13%').waitFor();
  expect([await vote.count(), errors]).toEqual([0, []]);

  const admin = await app.server.signIn('ridge.admin');
  const poll = (await admin.list<Poll>('polls?type=list&search=Spring play')).rows[0]!;
  const poll_option = poll.poll_options.find((one) => one.poll_option === 'Pygmalion');
  await admin.ask('PATCH', `polls/${poll._id}?action=vote`, { poll_option });
  await page.getByRole('button', { name: 'Close' }).click();
  // The poll's own page is named like its row in the list.
  await page.waitForURL('**/polls/polls/list');
  await page.getByText('Spring play').click();
  await expect.poll(votes).toBe(before + 2);
});

it('a response that lacks an answer leads to the question', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const survey = (await admin.list<Survey>('surveys?type=list&search=School lunches')).rows[0]!;
  const { page } = await app.openAs('ridge.member', 'phone', `surveys/surveys/${survey._id}/response`);
  const first = page.getByRole('radio', { name: 'Most days' });
  await page.getByRole('checkbox', { name: 'Pasta' }).check();
  await page.getByRole('radio', { name: 'Longer' }).check();
  await press(page, 'Submit');
  await page.getByText('Answer all questions that must be answered.').waitFor();
  await expect.poll(() => first.evaluate((radio) => radio === document.activeElement)).toBe(true);
  await first.check();
  await press(page, 'Submit');
  await page.getByText('Answer sent').waitFor();
});

it('who answers a question that is changed meanwhile sees the new one, and answers it anew', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const { _id, surveyQuestionsObj } = (await admin.list<Survey>('surveys?type=list&search=Science')).rows[0]!;
  const { page } = await app.openAs('ridge.member', 'phone', `surveys/surveys/${_id}/response`);
  await page.getByRole('checkbox', { name: 'Weather' }).check();
  await page.getByRole('radio', { name: 'Alone' }).check();
  const [fields, company] = surveyQuestionsObj;
  const changed = { ...company, survey_question: 'Who could not work alone?' };
  await admin.put(`surveys/${_id}`, { surveyQuestionsObj: [fields, changed] });
  await press(page, 'Submit');
  await page.getByText('Check what stands here now').waitFor();
  await page.getByText('This question has changed').waitFor();
  const ticked = () => page.locator(':checked').count();
  await expect.poll(ticked).toBe(1);
  await page.getByRole('radio', { name: 'In a team' }).check();
  await press(page, 'Submit');
  await page.getByText('Answer sent').waitFor();
});

it('an extension that would close a survey at once asks first', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const find = async () => (await admin.list<Survey>('surveys?type=list&search=School lunches')).rows[0]!;
  const { _id, end_datetime } = await find();
  const { page } = await app.openAs('ridge.admin', 'desktop', `surveys/surveys/${_id}/extend`);
  await pick(page, 'Time zone', /^UTC /);
  await press(page, 'Extend');
  await page.getByText("can't be extended again").waitFor();
  await press(page, 'No');
  await page.getByText("can't be extended again").waitFor({ state: 'detached' });
  await expect.poll(() => find()).toMatchObject({ end_datetime });
});

it('a survey that was disabled after the first answers is activated on its page', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const { _id } = (await admin.list<Survey>('surveys?type=list&search=School lunches')).rows[0]!;
  await admin.ask('PATCH', `surveys/${_id}`, { is_enabled: false });
  const { page } = await app.openAs('ridge.admin', 'desktop', `surveys/surveys/${_id}/view`);
  await press(page, 'Activate');
  await expect.poll(() => admin.get<Survey>(`surveys/${_id}`)).toMatchObject({ is_enabled: true });
});
