import { expect, test } from 'vitest';
import type { OnboardingScreen } from '../../../domain/admin/config/onboarding-screen.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const { visitor, signIn } = await startTestServer();
const SLIDES = 'onboardscreens?type=list&enterprise.enterprise_id=0';

test('visitors read the slides that are shown, and only administrators change them', async () => {
  const platform = await signIn('super.admin');
  const slide = { display_sequence: 2, description: '<p>Soon</p><script>x</script>', is_enabled: false };
  expect((await platform.ask('POST', 'onboardscreens', slide)).status).toBe(400);
  const picture = ['onboardImage', 'onboardImage', Uint8Array.of(0xff, 0xd8, 0xff, 0)] as const;
  const { _id } = await platform.post('onboardscreens', platform.form(['OnboardData', slide], picture));
  const names = async (reader: typeof visitor) =>
    (await reader.list<OnboardingScreen>(SLIDES)).rows.map(({ description }) => description);
  expect(await names(platform)).toContain('<p>Soon</p>');
  expect(await names(visitor)).toHaveLength(3);

  const member = await signIn('ridge.member');
  expect((await member.ask('POST', 'onboardscreens', slide)).status).toBe(403);
  expect((await visitor.ask('GET', 'posts?type=list&enterprise.enterprise_id=1')).status).toBe(401);

  // The order counts as numbers, whatever they were sent as.
  await platform.put(`onboardscreens/${_id}`, { is_enabled: true, display_sequence: 10 });
  const published = await visitor.get<OnboardingScreen[]>('/assets/enterprises/0/onboard_screens/sp.json');
  expect(published.map(({ display_sequence }) => display_sequence)).toEqual([1, 2, 3, 10]);
  expect(published[0]!.description).toContain('Te damos la bienvenida');
});
