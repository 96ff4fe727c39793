import { expect, it } from 'vitest';
import type { AverageRating } from '../../../domain/events/public/review.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.member');
const stranger = await server.signIn('harbour.admin');
const { _id } = (await admin.list<Facility>('facilities?type=list&facility_code=F03')).rows[0]!;
const averageFor = async (person: typeof admin) =>
  ((await person.ask('GET', `fleet/avgrating/${_id}/`)).body as AverageRating[])[0];

it('follows for the caller alone, and only in their own enterprise', async () => {
  const send = (person: typeof admin, status: string) =>
    person.ask('POST', 'fleet/follow', { fleetId: _id, userId: 1, status });
  await Promise.all([send(member, 'Following'), send(member, 'Following')]);
  expect(await averageFor(member)).toMatchObject({ fleetFollowStatus: true });
  expect(await averageFor(admin)).toMatchObject({ fleetFollowStatus: false });
  expect((await send(stranger, 'Following')).status).toBe(404);
  await send(member, 'Unfollowed');
  expect(await averageFor(member)).toMatchObject({ fleetFollowStatus: false });
});

it('takes one rating of a facility from each person', async () => {
  const check = () => member.ask('GET', `fleet/reviewcheck/${_id}?deviceId=phone`);
  const rate = (person: typeof admin, rating: number, deviceId: string) =>
    person.ask('POST', `fleet/reviews/${_id}`, { rating, deviceId });
  expect((await check()).status).toBe(200);
  await rate(member, 5, 'phone');
  await rate(admin, 2, 'desk');
  expect(await check()).toMatchObject({ status: 400, body: { code: '9997' } });
  expect((await rate(member, 1, 'tablet')).status).toBe(409);
  expect((await rate(stranger, 1, 'far')).status).toBe(404);
  expect(await averageFor(member)).toMatchObject({ avgRating: 3.5, count: 2 });
});
