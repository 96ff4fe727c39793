import { expect, it } from 'vitest';
import type { Event } from '../../../domain/events/event.ts';
import type { CallRequest } from '../../../domain/events/public/call-request.ts';
import type { PublicEvent } from '../../../domain/events/public/public-event.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, fan, stranger] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.fan'),
  server.signIn('harbour.admin'),
]);
const PUBLISHED = 'publicevents?type=published&enterprise.enterprise_id=1';
const published = (await fan.ask('GET', PUBLISHED)).body as unknown as PublicEvent[];
const named = (name: string) => published.find(({ event_name }) => event_name === name)!;

it('publishes the public events of the own enterprise, without their people', async () => {
  expect(named('Open evening')).toMatchObject({ Venue: 'Main hall', fleetId: expect.any(Number) });
  expect(named('Study evening: chemistry')).toBeUndefined();
  expect(JSON.stringify(published)).not.toContain('f_name');
  const isToCome = published.map(
    ({ end_datetime, is_canceled }) => !is_canceled && new Date(end_datetime) > new Date(),
  );
  expect(isToCome.lastIndexOf(true)).toBeLessThan(isToCome.indexOf(false));
  const promotions = `fleet/promotions/1/${named('Open evening').fleetId}`;
  expect((await fan.ask('GET', promotions)).body).toHaveLength(4);
  for (const path of [PUBLISHED, promotions, 'publicevents?type=contact&enterprise.enterprise_id=1'])
    expect((await stranger.ask('GET', path)).status, path).toBe(403);
});

it('takes one rating from a person, and only for a public event', async () => {
  const { _id } = named('Sports day');
  const rate = async (who: typeof fan, rating: unknown, deviceId: string, id = _id) =>
    (await who.ask('POST', `fleet/reviews/${id}`, { rating, deviceId })).status;
  const state = () => fan.ask('GET', `fleet/reviews/${_id}?deviceId=a`);
  expect(await state()).toMatchObject({ status: 400, body: { code: '9997' } });
  expect([await rate(fan, 6, 'a'), await rate(fan, 2.5, 'a'), await rate(fan, 4, '')]).toEqual([400, 400, 400]);
  expect([await rate(fan, 4, 'a'), await rate(fan, 1, 'b')]).toEqual([200, 409]);
  expect([await rate(admin, 5, 'a'), await rate(admin, 1, 'c'), await rate(stranger, 1, 'd')]).toEqual([200, 409, 404]);
  expect((await state()).status).toBe(200);
  expect((await fan.ask('GET', `fleet/avgrating/${_id}/`)).body).toMatchObject([{ avgRating: 4.5, count: 2 }]);
  const [hidden] = (await admin.list<Event>('events?type=list&search=chemistry')).rows;
  expect(await rate(admin, 5, 'c', hidden!._id)).toBe(404);
});

it('records a call under the name of the session', async () => {
  await fan.ask('POST', 'callrequests', { enterprise: { enterpriseId: 1 }, callFrom: { userAccount: 'ridge.admin' } });
  const { rows } = await admin.list<CallRequest>('callrequests?type=list');
  expect(rows).toMatchObject([{ callFrom: { userAccount: 'ridge.fan' } }]);
});

it('shows callers, ratings, followers and offers only to administrators with the right of a page', async () => {
  const office = await server.signIn('ridge.office');
  const facility_id = named('Open evening').fleetId;
  const name = { promotion_name: 'Free tea', facility_id };
  await fan.ask('POST', `fleet/reviews/${facility_id}`, { rating: 3, deviceId: 'e' });
  await fan.ask('POST', 'fleet/follow', { fleetId: facility_id, status: 'Following' });
  const seen = () =>
    Promise.all(
      ['callrequests', 'reviews', 'facilityfollowers', 'promotions'].map(
        async (path) => (await office.list(`${path}?type=list`)).rows.length > 0,
      ),
    );
  const offer = async () => (await office.ask('POST', 'promotions', name)).status;
  expect([...(await seen()), await offer()]).toEqual([true, true, true, true, 200]);
  const restore = await setRights(admin, 'ADMIN', { USERS: false, 'FACILITIES/actions/edit': false });
  expect([...(await seen()), await offer()]).toEqual([false, false, false, false, 403]);
  await restore();
});

it('lists tournament events as live events, and finds the next one', async () => {
  const names = async (query: string) =>
    (await fan.list<Event>(`liveevents?type=list${query}`)).rows.map(({ event_name }) => event_name);
  expect(await names('&search=Ridge v')).toEqual(['Ridge v Lakeside', 'Ridge v Northgate']);
  expect(await names('&search=Ridge v&eventStatusType=futureevents')).toEqual(['Ridge v Lakeside']);
  expect((await names('&eventStatusType=futureevents'))[0]).toBe('Ridge v Lakeside');
});
