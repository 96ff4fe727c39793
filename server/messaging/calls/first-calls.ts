/*
 * Fills the call logs of four demo enterprises with past calls. Each story becomes one finished
 * call record, and an unanswered one adds a second record for the person who missed it. Accounts
 * and group names are looked up in the community of the enterprise whose id is the story's key.
 */
import { listedName } from '../../../domain/records/person.ts';
import { randomBytes } from 'node:crypto';
import { callRecord } from '../../../domain/messaging/call-record.ts';
import { roomNameFrom } from '../../../domain/messaging/call-rules.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';
import { participant } from './call-log.ts';

/** The caller comes first. A call of no seconds was not answered. */
type Story = readonly [daysAgo: number, hour: number, seconds: number, accounts: readonly string[], group?: string];

const STORIES: Readonly<Record<number, readonly Story[]>> = {
  1: [
    [9, 10, 412, ['ridge.admin', 'ridge.office']],
    [6, 17, 1534, ['ridge.coach', 'ridge.member', 'ridge.athlete'], 'Basketball'],
    [4, 19, 2291, ['aisha.khan', 'ridge.member']],
    [3, 9, 0, ['paula.fernandes', 'ridge.admin']],
    [3, 11, 365, ['ridge.admin', 'paula.fernandes']],
    [2, 16, 128, ['ridge.member', 'ridge.coach']],
    [1, 15, 0, ['ridge.athlete', 'ridge.member']],
  ],
  2: [[2, 14, 274, ['priya.raman', 'ella.novak']]],
  3: [
    [5, 8, 1180, ['harbour.admin', 'ingrid.solberg', 'marco.bianchi'], 'All'],
    [2, 13, 96, ['harbour.employee', 'harbour.admin']],
    [1, 7, 0, ['yusuf.demir', 'harbour.employee']],
  ],
  4: [[3, 18, 731, ['ruth.ellison', 'theo.grant']]],
};

export default seed('calls', 32, async ({ add, enterprise, daysFromNow, work }) => {
  for (const [id, stories] of Object.entries(STORIES)) {
    const cast = await demoCommunity(work, Number(id));
    for (const [daysAgo, hour, seconds, accounts, groupName] of stories) {
      const createdAt = daysFromNow(-daysAgo, hour);
      // A call of 412 seconds ends 6 minutes and 52 seconds after it began; an unanswered one ends
      // at the moment it began.
      const ended_at = new Date(Date.parse(createdAt) + seconds * 1000).toISOString();
      const people = accounts.map((account) => cast.author(account));
      // The caller, at index 0, has joined even an unanswered call, while the others are then
      // marked as not available.
      const call = {
        enterprise: enterprise(Number(id)),
        room: roomNameFrom(randomBytes(12)),
        initiated_user: listedName(people[0]),
        group: groupName ? { group_id: cast.group(groupName)._id, group_name: groupName } : undefined,
        participants: people.map((one, i) =>
          seconds || !i ? { ...participant(one, 'LEFT'), joined_at: createdAt } : participant(one, 'NOT_AVAILABLE'),
        ),
        status: seconds ? ('COMPLETED' as const) : ('NOT_AVAILABLE' as const),
        created_by: people[0],
        createdAt,
        updatedAt: ended_at,
        ended_at,
      };
      const missed_by = people[1]!._id;
      await add(callRecord, { ...call, missed_ids: seconds ? [] : [missed_by] });
      // The missed entry shares the call's room and times. Just yesterday's stays unseen:
      // ridge.member has a new missed call, while that of ridge.admin, three days old, counts as
      // seen.
      if (!seconds) await add(callRecord, { ...call, missed_by, unseen_by: daysAgo === 1 ? missed_by : undefined });
    }
  }
});
