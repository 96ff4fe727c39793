/*
 * Fills the platform and the demo enterprises with posts and with likes on them. STORIES lists the
 * posts by enterprise, and the seed stores them in that order, because a post that shares another
 * looks for it among those stored before. For each post, mediaOf first stores the picture or file
 * and returns what the record has to say about it. The likes are collected along the way, as they
 * need the ids of the posts, and are stored together at the end of each enterprise.
 */
import { postReaction } from '../../../domain/social/posts/post-reaction.ts';
import { post, type Post } from '../../../domain/social/posts/post.ts';
import { DEMO_ENTERPRISES, PLATFORM, type DemoEnterprise } from '../../admin/tenants/demo-enterprises.ts';
import { keepScene, type Scene } from '../../admin/tenants/scenes.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { demoCommunity } from '../groups/demo-community.ts';
import { tune } from '../../admin/tenants/sample-media.ts';
import { leaflet } from './first-post-files.ts';

/**
 * What only some posts have beyond author, groups and text. If both a scene and a file are given,
 * mediaOf takes the scene and ignores the file.
 */
interface Extras {
  /**
   * Also gives the label: "phone" is shown as phone.svg.
   */
  readonly scene?: Scene;
  /**
   * The label must end in an extension of three letters, since mediaOf cuts off exactly that many.
   */
  readonly file?: readonly [label: string, data: Buffer];
  /**
   * An upper limit: a post gets no more likes than it has readers other than its author.
   */
  readonly likes?: number;
  /**
   * Account names, each of which must be known to the demo community of the enterprise.
   */
  readonly tags?: readonly string[];
  /** A part of the text of the earlier post that this one shares. */
  readonly shares?: string;
  /**
   * Spread over the record last, so it wins over every default, times and publication included.
   */
  readonly state?: Partial<Post>;
}
/**
 * The hours may be a fraction: 0.6 is 36 minutes ago. Groups are separated by a comma and a space,
 * so no group name may contain that pair.
 */
type FirstPost = readonly [hoursAgo: number, author: string, groups: string, text: string, extras?: Extras];

/**
 * In hours, the unit of hoursAgo, so 6 * DAY is 144.
 */
const DAY = 24;
/**
 * The undefined is needed: it overwrites the publishing time that the seed sets for every post.
 * Without the key, a draft would keep that time.
 */
const DRAFT = { is_published: false, publish_datetime: undefined };
/**
 * Each line ends up between round brackets in the PDF and is not escaped, so unpaired brackets and
 * backslashes must stay out of these texts.
 */
const TRIP = leaflet([
  'Class of 2027: three days at the coast',
  'Bring a sleeping bag, a rain jacket, walking shoes and a torch.',
  'The coach leaves the main gate at 7:30 sharp.',
]);
const WALK = leaflet(['Safety walk, hall 3', 'Keep the yellow lanes clear.', 'Check slings before every lift.']);

/** By enterprise, the oldest first. */
const STORIES: Readonly<Record<number, readonly FirstPost[]>> = {
  0: [
    [
      6 * DAY,
      'sub.admin',
      'All',
      'Administrators can now bring in records from workbooks. Start with a small one and read the report.',
      { likes: 2 },
    ],
    [
      2 * DAY,
      'super.admin',
      'All',
      'Lists have got tiles with counts. Tap one to see only what it counts.',
      { scene: 'phone', likes: 2 },
    ],
    [
      5,
      'tech.help',
      'All',
      'Maple is live. Their first members signed in before we had finished our coffee.',
      { likes: 1 },
    ],
  ],
  1: [
    [
      200 * DAY,
      'ridge.member',
      'Class of 2027',
      'Sports day, relay, last leg. I still can’t feel my knees.',
      { scene: 'track', likes: 6, state: { is_archive: true } },
    ],
    [
      80 * DAY,
      'ridge.admin',
      'All',
      'Welcome to the new school year! This is where classes, clubs and teams share their news. Say hello.',
      { scene: 'people', likes: 14 },
    ],
    [
      40 * DAY,
      'jonas.weber',
      'Alumni',
      'Ten years since our last exam. Who is up for a reunion in spring? I still know where the key to the gym is.',
      { likes: 1 },
    ],
    [
      12 * DAY,
      'miriam.adler',
      'Drama Society',
      'Auditions for the spring play are on Thursday after lessons. No experience needed, only a loud voice.',
      { likes: 3 },
    ],
    [
      9 * DAY,
      'ridge.office',
      'All',
      'The library now stays open until six. Bring your homework, we keep the lights on.',
      { scene: 'books', likes: 9 },
    ],
    [
      8 * DAY,
      'ridge.admin',
      'Staff Room',
      'Reports are due on Friday at noon. There is cake for whoever hands in first.',
      { likes: 3 },
    ],
    [
      7 * DAY,
      'ridge.admin',
      "Class of 2027, Parents' Circle",
      'The packing list for the trip to the coast. Questions go to office@ridge.example.',
      { file: ['Trip to the coast.pdf', TRIP], likes: 5 },
    ],
    [
      6 * DAY,
      'ridge.member',
      'Science Club',
      'Our bottle rocket reached the roof of the gym. Getting it down again is next week’s experiment.',
      { scene: 'workshop', likes: 5, tags: ['mateo.silva', 'hana.sato'] },
    ],
    [
      5 * DAY,
      'ridge.office',
      'All',
      'Lost: one blue water bottle with a duck on it. Found: eleven water bottles without one. Please have a look at the office.',
      { likes: 11 },
    ],
    [
      4 * DAY,
      'miriam.adler',
      'All',
      'The opening bars of our concert song, for everybody who wants to sing along. Altos: it really does start that low.',
      { file: ['Opening bars.wav', tune([0, 4, 7, 12, 9, 7, 5, 4, 2, 7, 4, 0])], likes: 7 },
    ],
    [
      3 * DAY,
      'paula.fernandes',
      'All',
      'The school fair needs you!\n\nWe have twelve stalls this year and hands for seven. Still open: the waffle stand, the book table, face painting, the raffle and, bravest of all, the wet-sponge wall. A shift takes ninety minutes, and helpers eat for free.\n\nLast year we raised enough for the new climbing frame. This time it all goes to the library, which has promised a sofa.\n\nPick your shift at www.ridge.example/fair',
      { scene: 'fair', likes: 10, state: { edited: true } },
    ],
    [
      50,
      'ridge.coach',
      'Basketball',
      'Training moves to the small gym on Tuesday, 16:30. Free throws first, so come warmed up.',
      { likes: 4 },
    ],
    [
      26,
      'ridge.coach',
      'All, Basketball, Class of 2027',
      'What a final! Our under-16s win the valley cup after extra time. Thank you to everybody who came along and sang.',
      {
        scene: 'trophy',
        likes: 17,
        tags: ['ridge.athlete', 'leo.martins', 'ben.okafor', 'mateo.silva', 'ridge.member'],
      },
    ],
    [22, 'vikram.nair', "Parents' Circle", 'Proud, and completely hoarse.', { shares: 'valley cup', likes: 2 }],
    [
      20,
      'ridge.member',
      'Science Club',
      'Idea for the science fair: does toast really land on the buttered side? We would need about forty slices.',
      { state: DRAFT },
    ],
    [9, 'ridge.admin', 'All', 'Parents’ evening: the list of rooms follows on Monday.', { state: DRAFT }],
    [
      7,
      'chloe.dubois',
      'Class of 2027',
      'Who wants to share the waffle stand with me? I have been told that I can’t be trusted alone with the batter.',
      { shares: 'fair needs you', likes: 4 },
    ],
    [
      3,
      'ridge.athlete',
      'Basketball, Class of 2027',
      'Three seconds left in our football friendly against the teachers, one goal down. I didn’t even see it go in. Thanks for the pass, Leo!',
      { scene: 'match', likes: 8, tags: ['leo.martins'] },
    ],
    [
      0.6,
      'grace.liu',
      'All',
      'Clear skies tonight: the telescope is on the sports field from eight. Saturn has promised to come. Bring a warm hat.',
      { likes: 3 },
    ],
  ],
  2: [
    [
      6 * DAY,
      'priya.raman',
      'All',
      'The reading corner has a new shelf of books about boats, as voted for by year four.',
      { scene: 'books', likes: 3 },
    ],
    [
      2 * DAY,
      'ella.novak',
      'All',
      'First tomatoes from the school garden! There were nine. We counted twice, and now there are seven.',
      { likes: 3 },
    ],
    [
      5,
      'sam.whitaker',
      'All',
      'Second place in the lake relay, and a new school record. Well swum, everybody.',
      { scene: 'trophy', likes: 4 },
    ],
  ],
  3: [
    [
      8 * DAY,
      'marco.bianchi',
      'All',
      'The new gear unit has passed its test. Well done, hall 3!',
      { scene: 'workshop', likes: 7, tags: ['yusuf.demir'] },
    ],
    [
      6 * DAY,
      'harbour.admin',
      'Management',
      'The figures for the quarter are in. Please read them before Thursday’s meeting.',
      { likes: 1 },
    ],
    [
      4 * DAY,
      'harbour.admin',
      'All',
      'From Monday on, the canteen opens at 11:15. Soup of the week: pea.',
      { likes: 4 },
    ],
    [
      2 * DAY,
      'ingrid.solberg',
      'All',
      'Notes from this month’s safety walk. Two points, both quickly put right.',
      { file: ['Safety walk.pdf', WALK], likes: 3 },
    ],
    [
      25,
      'harbour.employee',
      'All',
      'Crane 2 is back at work after its overhaul, and the first ship is already loading.',
      { scene: 'quay', likes: 8 },
    ],
    [
      4,
      'lena.hoffmann',
      'All',
      'Five kilometres along the quay on Wednesday at six. Nobody is left behind.',
      { scene: 'track', likes: 2 },
    ],
  ],
  4: [
    [
      5 * DAY,
      'ruth.ellison',
      'All',
      'The book circle meets on Thursday. You are welcome even if you only got to page twelve.',
      { scene: 'books', likes: 2 },
    ],
    [
      8,
      'theo.grant',
      'All',
      'Forty volunteers, one Saturday, and the playground looks new. Thank you all.',
      { scene: 'people', likes: 3 },
    ],
  ],
};

/**
 * Stores the picture or file before the post exists, because the record needs the folder and file
 * name that come back. The kind returned is a name that the seed looks up among the document
 * types.
 */
async function mediaOf(work: Work, demo: DemoEnterprise, { scene, file }: Extras) {
  if (scene)
    return { kind: 'IMAGE', ratio: 1.6, label: `${scene}.svg`, place: await keepScene(work, post, demo, scene) };
  // A post of text alone has no place, label or ratio; the seed then stores empty strings for the
  // path and the file name.
  if (!file) return { kind: 'TEXT' };
  const [label, data] = file;
  // "Safety walk.pdf" gives "pdf". A longer extension such as "jpeg" would lose its first letter.
  const place = await keepFile(work, post, {}, demo.id, data, label.slice(-3));
  // Only a label ending in .wav counts as audio; the PDF files become 'OTHER'.
  return { kind: label.endsWith('.wav') ? 'AUDIO' : 'OTHER', label, place };
}

/**
 * Works through one enterprise after the other, and through its posts one by one, since sharing
 * and the spread of likes both depend on what is stored so far.
 */
export default seed('posts to groups', 30, async ({ work, add, addAll, enterprise, lookup }) => {
  // An hour has 3,600,000 milliseconds, so ago(0.6) lies 2,160,000 milliseconds before now. All
  // times are relative to the same work.now and keep their distances.
  const ago = (hours: number) => new Date(work.now.getTime() - hours * 3_600_000).toISOString();
  for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
    const cast = await demoCommunity(work, demo.id);
    // The posts of this enterprise stored so far. It starts anew for each one, so a post can share
    // only from its own enterprise.
    const told: Post[] = [];
    const likes = [];
    // An enterprise without stories passes through with no posts.
    for (const [hours, author, names, post_text, extras = {}] of STORIES[demo.id] ?? []) {
      // "All, Basketball, Class of 2027" becomes three groups, and each name must match one of the
      // community exactly.
      const groups = names.split(', ');
      const { kind, place, label, ratio } = await mediaOf(work, demo, extras);
      // A sharing post takes the id of the first earlier post that contains the words: "valley
      // cup" finds the one from 26 hours ago, stored before the one from 22 hours ago that shares
      // it. The search must succeed, so the shared post has to stand higher in the list. A post
      // that shares nothing gets an empty string. The state comes last in order to override the
      // fields above it.
      const stored = await add(post, {
        enterprise: enterprise(demo.id),
        created_by: cast.author(author),
        post_text,
        post_type: lookup('DOCUMENT_TYPES', kind),
        post_file_path: place?.folder ?? '',
        post_file_name: place?.file ?? '',
        post_file_label: label,
        post_file_ratio: ratio,
        groups: groups
          .map(cast.group)
          .map(({ _id, group_name, enterprise }) => ({ group_id: _id, group_name, enterprise })),
        tagged_users: (extras.tags ?? [])
          .map(cast.person)
          .map(({ _id, display_name }) => ({ user_profile_id: _id, name: display_name })),
        parent_post_id: (extras.shares && told.find((one) => one.post_text.includes(extras.shares!))!._id) ?? '',
        is_published: true,
        createdAt: ago(hours),
        publish_datetime: ago(hours),
        updatedTime: ago(hours),
        ...extras.state,
      });
      // Comes after the search for a shared post, so no post can find itself, and before the start
      // is worked out, which counts this post too.
      told.push(stored);
      // Each post starts at another reader, so that it isn't always the same few who like.
      const readers = [...new Set(groups.flatMap(cast.members))].filter((account) => account !== author);
      // With 10 readers the first post starts at index 3 and the fourth at 12 % 10 = 2. A post
      // without readers would divide by 0 and give NaN, hence the 1.
      const start = (told.length * 3) % (readers.length || 1);
      // Turns the list of readers round to the start: from a, b, c, d and e with start 3, three
      // likes come from d, e and a. Nobody appears twice, even if more likes are asked for than
      // there are readers. The likes follow each other in steps of a fortieth of the post's age:
      // on a post 40 hours old, the first is 39 hours ago and the second 38. The fortieth would
      // fall on the present and later ones in the future, so the numbers in STORIES must stay
      // below that.
      for (const [i, account] of [...readers.slice(start), ...readers.slice(0, start)]
        .slice(0, extras.likes ?? 0)
        .entries())
        likes.push({
          enterprise: stored.enterprise,
          created_by: cast.author(account),
          post_id: stored._id,
          is_liked: true,
          liked_at: ago(hours * (1 - (i + 1) / 40)),
        });
    }
    await addAll(postReaction, likes);
  }
});
