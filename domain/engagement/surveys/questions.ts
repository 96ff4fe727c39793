export interface SurveyAnswer {
  survey_answer_id?: number | null;
  survey_answer: string;
  /** In a read for the results. */
  answercount?: number;
}

export interface SurveyQuestion {
  _id?: number;
  survey_question: string;
  multi_select_option: boolean;
  must_answer: boolean;
  survey_answers: SurveyAnswer[];
  /** In a read for the results. */
  questioncount?: number;
  /** In a response. */
  survey_question_id?: number;
}

/** The ids of the chosen answers, by the id of their question. */
export type Choices = Readonly<Record<number, readonly number[]>>;

export const FEWEST_ANSWERS = 2;
const MESSAGES = 'COMMON_VALIDATION_MESSAGES';
const BLANK_ANSWER = 'SURVEYS.BLANK_ANSWER';

export const newAnswer = (): SurveyAnswer => ({ survey_answer_id: null, survey_answer: '' });
export const newQuestion = (): SurveyQuestion => ({
  survey_question: '',
  multi_select_option: true,
  must_answer: true,
  survey_answers: [newAnswer()],
});

const hasText = ({ survey_question }: SurveyQuestion) => !!survey_question.trim();
const hasBlankAnswer = ({ survey_answers }: SurveyQuestion) =>
  survey_answers.some(({ survey_answer }) => !survey_answer.trim());

/** The text key of what keeps a question from being complete. */
export function questionFault(question: SurveyQuestion): string {
  if (!hasText(question)) return `${MESSAGES}.VALID_NOBLANK_QUESTION`;
  if (hasBlankAnswer(question)) return BLANK_ANSWER;
  return question.survey_answers.length < FEWEST_ANSWERS ? `${MESSAGES}.VALID_FILL_NUMBER_OF_ANSWERS` : '';
}

/** Every question is judged, but only blank answers up to the one at `place` hold it back. An edit ignores blank questions. */
export function beforeAddingAnswer(questions: readonly SurveyQuestion[], place: number, isEdit: boolean) {
  const lacksText = (question: SurveyQuestion) => !isEdit && !hasText(question);
  const lacksAnswer = (question: SurveyQuestion) => !lacksText(question) && hasBlankAnswer(question);
  return {
    faults: questions.map((question) => {
      if (lacksText(question)) return `${MESSAGES}.VALID_FILL_QUESTION_FIELD`;
      return lacksAnswer(question) ? BLANK_ANSWER : '';
    }),
    mayAdd: !lacksText(questions[place]!) && !questions.slice(0, place + 1).some(lacksAnswer),
  };
}

/** The chosen answers that the question still takes: its organizer may have changed it since it was opened. */
export function keptChoices({ _id, survey_answers, multi_select_option }: SurveyQuestion, choices: Choices) {
  const kept = (choices[_id!] ?? []).filter((id) => survey_answers.some((one) => one.survey_answer_id === id));
  return multi_select_option || kept.length === 1 ? kept : [];
}

/** The questions that were touched, each with its chosen answers alone. */
export const answeredQuestions = (questions: readonly SurveyQuestion[], choices: Choices): SurveyQuestion[] =>
  questions
    .filter(({ _id }) => choices[_id!])
    .map((question) => ({
      ...question,
      survey_question_id: question._id,
      survey_answers: question.survey_answers.filter((one) =>
        keptChoices(question, choices).includes(one.survey_answer_id!),
      ),
    }));

/** The text key of why these choices can't be sent. */
export function responseFault(questions: readonly SurveyQuestion[], choices: Choices): string | undefined {
  const isAnswered = (question: SurveyQuestion) => !!keptChoices(question, choices).length;
  if (questions.some((question) => question.must_answer && !isAnswered(question)))
    return `${MESSAGES}.VALID_ANSWERS_TO_MANDATORY_QUESTIONS`;
  return questions.some(isAnswered) ? undefined : `${MESSAGES}.VALID_ANSWER_CANNOT_BE_BLANK`;
}

/** What a response adds to the survey's tally. Questions and answers take their ids from one sequence. */
export const countedIds = (answered: readonly SurveyQuestion[]): number[] =>
  answered.flatMap(({ _id, survey_answers }) =>
    survey_answers.length ? [_id!, ...survey_answers.map(({ survey_answer_id }) => survey_answer_id!)] : [],
  );
