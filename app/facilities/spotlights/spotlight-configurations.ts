import { inject } from '@angular/core';
import { Router } from '@angular/router';
import {
  isUntouched,
  NO_QUESTION,
  questionFault,
  spotlightConfiguration,
  translationsFor,
  type FacilitySpotlightConfiguration,
  type ScreenContent,
} from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import { spotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { blockTable, translationTable } from './configuration-tables.ts';
import { FacilitySpotlightConfigurationService } from './spotlight-configuration-service.ts';
import { enableSwitch, screenPreview } from './spotlights.ts';

type Context = FormContext<FacilitySpotlightConfiguration>;

const BASE = '/screens/:parentId/facilityspotlightconfigurations';
const CONFIGURED = 'FACILITY_SPOTLIGHT_CONFIGURATIONS.CONFIGURED_ALREADY';

const contentOf = ({ values }: Context): ScreenContent => values.spotlight_screen ?? {};

/** The translations of a removed answer or block go with it. */
const keptTranslations = (context: Context) => ({
  language_translations: translationsFor(contentOf(context), context.values.language_translations ?? []),
});

/** The parts of a screen travel under dotted keys, so that an update leaves the screen's id alone. */
function screenParts(context: Context) {
  const { question, answers, block_content } = contentOf(context);
  return {
    'spotlight_screen.question': question ?? '',
    'spotlight_screen.block_content': block_content ?? [],
    'spotlight_screen.answers': !answers || answers.every(isUntouched) ? [] : answers,
  };
}

/** A screen has one configuration: say so before a second form is filled in. */
async function openCreate({ parentQuery, enterprise, pathTo }: PageContext<FacilitySpotlightConfiguration>) {
  const [router, notices, client] = [
    inject(Router),
    inject(UiUtilsService),
    inject(Collections).of(spotlightConfiguration),
  ];
  const { rows } = await client.list([['enterprise.enterprise_id', enterprise.enterprise_id], ...parentQuery]);
  if (rows.length) notices.displayWarningMessage(CONFIGURED);
  else await router.navigateByUrl(pathTo('create'));
}

export const spotlightConfigurations = kind(spotlightConfiguration, {
  title: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.FACILITY_SPOTLIGHT_CONFIGURATIONS',
  recordTitle: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.FACILITY_SPOTLIGHT_CONFIGURATION',
  base: BASE,
  paths: { list: `${BASE}/list`, edit: '/screens/:id/facilityspotlightconfigurations/edit' },
  parent: under(spotlight, {
    key: 'spotlight_screen.screen_id',
    values: ({ _id, facility }) => ({ facility, 'spotlight_screen.screen_id': _id }),
  }),
  fields: {
    $screen: {
      label: 'FACILITY_SPOTLIGHT.FACILITY_SPOTLIGHT',
      control: screenPreview,
      readsItself: true,
      wide: true,
      dependsOn: [],
      derive: ({ parent, record }) =>
        parent ??
        (record &&
          inject(FacilitySpotlightConfigurationService).getFacilitySpotlightView(record.spotlight_screen.screen_id)),
    },
    'spotlight_screen.question': {
      label: 'COMMON_FIELDS.QUESTION',
      wide: true,
      send: false,
      checksAtOnce: true,
      check: (context) => (questionFault(contentOf(context)) === NO_QUESTION ? NO_QUESTION : undefined),
    },
    'spotlight_screen.answers': {
      label: 'COMMON_FIELDS.ANSWER',
      control: () => import('./answers-field.component.ts').then((file) => file.AnswersFieldComponent),
      readsItself: true,
      wide: true,
      send: false,
      when: (context) => context.mode !== 'view' || !!contentOf(context).answers?.length,
      options: ({ enterprise, values: { facility } }) =>
        inject(FacilitySpotlightConfigurationService).getSpotlightScreens(
          enterprise.enterprise_id,
          facility?.facility_name,
          facility?.facility_id,
        ),
      changed: keptTranslations,
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    'spotlight_screen.block_content': { ...blockTable, send: false, changed: keptTranslations },
    language_translations: translationTable,
  },
  sortsSheet: true,
  actions: { CHECKBOX: enableSwitch(), EDIT: {}, VIEW: {} },
  list: {
    columns: 'getFacilitySpotlightConfigurationColumnHeaders',
    lines: ['spotlight_screen.screen_id.screen_display_name', 'facility.facility_name'],
    header: { CREATE: { label: 'COMMON_BUTTONS.BUTTON_CREATE', icon: 'plus', run: openCreate } },
  },
  create: { body: screenParts, codes: { 409: CONFIGURED } },
  edit: { body: screenParts, title: ({ facility }) => facility.facility_name },
  view: {},
});
