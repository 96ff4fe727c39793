/*
 * Builds two line tables for the facility form: content blocks with their entries, and the
 * translations of the facility, its blocks and its entries. Dialogs nest, so the helpers at the
 * top climb from a line's values to the facility being filled in, and the selects and checks read
 * the current blocks through them. Blocks and entries are numbered when they are started, and
 * translations refer to them by those numbers. A change to the blocks therefore also recomputes
 * the translations.
 */
import { inject } from '@angular/core';
import type { CustomScreenContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import {
  completedTranslations,
  isTakenBlock,
  nextNumber,
  type FacilityBlockContent,
  type FacilityContentBlock,
  type FacilityTranslation,
} from '../../../domain/facilities/sites/facility-content.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { StaticContentService } from '../../core/configuration/static-content-service.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import type { Options } from '../../framework/forms/form-field.ts';
import { languageField } from '../../framework/lines/language-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { OUTER_VALUES } from '../../framework/references/reference-picker.ts';
import { FacilitySpotlightConfigurationService } from '../spotlights/spotlight-configuration-service.ts';

const NO_DESCRIPTION = 'FACILITY_SPOTLIGHT_CONFIGURATIONS.VALID_PLEASE_ENTER_DESCRIPTION';

const dialogs = (add: string, edit: string, remove: string) => ({
  ADD: { dialog: add },
  EDIT: { dialog: edit },
  DELETE: { dialog: remove },
  VIEW: {},
});

/** The facility as it is being filled in, seen from the dialog of one of its lines. */
function facilityOf<Line>({ values }: FormContext<Line>): Partial<Facility> {
  // In a block's dialog one step outwards reaches the facility; in an entry's dialog the first
  // step reaches the block and the second the facility. With no outer values at all the result is
  // an empty object, so callers can read fields from it without a test.
  const outer = (values[OUTER_VALUES] ?? {}) as Record<string, unknown>;
  // Around an entry is its block, whose own id hides the facility's.
  return outer[OUTER_VALUES] ?? outer;
}
/**
 * The form's own blocks come first, then those of the parent record, then an empty list. Since
 * `??` passes over only null and undefined, a list the user has emptied counts as empty and does
 * not bring the parent's blocks back.
 */
const blocksOf = <Line>(context: FormContext<Line>) =>
  facilityOf(context).custom_content_blocks ?? (context.parent as Facility | undefined)?.custom_content_blocks ?? [];
/**
 * Decides both the label and the source of the options for `link_to_screen.object_id`, so the two
 * cannot disagree.
 */
const leadsToSpotlight = ({ values }: FormContext<FacilityBlockContent>) =>
  values.link_to_screen?.screen_type?.lookup_name === 'FACILITY_SPOTLIGHT';

async function spotlightScreens(context: FormContext<FacilityBlockContent>): Promise<Options> {
  const { _id, facility_name } = facilityOf(context);
  // A facility that is not stored yet has no screens.
  if (!_id) return [];
  // `inject` needs the injection context of the running call, which is gone after an `await`; keep
  // it ahead of any that is added here.
  const service = inject(FacilitySpotlightConfigurationService);
  return service.getScreenTypesData(context.enterprise.enterprise_id, facility_name, 'FACILITY_SPOTLIGHT', _id);
}

async function contentPages({ enterprise }: FormContext<FacilityBlockContent>): Promise<Options> {
  const pages = await inject(StaticContentService).getContentPagesList<CustomScreenContent[]>(enterprise.enterprise_id);
  // Brings the pages into the ID and NAME shape of the select's options; NAME is also what gets
  // stored as `object_name`.
  return pages.map(({ _id, content_page_display_name }) => ({ ID: _id, NAME: content_page_display_name }));
}

const entries = lineTable<FacilityBlockContent, FacilityContentBlock>({
  label: 'FACILITIES.ENTRIES',
  name: 'FACILITIES.ENTRY',
  ids: dialogs('blockContentDetailsAdd', 'blockContentEdit', 'blockContentDelete'),
  columns: ['block_content_title', 'position', 'link_to_screen.screen_type'],
  // Numbers are drawn from the entries in the form together with those of the stored record. An
  // entry removed in the form but still stored thus keeps counting, so its number is taken into
  // account when the next one is chosen.
  start: ({ values, record }) => ({
    block_content_id: nextNumber(
      [...(values.block_content ?? []), ...(record?.block_content ?? [])].map((one) => one.block_content_id),
    ),
  }),
  fields: {
    block_content_title: { label: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.BLOCK_TITLE' },
    position: { label: 'FACILITIES.POSITION', fixed: ['edit'] },
    'link_to_screen.screen_type': {
      label: 'FACILITIES.SCREEN_TYPE',
      fixed: ['edit'],
      clears: ['link_to_screen.object_id', 'link_to_screen.object_name', 'link_to_screen.navigation_id'],
    },
    'link_to_screen.object_id': {
      label: 'FACILITIES.SCREEN',
      relabel: (context) => (leadsToSpotlight(context) ? 'FACILITIES.SCREEN' : 'FACILITIES.CONTENT_PAGE'),
      control: 'select',
      dependsOn: ['link_to_screen.screen_type'],
      options: (context) => (leadsToSpotlight(context) ? spotlightScreens(context) : contentPages(context)),
      // Option ids may be numbers, but the field keeps text: 12 is stored as "12".
      store: ({ ID }) => String(ID),
      // The name is copied beside the id, so that viewing can show it without loading the options
      // again. `navigation_id` follows the same choice, and all three are cleared when the screen
      // type changes.
      changed: ({ values, chosen }) => ({
        'link_to_screen.object_name': chosen('link_to_screen.object_id')?.NAME,
        'link_to_screen.navigation_id': values.link_to_screen?.object_id,
      }),
      view: { text: ({ values }) => values.link_to_screen?.object_name },
    },
    html_content: {
      label: 'FACILITIES.CONTENT',
      required: false,
      // The field is marked as not required, so this check alone reports missing content, in words
      // that depend on the facility: one message if it has a `createdAt`, another if it is still
      // being created.
      check(context) {
        if (context.values.html_content) return undefined;
        return facilityOf(context).createdAt ? NO_DESCRIPTION : 'NEW_VARIABLES.VALID_PLEASE_ENTER_WIDGET_HTML';
      },
    },
  },
});

/**
 * Block names and display sequences share one rule: neither may already be taken in the facility's
 * blocks. The line's whole values are passed along with the field's name, so the comparison has
 * the block's other values at hand.
 */
const ofOneBlock = (name: 'block_name' | 'display_sequence', label: string): KindField<FacilityContentBlock> => ({
  label,
  check: (context) =>
    isTakenBlock(blocksOf(context), context.values, name)
      ? 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS'
      : undefined,
});

export const contentBlocks: KindField<Facility> = {
  ...lineTable<FacilityContentBlock, Facility>({
    label: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.CUSTOM_SCREEN_STATIC_CONTENT',
    name: 'FACILITIES.BLOCK',
    ids: dialogs('customContentAdd', 'customContentEdit', 'customContentDelete'),
    columns: ['block_name', 'display_sequence', '$entries'],
    // The two numbers draw on different lists. `block_id` also counts the stored blocks, because
    // translations refer to it, while `display_sequence` counts only the blocks now in the form,
    // so a removed block no longer affects the order.
    start: ({ values, record }) => ({
      block_id: nextNumber(
        [...(values.custom_content_blocks ?? []), ...(record?.custom_content_blocks ?? [])].map((one) => one.block_id),
      ),
      display_sequence: nextNumber((values.custom_content_blocks ?? []).map((one) => one.display_sequence)),
    }),
    fields: {
      block_name: ofOneBlock('block_name', 'FACILITIES.BLOCK_NAME'),
      display_sequence: ofOneBlock('display_sequence', 'COMMON_FIELDS.DISPLAY_SEQUENCE'),
      $entries: {
        label: 'FACILITIES.ENTRIES',
        in: [],
        view: { text: ({ values }) => values.block_content?.map((one) => one.block_content_title).join(', ') },
      },
      block_content: entries,
    },
  }),
  // An empty table is left out while viewing but stays in the other modes, where the first block
  // has to be added.
  when: ({ mode, values }) => mode !== 'view' || !!values.custom_content_blocks?.length,
  // The translations of a removed block or entry go with it.
  changed: ({ values }) => ({
    language_translations: completedTranslations(
      values.language_translations ?? [],
      values.custom_content_blocks ?? [],
    ),
  }),
};

type Translating = FormContext<FacilityTranslation>;
/**
 * Finds nothing for a translation of the facility itself, which has no `block_id`; `entriesOf`
 * then gives an empty list and the entry select stays hidden.
 */
const blockOf = (context: Translating) =>
  blocksOf(context).find(({ block_id }) => block_id === context.values.block_id);
const entriesOf = (context: Translating) => blockOf(context)?.block_content ?? [];

const descriptions = lineTable<{ block_description: string }, FacilityTranslation>({
  label: 'FACILITIES.DESCRIPTIONS',
  name: 'COMMON_FIELDS.DESCRIPTION',
  ids: { ADD: { dialog: 'descriptionAdd' }, EDIT: { dialog: 'descriptionEdit' } },
  fields: {
    block_description: {
      label: 'COMMON_FIELDS.DESCRIPTION',
      required: false,
      // Text of spaces alone counts as missing: "  " trims to an empty string and is refused.
      check: ({ values }) => (values.block_description?.trim() ? undefined : NO_DESCRIPTION),
    },
  },
});

export const facilityTranslations: KindField<Facility> = {
  ...lineTable<FacilityTranslation, Facility>({
    label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
    name: 'LINES.TRANSLATION',
    ids: dialogs('exampleModal5', 'exampleModal6', 'exampleModal7'),
    columns: ['language', 'block_id', 'block_content_id', 'display_name', 'is_enabled'],
    fields: {
      language: languageField(),
      block_id: {
        label: 'FACILITIES.BLOCK',
        control: 'select',
        fixed: ['edit'],
        // A stored translation shows its block only if it has one. A new one offers the choice as
        // soon as the facility has a block, and leaving it open makes a translation of the
        // facility itself.
        when: (context) => (context.record ? !!context.values.block_id : blocksOf(context).length > 0),
        options: (context) => blocksOf(context).map((one) => ({ ID: one.block_id, NAME: one.block_name })),
        clears: ['block_content_id'],
        view: { text: (context) => blockOf(context)?.block_name },
      },
      block_content_id: {
        label: 'FACILITIES.ENTRY',
        control: 'select',
        fixed: ['edit'],
        // Follows the rule of `block_id` one level down: a new translation gets this select only
        // once the chosen block has entries. Choosing another block clears it, since the entry
        // belonged to the former one.
        when: (context) => (context.record ? !!context.values.block_content_id : entriesOf(context).length > 0),
        dependsOn: ['block_id'],
        options: (context) =>
          entriesOf(context).map((one) => ({ ID: one.block_content_id, NAME: one.block_content_title ?? '' })),
        view: {
          text: (context) =>
            entriesOf(context).find((one) => one.block_content_id === context.values.block_content_id)
              ?.block_content_title,
        },
      },
      display_name: {
        label: 'COMMON_FIELDS.DISPLAY_NAME',
        // The deepest number set decides the label: with `block_id` 2 and no entry it ends in
        // NAME_OF_BLOCK, with an entry as well in NAME_OF_ENTRY, and with neither in
        // NAME_OF_FACILITY.
        relabel: ({ values }) =>
          `FACILITIES.NAME_OF_${values.block_content_id ? 'ENTRY' : values.block_id ? 'BLOCK' : 'FACILITY'}`,
      },
      description: { label: 'COMMON_FIELDS.DESCRIPTION' },
      is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
      descriptions,
    },
  }),
  in: ['edit', 'view'],
  when: ({ mode, values }) => mode !== 'view' || !!values.language_translations?.length,
};
