/*
 * Fills the platform and the demo enterprises with comments on posts and media that are already
 * stored. Two tables hold the remarks, keyed by enterprise id and by words that find the host. For
 * each host the seed works out a circle of readers, and addThread then stores the remarks one by
 * one, with times, pictures and likes. The order within a list matters, because it decides the
 * times, the likers and which comment a reply belongs to.
 */
import { digitalAsset } from '../../../../domain/media/digital-asset.ts';
import type { TenantRecord } from '../../../../domain/records/references.ts';
import { commentKinds, type CommentKind, type PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { post } from '../../../../domain/social/posts/post.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../../../admin/tenants/demo-enterprises.ts';
import { keepScene, type Scene } from '../../../admin/tenants/scenes.ts';
import { seed } from '../../../engine/seeds/seed.ts';
import { demoCommunity } from '../../groups/demo-community.ts';

/** A text that starts with "> " replies to the comment before it. */
type Remark = readonly [author: string, text: string, likes?: number, scene?: Scene];

/** By enterprise, and by a part of the post's text. */
const THREADS: Readonly<Record<number, Readonly<Record<string, readonly Remark[]>>>> = {
  0: {
    'tiles with counts': [
      ['tech.help', 'Do they follow the search, too?'],
      ['super.admin', '> They do.', 1],
    ],
  },
  1: {
    'What a final': [
      ['ridge.admin', 'The whole school is proud of you. The cup gets the best place in the entrance hall.', 9],
      ['ridge.coach', '> As long as it is out of reach of basketballs.', 5],
      [
        'paula.fernandes',
        'I took this just before the last throw. After that my hands were shaking too much.',
        7,
        'match',
      ],
      [
        'jonas.weber',
        'We lost that final twice in my day, once by a single point, and I have replayed my last free throw in my head for ten years. So thank you, all of you, for putting it right. If the team wants a match against some slow but determined alumni in spring, we will bring the drinks, the excuses and a very patient referee.',
        6,
      ],
      ['ridge.athlete', 'Best day of the year. Thank you for the singing!', 8],
      ['ben.okafor', '> Was that singing?', 3],
      ['chloe.dubois', '> It was a choir of two hundred, Ben. Show some respect.', 4],
      ['ridge.member', '> My voice still hasn’t come back.', 2],
    ],
    'blue water bottle': [
      ['hana.sato', 'The green one with the dent is mine. I’ll fetch it at break.'],
      ['wes.carter', 'Who even cares about your stupid duck. Grow up.'],
      ['noor.haddad', 'I saw a duck bottle in the music room, behind the piano.', 4],
      ['ridge.office', '> Found it. Thank you, Noor!', 2],
    ],
    'twelve stalls': [
      ['vikram.nair', 'Put me down for the raffle.', 2],
      ['daniel.reyes', 'My class has volunteered me for the wet-sponge wall. Unanimously.', 11],
      ['paula.fernandes', '> You are booked from two o’clock. Bring a towel.', 6],
    ],
    'bottle rocket': [
      ['mateo.silva', 'Next time: less water, more pressure.', 1],
      ['ridge.member', '> And a longer ladder.', 2],
    ],
    'small gym': [['ridge.athlete', 'I have a test until 16:30, so I’ll be five minutes late.']],
    telescope: [
      ['isla.murray', 'Can I bring my little brother?'],
      ['grace.liu', '> Of course. We have a step stool.', 1],
    ],
  },
  2: { tomatoes: [['sam.whitaker', 'I know nothing about the other two.', 2]] },
  3: {
    'Crane 2': [
      ['kofi.mensah', 'It has never been this quiet. I kept checking whether it was running.', 4],
      ['marco.bianchi', '> New bearings. You’re welcome.', 3],
      ['ingrid.solberg', 'The load test certificate is on the board in hall 3.', 1],
    ],
    'Soup of the week': [['yusuf.demir', 'Pea again? That makes three weeks.', 5]],
  },
  4: { playground: [['ruth.ellison', 'The children were on the swings before the paint was dry.', 1]] },
};

/** By enterprise, and by a part of the asset's title. */
const MEDIA_THREADS: typeof THREADS = {
  1: {
    'won the cup': [['miriam.adler', 'This one belongs in the yearbook.']],
    'winning goal': [
      ['ridge.athlete', 'We practised that second pass for three weeks.', 4],
      ['ridge.coach', '> Four. But who is counting?', 3],
      ['paula.fernandes', 'And this is how it looked from the stands.', 2, 'match'],
    ],
    'school song': [['ridge.member', 'So that is how the last line goes!', 2]],
  },
};

/**
 * The posts named in THREADS must be stored before this runs, since their threads are attached to
 * what the search finds.
 */
export default seed('comments', 33, async ({ work, add }) => {
  for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
    const cast = await demoCommunity(work, demo.id);
    // Keeps both searches within one enterprise, so that a word like "playground" can't hit a post
    // of another.
    const there = { path: 'enterprise.enterprise_id', is: demo.id };

    // Stores the remarks in sequence and waits for each, because a reply needs the stored id of
    // its parent. The readers are the accounts that likes are drawn from, so they should be people
    // who can see the host.
    async function addThread(kind: CommentKind, host: TenantRecord, remarks: readonly Remark[], readers: string[]) {
      const start = Date.parse(host.createdAt);
      let parent: PostComment | undefined;
      for (const [i, [author, text, likes = 0, scene]] of remarks.entries()) {
        const isReply = text.startsWith('> ');
        // Spreads the remarks evenly between the host's creation and now. Three remarks on a host
        // 10 hours old come 2, 4 and 6 hours after it. The two spare parts in the divisor keep the
        // last one clear of the present.
        const time = new Date(start + ((work.now.getTime() - start) * (i + 1)) / (remarks.length + 2)).toISOString();
        // Without a scene, picture is undefined and both file fields stay unset.
        const picture = scene && (await keepScene(work, kind.core, demo, scene));
        // Nobody likes their own remark. The window moves with the position: the third remark with
        // 2 likes takes the readers at index 2 and 3. It ends early when readers run out, so the
        // number is an upper limit.
        const likers = readers.filter((account) => account !== author).slice(i, i + likes);
        // "> They do." is stored as "They do." under the remark before it. A list therefore can't
        // begin with a reply, as parent would still be undefined.
        const stored = await add(kind.core, {
          enterprise: host.enterprise,
          [kind.hostId]: host._id,
          parent_comment_id: isReply ? parent!._id : undefined,
          [kind.text]: isReply ? text.slice(2) : text,
          [kind.folder]: picture?.folder,
          [kind.file]: picture?.file,
          count_replies: 0,
          commentLikes: likers.map((account) => ({ user_profile_id: cast.person(account)._id })),
          created_by: cast.author(author),
          createdAt: time,
          updatedTime: time,
        });
        // Replies never become the parent, which keeps threads at two levels. Under "What a
        // final", the last three remarks all answer the one by ridge.athlete.
        if (!isReply) parent = stored;
      }
    }

    // Loaded once for each enterprise and then searched in memory for each key.
    const posts = await work.records.find(post, there);
    for (const [words, remarks] of Object.entries(THREADS[demo.id] ?? {})) {
      // The match is case-sensitive and takes the first post that has groups and contains the
      // words. A key that matches nothing fails at host.groups below, so a post's text and its key
      // must be changed together.
      const host = posts.find(({ post_text, groups }) => groups && post_text.includes(words))!;
      // Someone in several of the post's groups counts once; otherwise one account could like the
      // same remark twice.
      const readers = [...new Set(host.groups.flatMap(({ group_name }) => cast.members(group_name)))];
      await addThread(commentKinds.POST, host, remarks, readers);
    }
    for (const [search, remarks] of Object.entries(MEDIA_THREADS[demo.id] ?? {})) {
      // Unlike a post, an asset that isn't found is skipped without an error.
      const host = await work.records.first(digitalAsset, { all: [there, { search }] });
      // The readers come from all groups of the demo community here, not from groups of the asset.
      const readers = [...new Set(cast.groups.flatMap(({ group_name }) => cast.members(group_name)))];
      if (host) await addThread(commentKinds.DIGITAL_ASEETS, host, remarks, readers);
    }
  }
});
