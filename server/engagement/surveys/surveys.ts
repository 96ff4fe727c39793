import { list } from '../../../domain/records/fields.ts';
import { organizerIdOf } from '../../../domain/engagement/consultations/consultation.ts';
import {
  answeredQuestions,
  type Choices,
  countedIds,
  responseFault,
  type SurveyQuestion,
} from '../../../domain/engagement/surveys/questions.ts';
import { survey, type Survey, surveyResponse, type SurveyResponse } from '../../../domain/engagement/surveys/survey.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { given, notValid, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { supplement } from '../../engine/records/supplement.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import type { Work } from '../../engine/work.ts';
import { withdraw } from '../../notifications/index.ts';
import { activeMemberIds } from '../../social/index.ts';
import {
  answering,
  by,
  changedMeanwhile,
  type ConsultationKind,
  consultationOptions,
  groupIdsIn,
  isRunByCaller,
  of,
  organizedBy,
  participationOptions,
  verifying,
  visibleConsultations,
} from '../consultations/consultation-collection.ts';

const kind: ConsultationKind = {
  core: survey,
  participations: surveyResponse,
  page: 'SURVEYS',
  statuses: 'ENTERPRISE_STATUSES',
  counter: 'count_responses',
  flag: 'surveyVoteEnable',
  invitation: {
    en: '{actor} invites you to the survey {name}',
    hd: '{actor} ने आपको सर्वेक्षण {name} में आमंत्रित किया',
    sp: '{actor} te invita a la encuesta {name}',
    te: '{actor} మిమ్మల్ని {name} సర్వేకు ఆహ్వానించారు',
  },
};
const shared = consultationOptions<Survey>(kind);

/**
 * A changed answer gets a new id, and so do all answers to a changed question: a response page that was opened before the
 * edit can't choose them unseen.
 */
async function numberAnswers(questions: SurveyQuestion[], work: Work, stored: SurveyQuestion[] = []) {
  const fresh = await work.records.nextIds(questions.flatMap(({ survey_answers }) => survey_answers).length);
  for (const { _id, survey_question, survey_answers } of questions) {
    const before = stored.find((one) => one._id === _id && one.survey_question === survey_question)?.survey_answers;
    for (const [place, answer] of survey_answers.entries()) {
      const old = before?.[place];
      answer.survey_answer_id = old?.survey_answer === answer.survey_answer ? old.survey_answer_id : fresh.shift();
    }
  }
}

const entriesOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Only ids are read from the body; the texts are the survey's own. */
function choicesIn(answered: unknown, questions: readonly SurveyQuestion[]): Choices {
  const choices: Record<number, number[]> = {};
  for (const sent of entriesOf(answered)) {
    const question = questions.find(({ _id }) => _id === valueAt(sent, 'survey_question_id'));
    const ids = entriesOf(valueAt(sent, 'survey_answers')).map((one) => Number(valueAt(one, 'survey_answer_id')));
    const offered = question?.survey_answers.map(({ survey_answer_id }) => survey_answer_id);
    if (!question || !ids.every((id) => offered!.includes(id))) throw changedMeanwhile();
    if (!question.multi_select_option && ids.length > 1) throw notValid('survey_answers');
    choices[question._id!] = ids;
  }
  return choices;
}

export default [
  collection<Survey>(survey, {
    ...shared,
    sortAs: { startdatetime_zone: 'start_datetime', enddatetime_zone: 'end_datetime' },
    hidden: async ({ work, record: one }) => (one && (await isRunByCaller(one, work, survey)) ? [] : ['tally']),
    async beforeWrite(write) {
      const { draft, work, before } = write;
      if (draft.status && 'is_enabled' in draft) draft.survey_status = draft.status;
      await shared.beforeWrite(write);
      if (draft.surveyQuestionsObj) await numberAnswers(draft.surveyQuestionsObj, work, before?.surveyQuestionsObj);
    },
    reads: { ...shared.reads, verify: verifying(kind, (data) => ({ data })) },
    actions: {
      ...shared.actions,
      respond: answering(kind, 'RESPOND', { survey_questions: list() }, (one: Survey, { survey_questions: sent }) => {
        const choices = choicesIn(sent, one.surveyQuestionsObj);
        const fault = responseFault(one.surveyQuestionsObj, choices);
        if (fault) throw new Refusal(400, 'Not a complete answer', { text: fault });
        const survey_questions = answeredQuestions(one.surveyQuestionsObj, choices);
        const named = { survey_id: one._id, survey_name: one.survey_name, survey_organizer: organizerIdOf(one) };
        return { fields: { survey: named, survey_questions }, counted: countedIds(survey_questions) };
      }),
      discard: {
        bodyFlag: 'is_deleted',
        async run({ work, record }) {
          const { _id } = given(record);
          await withdraw(work, { page: kind.page, id: _id });
          // Its groups can be deleted from now on.
          await work.records.update(survey, _id, { is_deleted: true, group: [] });
          return { _id };
        },
      },
    },
  }),

  supplement(survey, async (one, work) => {
    if (!(await isRunByCaller(one, work, survey))) return {};
    const counted = (id?: number | null) => one.tally?.[id!] ?? 0;
    const addressed = await activeMemberIds(work, groupIdsIn(one));
    const responded = await work.records.count(surveyResponse, {
      all: [of(one._id), { path: 'created_by._id', is: addressed }],
    });
    return {
      count_pending: addressed.length - responded.total,
      surveyQuestionsObj: one.surveyQuestionsObj.map((question) => ({
        ...question,
        questioncount: counted(question._id),
        survey_answers: question.survey_answers.map((answer) => ({
          ...answer,
          answercount: counted(answer.survey_answer_id),
        })),
      })),
    };
  }),

  collection<SurveyResponse>(surveyResponse, {
    ...participationOptions,
    async visible({ work }) {
      const { profileId } = work.caller;
      const own = { all: [organizedBy(profileId), await visibleConsultations(work, survey)] };
      const organized = of([...(await work.records.ids(survey, own))]);
      return { any: [by(profileId), organized, await whereCallerOversees(work, 'SURVEYS', 'EDIT')] };
    },
  }),
];
