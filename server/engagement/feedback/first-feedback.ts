import { feedback } from '../../../domain/engagement/feedback/feedback.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { objectTypeOf } from '../../notifications/index.ts';
import { demoCommunity } from '../../social/index.ts';

interface Story {
  readonly by: string;
  readonly group: string;
  readonly daysAgo: number;
  readonly type: string;
  readonly status: string;
  readonly title: string;
  readonly message: string;
  readonly done?: readonly string[];
}

const STORIES: readonly (readonly [enterprise: number, handler: string, stories: readonly Story[]])[] = [
  [
    1,
    'ridge.admin',
    [
      {
        by: 'ridge.member',
        group: 'Science Club',
        daysAgo: 1,
        type: 'SUGGESTION',
        status: 'OPEN',
        title: 'A second afternoon in the lab',
        message:
          'Lab 2 is free on Mondays. With a second afternoon the weather station would be ready before the fair.',
      },
      {
        by: 'ridge.member',
        group: 'Basketball',
        daysAgo: 9,
        type: 'PROBLEM',
        status: 'IN_PROGRESS',
        title: 'Training ends after the last bus',
        message: 'On Thursdays we finish at 18:30, and the last bus leaves at 18:20.',
        done: ['Asked the coach whether training can start earlier.', 'Wrote to the bus company about a later stop.'],
      },
      {
        by: 'paula.fernandes',
        group: 'Choir',
        daysAgo: 20,
        type: 'PRAISE',
        status: 'CLOSED',
        title: 'A wonderful concert',
        message: 'Please pass on our thanks to everybody who sang.',
        done: ['Passed on to Ms Adler and the choir.'],
      },
    ],
  ],
  [
    3,
    'harbour.admin',
    [
      {
        by: 'harbour.employee',
        group: 'Hall 3',
        daysAgo: 6,
        type: 'PROBLEM',
        status: 'RESOLVED',
        title: 'Handover notes come too late',
        message: 'The late shift’s notes reach us after we have started.',
        done: ['Notes are now due half an hour before the shift ends.'],
      },
    ],
  ],
];

export default seed('feedback', 32, async ({ work, addAll, enterprise, lookup, daysFromNow }) => {
  for (const [id, handler, stories] of STORIES) {
    const { author, group } = await demoCommunity(work, id);
    const { user_id, f_name, l_name } = author(handler);
    await addAll(
      feedback,
      stories.map((story) => ({
        enterprise: enterprise(id),
        created_by: author(story.by),
        createdAt: daysFromNow(-story.daysAgo, 10),
        feedback_date: daysFromNow(-story.daysAgo, 0),
        object: {
          object_type: objectTypeOf(work, 'GROUP'),
          object_id: group(story.group)._id,
          object_name: story.group,
        },
        feedback_type: lookup('FEEDBACK_TYPES', story.type),
        feedback_status: lookup('FEEDBACK_STATUSES', story.status),
        feedback_message_title: story.title,
        feedback_message: story.message,
        actions: (story.done ?? []).map((action_taken, step) => ({
          action_taken,
          action_taken_date: daysFromNow(step + 1 - story.daysAgo, 9),
          action_taken_by: { user_id, f_name, l_name },
        })),
      })),
    );
  }
});
