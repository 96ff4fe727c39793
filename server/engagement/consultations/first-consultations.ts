import { withCounted } from '../../../domain/engagement/consultations/consultation.ts';
import { poll, type Poll, pollVote } from '../../../domain/engagement/polls/poll.ts';
import { answeredQuestions, countedIds, type SurveyQuestion } from '../../../domain/engagement/surveys/questions.ts';
import { survey, surveyResponse } from '../../../domain/engagement/surveys/survey.ts';
import { EVERYONE_GROUP_NAME as EVERYONE } from '../../../domain/social/groups/group.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';

interface Story extends Partial<Pick<Poll, 'is_canceled' | 'is_enabled' | 'is_randomize' | 'has_open_option'>> {
  readonly at: number;
  readonly name: string;
  readonly about: string;
  readonly by: string;
  readonly groups: readonly string[];
  /** From and to, in days from now. */
  readonly days: readonly [number, number];
  /** How many have answered. */
  readonly answers?: number;
  /** The question, then its answers. "+" before it allows several, "?" makes it optional. */
  readonly asks: readonly (readonly [string, ...string[]])[];
}

const SURVEYS: readonly Story[] = [
  {
    at: 1,
    name: 'School lunches',
    about: 'The kitchen plans next term’s menu in three weeks. Tell us what should stay and what should go.',
    by: 'ridge.admin',
    groups: [EVERYONE],
    days: [-4, 17],
    answers: 13,
    asks: [
      ['How often do you eat in the canteen?', 'Most days', 'Once or twice a week', 'Rarely', 'Never'],
      ['+What would you like to see more of?', 'Fresh fruit', 'Vegetarian dishes', 'Soups', 'Salad bar', 'Pasta'],
      ['?How long do you usually queue?', 'Under 5 minutes', '5 to 10 minutes', 'Longer'],
    ],
  },
  {
    at: 1,
    name: 'Science fair projects',
    about: 'So that we can order materials in time.',
    by: 'ridge.member',
    groups: ['Science Club'],
    days: [-1, 9],
    asks: [
      ['+Which fields interest you?', 'Weather', 'Robotics', 'Chemistry', 'Astronomy'],
      ['Would you rather work alone or in a team?', 'In a team', 'Alone'],
    ],
  },
  {
    at: 1,
    name: 'Parents’ evening',
    about: 'Help us find the best way to meet next term.',
    by: 'ridge.admin',
    groups: ["Parents' Circle"],
    days: [6, 20],
    asks: [
      ['+Which evenings suit you?', 'Monday', 'Tuesday', 'Thursday'],
      ['How would you like to meet?', 'At school', 'By video call'],
    ],
  },
  {
    at: 1,
    name: 'Getting to school',
    about: 'The town wants to know where a second bus would help.',
    by: 'daniel.reyes',
    groups: ['Class of 2027', 'Basketball'],
    days: [-40, -26],
    answers: 10,
    asks: [
      ['How do you usually get to school?', 'By bus', 'By bike', 'On foot', 'By car'],
      ['?Would you use a later bus after clubs?', 'Yes', 'Sometimes', 'No'],
    ],
  },
  {
    at: 2,
    name: 'Spring planting',
    about: 'Four beds by the boathouse are free this year.',
    by: 'ella.novak',
    groups: ['Garden Club'],
    days: [-2, 12],
    answers: 2,
    asks: [['+What shall we grow?', 'Strawberries', 'Herbs', 'Sunflowers', 'Pumpkins']],
  },
  {
    at: 3,
    name: 'Safety at work',
    about: 'The committee reads the results at its next meeting.',
    by: 'harbour.admin',
    groups: [EVERYONE],
    days: [-5, 16],
    answers: 5,
    asks: [
      ['Do you have the protective gear that you need?', 'Always', 'Mostly', 'Often not'],
      ['+?Which training would help you?', 'First aid', 'Crane signals', 'Fire drill', 'Lifting loads'],
    ],
  },
  {
    at: 4,
    name: 'Volunteering next term',
    about: 'Every hour helps.',
    by: 'ruth.ellison',
    groups: ['Volunteers'],
    days: [-3, 11],
    answers: 2,
    asks: [['+Where could you help?', 'Crossing patrol', 'Lunches', 'Trips']],
  },
];

const POLLS: readonly Story[] = [
  {
    at: 1,
    name: 'Spring play',
    about: 'The Drama Society will stage the winner.',
    by: 'miriam.adler',
    groups: [EVERYONE],
    days: [-2, 12],
    answers: 15,
    is_randomize: true,
    asks: [['Which play would you like to see?', 'The Tempest', 'Peter Pan', 'Treasure Island', 'Pygmalion']],
  },
  {
    at: 1,
    name: 'Away kit',
    about: 'The new shirts are ordered at the end of the month.',
    by: 'ridge.coach',
    groups: ['Basketball'],
    days: [-1, 8],
    answers: 5,
    has_open_option: true,
    asks: [['Which colour should the away kit be?', 'White', 'Orange', 'Sky blue', 'Another colour']],
  },
  {
    at: 1,
    name: 'Leavers’ trip',
    about: 'Three days after the last exam.',
    by: 'ridge.member',
    groups: ['Class of 2027'],
    days: [5, 15],
    asks: [['Where shall we go?', 'The coast', 'The mountains', 'The capital']],
  },
  {
    at: 1,
    name: 'Library hours',
    about: 'We can staff one more hour a day.',
    by: 'ridge.admin',
    groups: [EVERYONE],
    days: [-30, -20],
    answers: 12,
    asks: [['When should the library open longer?', 'After school', 'Before school']],
  },
  {
    at: 1,
    name: 'Winter camp-out',
    about: 'Called off because of the forecast.',
    by: 'grace.liu',
    groups: ['Science Club'],
    days: [-6, 3],
    answers: 2,
    is_canceled: true,
    asks: [['Which night suits you?', 'Friday', 'Saturday']],
  },
  {
    at: 2,
    name: 'Sports day',
    about: 'One new event joins the programme.',
    by: 'sam.whitaker',
    groups: [EVERYONE],
    days: [-1, 10],
    answers: 3,
    asks: [['Which event shall we add?', 'Relay swim', 'Tug of war', 'Sack race']],
  },
  {
    at: 3,
    name: 'Early shift',
    about: 'The result holds from next quarter.',
    by: 'ingrid.solberg',
    groups: ['Hall 3'],
    days: [-2, 9],
    answers: 4,
    asks: [['When should the early shift begin?', '6:00', '6:30', '5:30']],
  },
  {
    at: 4,
    name: 'Next month’s book',
    about: 'The library has six copies of each.',
    by: 'ruth.ellison',
    groups: [EVERYONE],
    days: [-2, 9],
    answers: 2,
    asks: [['What shall we read?', 'Little Women', 'The Secret Garden', 'Kidnapped']],
  },
];

/** The accounts that people try the demo with can still answer what is running. */
const STILL_TO_ANSWER = ['ridge.member', 'ridge.admin', 'harbour.employee', 'demo.user'];
/** Earlier answers are the more popular ones. */
const LEANING = [0, 1, 0, 2, 0, 1, 3, 0, 2, 1, 4];
const leaning = (turn: number, among: number) => LEANING[turn % LEANING.length]! % among;

export default seed('surveys and polls', 32, async ({ work, add, addAll, enterprise, lookup, daysFromNow }) => {
  const communities = new Map<number, Awaited<ReturnType<typeof demoCommunity>>>();
  for (const id of [1, 2, 3, 4]) communities.set(id, await demoCommunity(work, id));
  const ids = await work.records.nextIds(SURVEYS.flatMap(({ asks }) => asks.flat()).length);

  const told = ({ at, name: _name, about, by, groups, days, answers = 0, asks: _asks, ...flags }: Story) => {
    const { author, named, group, members } = communities.get(at)!;
    const people = [...new Set(groups.flatMap(members))].filter((one) => days[1] < 0 || !STILL_TO_ANSWER.includes(one));
    return {
      record: {
        enterprise: enterprise(at),
        description: about,
        organizer: named(by),
        created_by: author(by),
        createdAt: daysFromNow(Math.min(days[0], -1), 7),
        group: groups.map((group_name) => ({ group_id: group(group_name)._id, group_name })),
        start_datetime: daysFromNow(days[0], 8),
        end_datetime: daysFromNow(days[1], 18),
        is_enabled: true,
        is_randomize: false,
        is_canceled: false,
        is_deleted: false,
        ...flags,
      },
      participations: people.slice(0, answers).map((account, turn) => ({
        enterprise: enterprise(at),
        organizer_id: named(by).user_profile_id,
        created_by: author(account),
        createdAt: daysFromNow(days[0], 9 + (turn % 12)),
      })),
    };
  };
  const tallyOf = (counted: number[][]) => counted.reduce(withCounted, {});

  for (const story of SURVEYS) {
    const { record, participations } = told(story);
    const questions = story.asks.map(([question, ...answers]): SurveyQuestion => ({
      _id: ids.shift(),
      survey_question: question.replace(/^[+?]+/, ''),
      multi_select_option: question.startsWith('+'),
      must_answer: !/^\+?\?/.test(question),
      survey_answers: answers.map((survey_answer) => ({ survey_answer_id: ids.shift(), survey_answer })),
    }));
    const responses = participations.map((_, turn) => {
      const choices = questions.flatMap(({ _id, must_answer, multi_select_option, survey_answers }, place) => {
        const turns = multi_select_option ? [turn + place, turn * 3 + 1] : [turn + place];
        const chosen = turns.map((one) => survey_answers[leaning(one, survey_answers.length)]!.survey_answer_id!);
        return must_answer || turn % 3 ? [[_id!, chosen] as const] : [];
      });
      return answeredQuestions(questions, Object.fromEntries(choices));
    });
    const { _id, survey_name } = await add(survey, {
      ...record,
      survey_name: story.name,
      status: lookup('ENTERPRISE_STATUSES', 'ACTIVE'),
      surveyQuestionsObj: questions,
      count_responses: 0,
      tally: tallyOf(responses.map(countedIds)),
    });
    await addAll(
      surveyResponse,
      participations.map((one, turn) => ({
        ...one,
        consultation_id: _id,
        survey: { survey_id: _id, survey_name, survey_organizer: one.organizer_id },
        survey_questions: responses[turn],
      })),
    );
  }

  for (const story of POLLS) {
    const { record, participations } = told(story);
    const [question, ...texts] = story.asks[0]!;
    const poll_options = texts.map((poll_option, poll_option_id) => ({ poll_option_id, poll_option }));
    const chosen = participations.map((_, turn) => leaning(turn, texts.length));
    const { _id, poll_name } = await add(poll, {
      ...record,
      poll_name: story.name,
      status: lookup('POLL_STATUSES', 'ACTIVE'),
      question,
      poll_options,
      count_votes: 0,
      tally: tallyOf(chosen.map((id) => [id])),
    });
    await addAll(
      pollVote,
      participations.map((one, turn) => ({
        ...one,
        consultation_id: _id,
        poll: { poll_id: _id, poll_name },
        poll_option: poll_options[chosen[turn]!],
      })),
    );
  }
});
