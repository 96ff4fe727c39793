import { expect, test } from 'vitest';
import type { LookupCode } from '../domain/admin/config/lookup-code.ts';
import { startApp } from './app.ts';

const app = await startApp();

test('a supervisor explains a top rating, saves the block and confirms it', async () => {
  const { page, errors } = await app.openAs('harbour.supervisor', 'phone', 'workresourcetransactions/workappraisals');
  const row = page.locator('app-phone-list li').filter({ hasText: 'Marco Bianchi' });
  const own = page.locator('#block-SUPERVISOR');
  await row.getByText('With the supervisor').click();
  await own.getByRole('button', { name: 'Rate', exact: true }).click();

  await own.getByLabel('Rating').first().selectOption({ label: 'Met' });
  await own.getByRole('alert').waitFor();
  await own.getByRole('button', { name: 'Submit' }).click();
  await expect.poll(() => page.locator('#block-SELF textarea').first().isDisabled()).toBe(true);
  expect(await page.locator('#block-BU_HEAD').count()).toBe(0);
  await own.locator('textarea:focus').fill('All three goals were reached.');
  await own.getByRole('button', { name: 'Submit' }).click();

  await own.locator('.response').getByText('All three goals were reached.').waitFor();
  await own.getByRole('button', { name: 'Confirm', exact: true }).click();
  await row.getByText('With the department head').waitFor();
  expect(errors).toEqual([]);
});

test('a skill rating whose code has expired stays, and is offered for no other skill', async () => {
  const admin = await app.server.signIn('harbour.admin');
  const codes = (await admin.list<LookupCode>('lookupcodes?type=list&lookupType.lookup_type_name=WORK_SKILL_RATINGS'))
    .rows;
  const advanced = codes.find((code) => code.lookup_display_name === 'Advanced')!;
  await admin.put(`lookupcodes/${advanced._id}`, { end_date: '2020-01-01T00:00:00.000Z' });

  const { page } = await app.openAs('harbour.supervisor', 'desktop', 'workresourcetransactions/workskills');
  await page.getByRole('row', { name: 'Marco Bianchi' }).getByRole('button', { name: 'Edit' }).click();
  const offered = (skill: string) => async () => {
    const choice = page.getByLabel(`${skill}: Supervisor’s rating`);
    return [await choice.locator(':checked').innerText(), await choice.locator('option').allInnerTexts()];
  };
  const scale = ['–', 'Beginner', 'Basic', 'Competent', 'Expert'];
  // The scale may come after the ratings.
  await expect.poll(offered('Reading circuit diagrams')).toEqual(['Advanced', [...scale, 'Advanced']]);
  await expect.poll(offered('Welding')).toEqual(['Competent', scale]);
});
