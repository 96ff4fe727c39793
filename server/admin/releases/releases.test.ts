/*
 * Tests the app version and the release notes against one server with seeded data. The tests rely
 * on those seeds: version 2.3.0 and release note 2.3 are what they compare with.
 */
import { expect, it } from 'vitest';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();

it('keeps one app version, which only the platform changes', async () => {
  const [platform, admin] = [await server.signIn('super.admin'), await server.signIn('ridge.admin')];
  expect((await admin.ask('PUT', 'appversion/', { is_force_update: true })).status).toBe(403);
  expect((await platform.ask('PUT', 'appversion/', { ios_url: 'javascript:alert(1)' })).status).toBe(400);
  const stored = await platform.put('appversion/', { app_version: '2.4.0' });
  // The record is sent back whole, so it is refused for being a second one and not for a missing
  // field.
  expect((await platform.ask('POST', 'appversion', stored)).status).toBe(409);
  // `ios_version` still has its seeded value, which shows that the PUT changed one field and kept
  // the others.
  expect((await platform.list('appversion/')).rows).toMatchObject([{ app_version: '2.4.0', ios_version: '2.3.0' }]);
});

it("shows a release note to the enterprise's own people, first and without scripts", async () => {
  const note = { release_number: '2.4', release_note: '<p>Faster</p><script>alert(1)</script>' };
  await (await server.signIn('ridge.admin')).post('releasenotes/', note);
  const latest = async (account: string) =>
    (await (await server.signIn(account)).list('releasenotes?type=list')).rows[0];
  expect(await latest('ridge.fan')).toMatchObject({ release_note: '<p>Faster</p>' });
  // Another enterprise still has the seeded note as its newest.
  expect(await latest('harbour.admin')).toMatchObject({ release_number: '2.3' });
});
