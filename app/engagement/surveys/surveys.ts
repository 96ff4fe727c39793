import { inject } from '@angular/core';
import { pageEnum } from '../../../domain/constants/pages.ts';
import { isOn, isOver, organizerIdOf, runs } from '../../../domain/engagement/consultations/consultation.ts';
import { answeredQuestions, type Choices, newQuestion } from '../../../domain/engagement/surveys/questions.ts';
import { survey, type Survey, surveyResponse } from '../../../domain/engagement/surveys/survey.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { RowContexts } from '../../framework/table/row-contexts.ts';
import { consultationActions } from '../consultations/consultation-actions.ts';
import {
  audienceFields,
  extending,
  toRead,
  unlessEmpty,
  withAccount,
  withOrganizerId,
} from '../consultations/consultation-fields.ts';
import { CONSULTATION_LINES, consultationList } from '../consultations/consultation-list.ts';
import { participants } from '../consultations/participants.ts';

const BASE = '/surveys/surveys';
const shared = consultationActions<Survey>(({ count_responses }) => count_responses);

const isMineToRun = (one?: Survey) => !!one && runs(one, inject(RowContexts).now());
const choicesOf = ({ values }: FormContext<Survey>) => (values['$choices'] ?? {}) as Choices;

async function setStatus({ _id, enterprise }: Survey, isActive: boolean, more: object = {}): Promise<unknown> {
  const client = inject(Collections).of(survey);
  const statuses = await inject(ConfigurationService).lookupOptions(
    'ENTERPRISE_STATUSES',
    '',
    enterprise.enterprise_id,
  );
  const { lookup_id, lookup_name } = statuses.find((one) => one.lookup_name === (isActive ? 'ACTIVE' : 'INACTIVE'))!;
  return client.patch(_id, { status: { lookup_id, lookup_name }, ...more });
}
const activated = (isActive: boolean) => `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${isActive ? 'ACTIVATE' : 'INACTIVATE'}`;

const changeStatus = (isActive: boolean): RecordAction<Survey> => ({
  only: 'view',
  label: `COMMON_BUTTONS.BUTTON_${isActive ? 'ACTIVATE' : 'INACTIVATE'}`,
  icon: isActive ? 'circle-check' : 'ban',
  right: 'EDIT',
  when: (one) => isOn(one) !== isActive,
  // The status may be active already, and sent alone it would be an edit, which isn't possible after the first answer.
  send: (one) => setStatus(one, isActive, isActive ? { is_enabled: true } : {}),
  toast: activated(isActive),
  after: 'back',
  logAs: 'update',
});

const questions = {
  label: 'COMMON_BLOCK_TITLES.QUESTIONS',
  control: () => import('./questions-field.component.ts').then((file) => file.QuestionsFieldComponent),
  readsItself: true,
  wide: true,
};
const respondents = listBlock<Survey, object>(
  participants(surveyResponse, survey, 'COMMON_PAGE_TITLES.PARTICIPANTS') as never,
  {
    when: ({ record }) => isMineToRun(record),
  },
);

export const surveys = kind(survey, {
  title: 'COMMON_PAGE_TITLES.SURVEYS',
  recordTitle: 'COMMON_PAGE_TITLES.SURVEY',
  base: BASE,
  paths: { list: `${BASE}/list`, create: `${BASE}/:enterpriseId/create` },
  fields: {
    survey_name: { label: 'SURVEYS.SURVEY_NAME' },
    'enterprise.short_name': { ...shown('COMMON_PAGE_TITLES.ENTERPRISE'), in: ['view'] },
    status: { label: 'CONSULTATIONS.ACTIVATION', pick: 0, in: ['create'] },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', when: unlessEmpty('description') },
    ...audienceFields<Survey>(survey),
    survey_image_path: {
      label: 'CONSULTATIONS.PICTURE',
      frame: 'free',
      when: unlessEmpty('survey_image_name'),
    },
    surveyQuestionsObj: questions,
    $participants: respondents,
  },
  actions: {
    RESPONSE: {
      label: 'SURVEYS.RESPOND',
      right: 'RESPOND',
      when: ({ surveyVoteEnable }) => !!surveyVoteEnable,
      guest: 'sign-in',
      go: (one, { pathTo }) => pathTo('response', one),
      view: true,
    },
    VIEW: {},
    RESULTS: {
      label: 'CONSULTATIONS.RESULTS',
      icon: 'chart-column',
      right: 'VIEW',
      when: isMineToRun,
      go: ({ _id }) => `${BASE}/${_id}/results`,
      view: true,
    },
    EDIT: shared.edit,
    EXTEND: shared.extend,
    CHECKBOX2: {
      right: 'EDIT',
      appliesTo: (one, { now }) => !isOver(one, now),
      send: (one) => setStatus(one, !one.is_enabled, { is_enabled: !one.is_enabled }),
      toast: ({ is_enabled }) => activated(!is_enabled),
      logAs: 'surveysCheckBoxChange',
    },
    ACTIVATE: changeStatus(true),
    INACTIVATE: changeStatus(false),
    CANCELLED: { ...shared.cancel, view: false },
    DELETE: {
      ...shared.remove,
      view: { go: ({ _id }) => `${BASE}/${_id}/delete`, confirm: undefined, toast: undefined, after: 'stay' },
    },
    BACK: { label: 'COMMON_BUTTONS.BUTTON_CLOSE' },
  },
  list: {
    ...consultationList<Survey>('startdatetime_zone', 'enddatetime_zone'),
    columns: 'getsurveysColumnHeaders',
    rowPage: pageEnum.Surveys,
    lines: ['survey_name', ...CONSULTATION_LINES],
    links: ['survey_name'],
    picture: ({ survey_image_path: folder, survey_image_name: name }) => (name ? `${folder}/${name}` : undefined),
    tiles: true,
    empty: 'SURVEYS.EMPTY',
  },
  create: { start: () => ({ surveyQuestionsObj: [newQuestion()] }) },
  edit: { start: withOrganizerId, title: ({ survey_name }) => survey_name },
  view: {},
  variants: {
    extend: extending<Survey>(0, ['enterprise.short_name'], {
      ...toRead('survey_name'),
      surveyQuestionsObj: { locked: true },
    }),
    response: {
      saves: 'edit',
      label: 'SURVEYS.RESPOND',
      right: withAccount('RESPOND'),
      action: 'respond',
      only: [],
      fields: {
        ...toRead('description', 'organizer', 'end_datetime', 'survey_image_path'),
        $choices: {
          label: 'COMMON_BLOCK_TITLES.QUESTIONS',
          control: () => import('./survey-respond.component.ts').then((file) => file.SurveyRespondComponent),
          wide: true,
        },
      },
      body: (context) => {
        const one = context.record!;
        return {
          enterprise: one.enterprise,
          survey: { survey_id: one._id, survey_name: one.survey_name, survey_organizer: organizerIdOf(one) },
          survey_questions: answeredQuestions(one.surveyQuestionsObj, choicesOf(context)),
        };
      },
      buttons: [{ label: 'COMMON_BUTTONS.BUTTON_SUBMIT', when: ({ record }) => !!record?.surveyVoteEnable }],
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_RESPOND',
    },
  },
});

const place = { base: BASE, paths: surveys.paths };

export const surveyResults = mount(surveys, {
  ...place,
  view: { label: 'CONSULTATIONS.RESULTS' },
  fields: {
    $results: {
      block: () => import('./survey-results.component.ts').then((file) => file.SurveyResultsComponent),
      when: ({ record }) => isMineToRun(record),
    },
    $participants: respondents,
    surveyQuestionsObj: questions,
  },
  actions: {
    VIEW: {},
    CANCELLED: shared.cancel,
    CHECKBOX2: { ...shared.enable, view: true },
    DELETE: shared.remove,
  },
});

/** Shows the survey once more, and marks it as deleted. */
export const surveyDeletion = mount(surveys, {
  ...place,
  view: { label: 'COMMON_BUTTONS.BUTTON_DELETE' },
  fields: { ...surveys.fields, $participants: { ...respondents, in: [] } },
  actions: {
    VIEW: { right: 'DELETE' },
    DISCARD: {
      only: 'view',
      label: 'COMMON_BUTTONS.BUTTON_DELETE',
      icon: 'trash',
      action: 'discard',
      send: () => ({ is_deleted: true }),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DELETE',
      after: 'list',
    },
    BACK: {},
  },
});
