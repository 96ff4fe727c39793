import { expect, it } from 'vitest';
import type { AverageRating } from '../../../domain/events/public/review.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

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

it('keeps ratings apart by person and, for guests, by device, and takes only so many from one network', async () => {
  const guest = new Visitor(
    server.address,
    (await server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } })).headers.get(
      'token',
    )!,
  );
  const { _id: hall } = (await admin.list<Facility>('facilities?type=list')).rows.find((one) => one._id !== _id)!;
  const rate = async (person: typeof admin, deviceId: string, rating = 4) =>
    (await person.ask('POST', `fleet/reviews/${hall}`, { rating, deviceId })).status;
  const own = async (person: typeof admin, deviceId: string) =>
    ((await person.ask('GET', `fleet/reviews/${hall}?deviceId=${deviceId}`)).body as { rating: number }[])[0]?.rating;

  expect([await rate(guest, 'kiosk', 2), await rate(guest, 'kiosk')]).toEqual([200, 409]);
  expect([await rate(member, 'kiosk', 5), await rate(member, 'phone')]).toEqual([200, 409]);
  expect([await rate(admin, 'phone', 3)]).toEqual([200]);
  const seen = [own(guest, 'kiosk'), own(guest, 'phone'), own(member, 'kiosk'), own(member, 'x'), own(admin, 'kiosk')];
  expect(await Promise.all(seen)).toEqual([2, undefined, 5, 5, 3]);

  const visitors = [];
  for (let i = 0; i < 60; i++) visitors.push(await rate(guest, `made up ${i}`));
  expect(visitors.slice(0, 30)).toEqual(Array.from({ length: 30 }, () => 200));
  expect(visitors.at(-1)).toBe(429);
  expect(await rate(await server.signIn('ridge.coach'), 'kiosk')).toBe(200);
});
