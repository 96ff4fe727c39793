import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { notification } from '../../../domain/notifications/notification.ts';
import { workAbsence } from '../../../domain/work/workforce/absences/work-absence.ts';
import { midnightOf } from '../../../domain/work/workforce/time-record.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { tellOthers } from '../../engine/records/tell-others.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';

const { server, close } = await startServer(await newSettings());
afterAll(close);
afterEach(() => void vi.useRealTimers());
const HOUR = 3_600_000;

test("what waits for a supervisor's answer is for the head once their last day has passed", async () => {
  const { _id, employment_profile, head } = await server.read(server.itself, async ({ records }) => ({
    ...(await records.first(workResource, { path: 'work_resource_name', is: 'Stefan Vogel' }))!,
    head: (await records.first(workResource, { path: 'work_resource_name', is: 'Nadia Brandt' }))!,
  }));
  const answeredBy = () =>
    server.read(server.itself, async ({ records }) => {
      const waiting = { path: 'status.lookup_name', is: 'SUBMITTED' };
      const absences = await records.find(workAbsence, {
        all: [waiting, { path: 'supervisor.work_resource_id', is: _id }],
      });
      const told = await records.find(notification, {
        path: 'user_profile_id',
        is: head.user_profile.user_profile_id,
      });
      const pages = told.map(({ object }) => object.object_type.page_name).filter((page) => page.startsWith('WORK_'));
      return [absences.map(({ approver }) => approver), pages.toSorted()];
    });
  const follow = server.areas.all('job').find(({ name }) => name === 'ended employment')!;
  const today = midnightOf(new Date().toISOString());
  await server.write(server.itself, async ({ records }) => {
    const effective_end_date = today;
    await records.update(workResource, _id, {
      employment_profile: employment_profile.map((line) => ({ ...line, effective_end_date })),
    });
  });
  // In the west of America he may still be at work.
  for (const hour of [12, 27]) {
    vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(today) + hour * HOUR });
    await follow.run(server);
    expect(await answeredBy()).toEqual([['Stefan Vogel', 'Stefan Vogel'], []]);
  }

  vi.setSystemTime(Date.parse(today) + 29 * HOUR);
  for (const _ of ['once', 'and not again']) await follow.run(server);
  const [approvers, pages] = await answeredBy();
  expect(approvers).toEqual(['Nadia Brandt', 'Nadia Brandt']);
  expect(pages).toEqual(['WORK_ABSENCES', 'WORK_ABSENCES', 'WORK_EFFORT_LOGS']);

  // A contract that is prolonged late gives them back. The head's own people's hours go on waiting.
  await server.write(server.itself, async (work) => {
    const before = (await work.records.get(workResource, _id))!;
    const record = await work.records.update(workResource, _id, { employment_profile });
    await tellOthers({ record, before, core: workResource, work });
  });
  expect(await answeredBy()).toEqual([['Stefan Vogel', 'Stefan Vogel'], ['WORK_EFFORT_LOGS']]);
});
