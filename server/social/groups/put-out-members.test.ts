import { expect, it } from 'vitest';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { group } from '../../../domain/social/groups/group.ts';
import type { SeedWork } from '../../engine/seeds/seed.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { groupsClosedTo } from './memberships.ts';

it('shuts nobody out of a group after an update who may have left by themself', async () => {
  const { server, close } = await startServer(await newSettings());
  await server.write(server.itself, async (work) => {
    const { records } = work;
    const club = (await records.first(group, { path: 'group_name', is: 'Basketball' }))!;
    const stored = [
      [{ membership_status: 'is_self_rejected' }, false],
      [{ membership_status: 'is_self_rejected', removed_at: '2026-01-01T00:00:00.000Z' }, true],
      [{ membership_status: 'is_blocked' }, true],
    ] as const;
    const people = stored.map((_, i) => 900_001 + i);
    for (const [i, [member]] of stored.entries()) {
      const user_profile = { user_profile_id: people[i]!, f_name: 'Ada', l_name: 'Moss' };
      const of = { enterprise: club.enterprise, group: { group_id: club._id, group_name: club.group_name } };
      await records.insert(groupMember, { ...of, user_profile, ...member });
    }
    const seed = server.areas.all('seed').find(({ name }) => name === 'people who were put out of groups')!;
    await seed.run({ work } as SeedWork);
    for (const [i, [member, isClosed]] of stored.entries())
      expect((await groupsClosedTo(work, people[i]!)).length > 0, JSON.stringify(member)).toBe(isClosed);
  });
  await close();
});
