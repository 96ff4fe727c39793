import { expect, it } from 'vitest';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { group } from '../../../domain/social/groups/group.ts';
import type { SeedWork } from '../../engine/seeds/seed.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { groupsClosedTo } from './memberships.ts';

it('knows after an update who was put out of a group, and who had left before somebody inactivated them', async () => {
  const { server, close } = await startServer(await newSettings());
  await server.write(server.itself, async (work) => {
    const { records } = work;
    const club = (await records.first(group, { path: 'group_name', is: 'Basketball' }))!;
    const manager = { ...club.organizer, _id: club.organizer.user_profile_id, user_id: 1 };
    const other = { ...manager, _id: 1 };
    const stored = [
      [manager, { membership_status: 'is_self_rejected' }, true],
      [other, { membership_status: 'is_self_rejected' }, false],
      [other, { membership_status: 'is_self_rejected', removed_at: '2026-01-01T00:00:00.000Z' }, false],
      [other, { membership_status: 'is_self_rejected', removed_at: work.now.toISOString() }, true],
      [other, { membership_status: 'is_blocked' }, true],
    ] as const;
    const people = stored.map((_, i) => 900_001 + i);
    for (const [i, [updated_by, member]] of stored.entries()) {
      const user_profile = { user_profile_id: people[i]!, f_name: 'Ada', l_name: 'Moss' };
      const of = { enterprise: club.enterprise, group: { group_id: club._id, group_name: club.group_name } };
      const { _id } = await records.insert(groupMember, { ...of, user_profile, ...member });
      await records.changeAll(groupMember, { path: '_id', is: _id }, () => ({ updated_by }));
    }
    const seed = server.areas.all('seed').find(({ name }) => name === 'people who were put out of groups')!;
    await seed.run({ work } as SeedWork);
    for (const [i, [, member, isClosed]] of stored.entries())
      expect((await groupsClosedTo(work, people[i]!)).length > 0, JSON.stringify(member)).toBe(isClosed);
  });
  await close();
});
