/*
 * Declares the two line tables of a spotlight configuration: the blocks of its screen, and the
 * translations of its texts. Lines see the configuration being filled in through `parent`, so a
 * translation can be made for an answer or block that is not saved yet. Each translation concerns
 * one text: an answer, a block, or the question when it names neither. The choices, the original
 * text and the label of the name field all follow that rule.
 */
import { inject } from '@angular/core';
import { nextNumber } from '../../../domain/facilities/sites/facility-content.ts';
import type {
  ConfigurationTranslation,
  FacilitySpotlightConfiguration,
  SpotlightBlock,
} from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { languageField } from '../../framework/lines/language-field.ts';
import { FacilitySpotlightConfigurationService } from './spotlight-configuration-service.ts';

type Translating = FormContext<ConfigurationTranslation>;

/** The configuration as it is being filled in, seen from one of its lines. */
const configurationOf = <Line>({ parent }: FormContext<Line>) =>
  (parent ?? {}) as Partial<FacilitySpotlightConfiguration>;

/**
 * Choices are stored together with their names, so the lines can be shown without loading the
 * options again.
 */
export const blockTable = lineTable<SpotlightBlock, FacilitySpotlightConfiguration>({
  label: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.CUSTOM_SCREEN_STATIC_CONTENT',
  name: 'FACILITIES.BLOCK',
  ids: { VIEW: {} },
  phone: ['block_name', 'position', 'link_to_screen.object_id'],
  // Here `values` are those of the configuration, not of the line. The new id is derived from the
  // ids already in the list, which is empty for a first block.
  start: ({ values }) => ({
    block_id: nextNumber((values.spotlight_screen?.block_content ?? []).map(({ block_id }) => block_id)),
  }),
  fields: {
    block_name: { label: 'FACILITIES.BLOCK_NAME' },
    html_content: { label: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.BUTTON_TEXT' },
    display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
    position: {
      label: 'FACILITIES.POSITION',
      fixed: ['edit'],
      // Keeps the name in step with the position; emptying the choice empties the name too.
      changed: ({ chosen }) => ({ position_type_name: chosen('position')?.NAME }),
    },
    'link_to_screen.screen_type': {
      label: 'FACILITIES.SCREEN_TYPE',
      fixed: ['edit'],
      clears: ['link_to_screen.object_id', 'link_to_screen.object_name'],
      // The target chosen before belongs to the old screen type, so `clears` drops its id and name
      // while this sets the new type's name.
      changed: ({ chosen }) => ({ screen_type_name: chosen('link_to_screen.screen_type')?.NAME }),
    },
    'link_to_screen.object_id': {
      label: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.TARGET',
      control: 'select',
      dependsOn: ['link_to_screen.screen_type'],
      // The possible targets depend on the line's screen type and on the configuration's facility,
      // so both contexts are read here.
      options(context) {
        const { facility } = configurationOf(context);
        return inject(FacilitySpotlightConfigurationService).getScreenTypesData(
          context.enterprise.enterprise_id,
          facility?.facility_name,
          context.values.link_to_screen?.screen_type?.lookup_name,
          facility?.facility_id,
        );
      },
      // Target ids are kept as text whatever the source gives, so 42 is stored as "42".
      store: ({ ID }) => String(ID),
      // This stored name is what the view shows, so it must change along with the id.
      changed: ({ chosen }) => ({ 'link_to_screen.object_name': chosen('link_to_screen.object_id')?.NAME }),
      view: { text: ({ values }) => values.link_to_screen?.object_name },
    },
  },
});

/**
 * Answers without text are left out, since there is nothing to translate.
 */
const answersOf = (context: Translating) =>
  (configurationOf(context).spotlight_screen?.answers ?? [])
    .filter(({ answer }) => answer)
    .map(({ answer_id, answer }) => ({ ID: answer_id, NAME: answer }));
/**
 * Unlike answers, blocks are offered even when their name is empty.
 */
const blocksOf = (context: Translating) =>
  (configurationOf(context).spotlight_screen?.block_content ?? []).map((one) => ({
    ID: one.block_id,
    NAME: one.block_name,
  }));

/** An entry translates one text, so choosing an answer empties the block, and the other way round. */
const subject = (name: 'answer_id' | 'block_id', label: string, choices: typeof answersOf) =>
  ({
    label,
    control: 'select',
    fixed: ['edit'],
    // A new entry offers the field only if there is something to choose. Later it appears only if
    // the entry refers to this kind of text, so a translation of the question shows neither field.
    when: (context: Translating) => (context.mode === 'create' ? choices(context).length > 0 : !!context.values[name]),
    options: choices,
    // Not `clears`, which cascades and would come back to this field.
    changed: () => (name === 'answer_id' ? { block_id: null } : { answer_id: null }),
    view: { text: (context: Translating) => choices(context).find(({ ID }) => ID === context.values[name])?.NAME },
  }) as const;

/**
 * `$subject` serves as a column only: its empty `in` keeps it out of the forms, where the answer
 * and block fields take its place.
 */
export const translationTable = lineTable<ConfigurationTranslation, FacilitySpotlightConfiguration>({
  label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
  name: 'LINES.TRANSLATION',
  ids: { VIEW: {} },
  columns: ['language', '$subject', 'display_name', 'is_enabled'],
  phone: ['language', 'display_name', 'is_enabled'],
  fields: {
    language: { ...languageField(), fixed: ['edit'] },
    $subject: {
      label: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.ORIGINAL',
      in: [],
      view: {
        // Finds the original text in the configuration as it is now. An entry with `answer_id` 2
        // shows the text of answer 2, one with only a `block_id` shows that block's name, and one
        // with neither shows the question.
        text({ values: { answer_id, block_id }, parent }) {
          const { question, answers, block_content } = (parent as FacilitySpotlightConfiguration).spotlight_screen;
          // An answer that has since been removed gives undefined, not the question, so the entry
          // doesn't seem to translate something else.
          if (answer_id) return answers?.find((one) => one.answer_id === answer_id)?.answer;
          return block_id ? block_content?.find((one) => one.block_id === block_id)?.block_name : question;
        },
      },
    },
    answer_id: subject('answer_id', 'COMMON_FIELDS.ANSWER', answersOf),
    block_id: subject('block_id', 'FACILITIES.BLOCK', blocksOf),
    display_name: {
      label: 'COMMON_FIELDS.DISPLAY_NAME',
      // Tests the answer, then the block, then falls back to the question, in the same order as
      // `$subject`, so that the label and the original text agree.
      relabel: ({ values }) =>
        `FACILITY_SPOTLIGHT_CONFIGURATIONS.NAME_OF_${values.answer_id ? 'ANSWER' : values.block_id ? 'BLOCK' : 'QUESTION'}`,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
});
