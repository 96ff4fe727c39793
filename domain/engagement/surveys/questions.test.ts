import { expect, it } from 'vitest';
import { displayStatus } from '../consultations/consultation.ts';
import {
  answeredQuestions,
  beforeAddingAnswer,
  questionFault,
  responseFault,
  type SurveyQuestion,
} from './questions.ts';

const asked = (survey_question: string, answers: string[], _id = 1, must_answer = true): SurveyQuestion => ({
  _id,
  survey_question,
  must_answer,
  multi_select_option: true,
  survey_answers: answers.map((survey_answer, i) => ({ survey_answer_id: _id * 10 + i, survey_answer })),
});
const short = (key = '') => key.replace('COMMON_VALIDATION_MESSAGES.VALID_', '');

it.each([
  [{}, '09:59', 'YET_TO_START'],
  [{}, '10:00', 'IN_PROGRESS'],
  [{}, '12:00', 'CLOSED'],
  [{ is_enabled: false }, '13:00', 'NA'],
  [{ is_enabled: false, is_canceled: true }, '11:00', 'CANCELED'],
])('a window from 10 to 12 with %o at %s is %s', (flags, time, status) => {
  const window = { is_enabled: true, start_datetime: '2027-01-01T10:00Z', end_datetime: '2027-01-01T12:00Z' };
  expect(displayStatus({ ...window, ...flags }, new Date(`2027-01-01T${time}Z`))).toBe(status);
});

it.each([
  [asked(' ', ['a', 'b']), 'NOBLANK_QUESTION'],
  [asked('Q', ['a', ' ']), 'SURVEYS.BLANK_ANSWER'],
  [asked('Q', ['a']), 'FILL_NUMBER_OF_ANSWERS'],
  [asked('Q', ['a', 'b']), ''],
])('finds what a question lacks (%#)', (question, fault) => expect(short(questionFault(question))).toBe(fault));

it.each([
  [0, false, true, ['', 'SURVEYS.BLANK_ANSWER', '', 'FILL_QUESTION_FIELD']],
  [2, false, false, ['', 'SURVEYS.BLANK_ANSWER', '', 'FILL_QUESTION_FIELD']],
  [0, true, true, ['', 'SURVEYS.BLANK_ANSWER', '', '']],
])('only blank answers up to question %i hold a new answer back (edit: %s)', (place, isEdit, may, expected) => {
  const questions = [asked('A', ['a']), asked('B', ['']), asked('C', ['c']), asked('', ['d'])];
  const { mayAdd, faults } = beforeAddingAnswer(questions, place, isEdit);
  expect([mayAdd, faults.map(short)]).toEqual([may, expected]);
});

const [needed, optional] = [asked('A', ['a', 'b']), asked('B', ['c', 'd'], 2, false)];
it.each([
  [[needed, optional], { 2: [20] }, 'ANSWERS_TO_MANDATORY_QUESTIONS'],
  [[needed, optional], { 1: [] }, 'ANSWERS_TO_MANDATORY_QUESTIONS'],
  // An answer that the question had when it was opened.
  [[needed, optional], { 1: [19], 2: [20] }, 'ANSWERS_TO_MANDATORY_QUESTIONS'],
  // Both were chosen while it took several.
  [[{ ...needed, multi_select_option: false }], { 1: [10, 11] }, 'ANSWERS_TO_MANDATORY_QUESTIONS'],
  [[needed, optional], { 1: [10], 2: [] }, ''],
  [[optional], { 2: [] }, 'ANSWER_CANNOT_BE_BLANK'],
  [[optional], { 2: [21] }, ''],
])('judges a response (%#)', (questions, choices, fault) =>
  expect(short(responseFault(questions, choices))).toBe(fault),
);

it('sends a question whose answers were all unticked without any', () => {
  expect(answeredQuestions([needed, optional], { 1: [11, 10], 2: [] })).toMatchObject([
    { survey_question_id: 1, survey_answers: [{ survey_answer: 'a' }, { survey_answer: 'b' }] },
    { survey_question_id: 2, survey_answers: [] },
  ]);
});
