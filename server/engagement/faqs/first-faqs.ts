import type { PageKind } from '../../../domain/constants/pages.ts';
import { faq } from '../../../domain/engagement/faqs/faq.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { objectTypeOf } from '../../notifications/index.ts';

const QUESTIONS: readonly (readonly [application: string, page: PageKind, question: string, answer: string])[] = [
  [
    'EVENTS',
    'EVENTS',
    'How do I get a place at an event?',
    'Open the event and choose Register. If the organizer approves requests, you get a notification once you have a place.',
  ],
  [
    'SOCIAL',
    'GROUP',
    'Why can’t I find a group?',
    'Private groups are shown only to their members. Ask the organizer for an invitation.',
  ],
  ['ENGAGEMENT', 'POLLS', 'Can I change my vote?', 'No. Everybody votes once, so take a moment before you send it.'],
  [
    'ENGAGEMENT',
    'SURVEYS',
    'Who sees my answers to a survey?',
    'The survey’s organizer and the administrators. Other members see neither your answers nor the results.',
  ],
  [
    'ENGAGEMENT',
    'FEEDBACK',
    'What happens to my feedback?',
    'The office reads it and notes what was done. Open it in your feedback list to follow each step.',
  ],
];

export default seed('faqs', 32, async ({ work, addAll, enterprise, lookup }) => {
  await addAll(
    faq,
    [1, 2, 3, 4].flatMap((id) =>
      QUESTIONS.map(([application, page, question_statement, answer]) => ({
        enterprise: enterprise(id),
        application: lookup('APPLICATION_NAMES', application),
        module: { page_display_name: '', ...objectTypeOf(work, page) },
        question_statement,
        answer,
        is_enabled: true,
      })),
    ),
  );
});
