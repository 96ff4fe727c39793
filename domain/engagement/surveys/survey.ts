import { nameMaxLength } from '../../constants/figures.ts';
import { flag, image, lines, number, text, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';
import {
  type Consultation,
  CONSULTATION_INDEXES,
  consultationFields,
  consultationPeriod,
  consultationRules,
  consultationTabs,
  mayRemoveSurvey,
  type Participation,
  participationCore,
} from '../consultations/consultation.ts';
import { FEWEST_ANSWERS, type SurveyAnswer, type SurveyQuestion } from './questions.ts';

export interface Survey extends Consultation {
  survey_name: string;
  surveyQuestionsObj: SurveyQuestion[];
  /** The status as the list's switch last set it. */
  survey_status?: LookupRef;
  survey_image_path?: string;
  survey_image_name?: string;
  count_responses?: number;
  /** In replies. */
  surveyVoteEnable?: boolean;
  /** How many of the people addressed have not responded; for those who run it. */
  count_pending?: number;
}

export interface SurveyResponse extends Participation {
  survey: { survey_id: number; survey_name: string; survey_organizer: number };
  /** Each answered question once, with the chosen answers alone. */
  survey_questions: SurveyQuestion[];
}

export const LONGEST_QUESTION = 400;
export const LONGEST_ANSWER = 200;

const removal = { right: 'DELETE', when: mayRemoveSurvey } as const;

export const survey = core<Survey>({
  path: 'surveys',
  display: 'survey_name',
  search: ['survey_name', 'description', 'organizer.f_name', 'organizer.l_name'],
  page: 'SURVEYS',
  fields: {
    survey_name: text({ required: true, max: nameMaxLength }),
    ...consultationFields('ENTERPRISE_STATUSES'),
    survey_image_path: image('surveyImage', 'survey_image_name'),
    surveyQuestionsObj: lines<SurveyQuestion>({
      min: 1,
      max: 100,
      fields: {
        survey_question: text({ required: true, max: LONGEST_QUESTION }),
        multi_select_option: flag(true),
        must_answer: flag(true),
        survey_answers: lines<SurveyAnswer>({
          withoutIds: true,
          min: FEWEST_ANSWERS,
          max: 50,
          fields: { survey_answer_id: number(), survey_answer: text({ required: true, max: LONGEST_ANSWER }) },
        }),
      },
    }),
    is_canceled: flag(false, { owned: true }),
    is_deleted: flag(false, { owned: true }),
    tally: object({ owned: true }),
    count_responses: number({ owned: true }),
  },
  actions: {
    ...consultationRules<Survey>(({ count_responses }) => count_responses, 'CANCELLED'),
    DELETE: removal,
    discard: removal,
  },
  rules: [consultationPeriod],
  owners: ['organizer.user_profile_id'],
  indexed: CONSULTATION_INDEXES,
  tabs: consultationTabs,
  tiles: {
    TOTAL_SURVEYS: {},
    TOTAL_SURVEYS_ONGOING: consultationTabs.ACTIVE,
    TOTAL_SURVEYS_FUTURE: consultationTabs.FUTURE,
    TOTAL_SURVEYS_CLOSED: consultationTabs.CLOSED,
  },
});

export const surveyResponse = core<SurveyResponse>({
  ...participationCore,
  path: 'surveyresponses',
  page: 'SURVEY',
  counters: [{ on: survey, by: 'consultation_id', count: { count_responses: () => true } }],
});
