import { post } from '../../../../domain/social/posts/post.ts';
import { flaggedPost, type FlagStatus } from '../../../../domain/social/posts/reports/flagged-post.ts';
import { seed } from '../../../engine/seeds/seed.ts';
import { demoCommunity } from '../../groups/demo-community.ts';
import { addPostReport } from './flagged-posts.ts';
import { addUserReport } from './flagged-users.ts';

/** By the reporter's account. */
type Reasons = Readonly<Record<string, string>>;
type Case = readonly [enterprise: number, daysAgo: number, author: string, text: string, status: FlagStatus, Reasons];

const POSTS: readonly Case[] = [
  [
    1,
    21,
    'wes.carter',
    'FREE game coins for everybody!!! Just send me your account name and password.',
    'BLOCKED',
    { 'aisha.khan': 'SPAM', 'daniel.reyes': 'SPAM', 'paula.fernandes': 'OTHER' },
  ],
  [
    1,
    16,
    'ben.okafor',
    'The canteen’s lasagne should come with a health warning. I had seconds, to be sure.',
    'DISMISSED',
    { 'vikram.nair': 'OFFENSIVE_LANGUAGE' },
  ],
  [
    1,
    13,
    'leo.martins',
    'I have scanned the whole maths workbook, with the answers. Ask me for the link.',
    'IN_REVIEW',
    { 'grace.liu': 'COPYRIGHT' },
  ],
  [
    1,
    10,
    'wes.carter',
    'Heard that there is no school on Friday. Tell everybody.',
    'REPORTED',
    { 'isla.murray': 'FALSE_INFORMATION', 'miriam.adler': 'FALSE_INFORMATION' },
  ],
  [
    3,
    10,
    'yusuf.demir',
    'Selling winter tyres, a sofa and a boat. Best prices in the harbour, ask me at lunch.',
    'REPORTED',
    { 'lena.hoffmann': 'SPAM' },
  ],
];

const PEOPLE: readonly (readonly [enterprise: number, account: string, Reasons])[] = [
  [1, 'wes.carter', { 'aisha.khan': 'SPAM', 'hana.sato': 'HARASSMENT', 'noor.haddad': 'INAPPROPRIATE_CONTENT' }],
  [1, 'ridge.fan', { 'paula.fernandes': 'FAKE_ACCOUNT' }],
  [3, 'yusuf.demir', { 'lena.hoffmann': 'SPAM' }],
];

export default seed('reports to moderators', 31, async ({ work, add, enterprise, lookup, daysFromNow }) => {
  const casts = new Map([
    [1, await demoCommunity(work, 1)],
    [3, await demoCommunity(work, 3)],
  ]);
  for (const [id, daysAgo, author, post_text, status, reasons] of POSTS) {
    const cast = casts.get(id)!;
    const time = daysFromNow(-daysAgo, 9);
    const reported = await add(post, {
      enterprise: enterprise(id),
      created_by: cast.author(author),
      post_text,
      post_type: lookup('DOCUMENT_TYPES', 'TEXT'),
      groups: [{ group_id: cast.group('All')._id, group_name: 'All', enterprise: enterprise(id) }],
      tagged_users: [],
      parent_post_id: '',
      is_published: true,
      is_blocked: status === 'BLOCKED',
      createdAt: time,
      publish_datetime: time,
      updatedTime: time,
    });
    let flagged;
    for (const [i, [by, reason]] of Object.entries(reasons).entries()) {
      const when = new Date(daysFromNow(-daysAgo, 11 + i));
      flagged = await addPostReport(work, reported, cast.author(by), lookup('REASONS_REPORT_POST', reason), when);
    }
    await work.records.updateQuietly(flaggedPost, flagged!._id, { post_flag_status: lookup('FLAG_STATUSES', status) });
  }
  for (const [id, account, reasons] of PEOPLE) {
    const cast = casts.get(id)!;
    for (const [i, [by, reason]] of Object.entries(reasons).entries()) {
      const when = new Date(daysFromNow(i - 5, 14));
      await addUserReport(work, cast.person(account), cast.author(by), lookup('REASONS_REPORT_USER', reason), {
        time: when,
      });
    }
  }
});
