import { inject } from '@angular/core';
import {
  type ContentBlock,
  type CustomScreenContent,
  customScreenContent,
  nextBlockId,
  translationsInUse,
} from '../../../../domain/admin/tenants/custom-screen-content.ts';
import { isPrivileged } from '../../../../domain/records/actor.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { excerptOf } from '../../../core/markup/excerpt.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import { iconField } from '../icon-field.ts';
import { screenTranslations } from './screen-translations.ts';

/** On phones the role decides who is offered the switch. */
const onPhones = {
  only: 'sheet',
  right: isPrivileged,
} as const;
const statusChange = { logAs: 'editcustomscreenstaticcontent' } as const;

export const customScreens = kind(customScreenContent, {
  title: 'CUSTOM_SCREEN_STATIC_CONTENTS.CUSTOM_SCREEN_STATIC_CONTENTS',
  base: '/customscreenstaticcontent/customscreenstaticcontent',
  fields: {
    content_page_display_name: { label: 'NEW_VARIABLES.CONTENT_PAGE_NAME' },
    content_page_type: { label: 'NEW_VARIABLES.CONTENT_PAGE_TYPE', pick: 0 },
    ...iconField<CustomScreenContent>('icon', 'CUSTOM_SCREENS.ICON'),
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    content_page_description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    image_path: { label: 'COMMON_BUTTONS.BUTTON_IMAGE', frame: 'free' },
    'icon_image.file_path': { label: 'CUSTOM_SCREENS.SVG_ICON', control: 'file', accept: ['image/svg+xml'] },
    block_details: {
      ...lineTable<ContentBlock, CustomScreenContent>({
        label: 'CUSTOM_SCREENS.BLOCKS',
        name: 'CUSTOM_SCREENS.BLOCK',
        fields: {
          block_name: { label: 'CUSTOM_SCREENS.BLOCK_NAME' },
          display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
          block_description: {
            label: 'COMMON_FIELDS.DESCRIPTION',
            view: { text: ({ values }) => excerptOf(values.block_description ?? '') },
          },
        },
        start: ({ values: { block_details: blocks } }) => ({
          block_id: nextBlockId(blocks ?? []),
          display_sequence: Math.max(0, ...(blocks ?? []).map((block) => Number(block.display_sequence))) + 1,
        }),
        bodyClass: 'modale-popup-open',
        ids: {
          ADD: { dialog: 'blockDetailAddPopUp' },
          EDIT: { dialog: 'blockDetailEditPopUp' },
          DELETE: { dialog: 'blockDetailsRemovePopUp' },
          VIEW: {},
        },
      }),
      // The translations of a removed block go with it.
      changed: ({ values }) => ({
        language_translations: translationsInUse(values.language_translations ?? [], values.block_details ?? []),
      }),
    },
    language_translations: screenTranslations,
  },
  actions: {
    ACTIVATE: { ...onPhones, ...statusChange },
    EDIT: {},
    INACTIVATE: { ...onPhones, ...statusChange },
    VIEW: {},
    CHECKBOX: { only: 'table', ...statusChange },
  },
  list: {
    columns: 'getCustomScreenStaticContentColumnHeaders',
    cells: {
      content_page_type: ({ content_page_type }) =>
        inject(LookupNames).lookupLanguageTranslations(content_page_type?.lookup_id),
    },
    lines: ['content_page_display_name', 'content_page_type'],
    links: ['content_page_display_name'],
    picture: ({ image_path, image_name }) => image_name && `${image_path}/${image_name}`,
    track: 'CUSTOM_SCREENS_LIST',
    empty: 'CUSTOM_SCREENS.EMPTY',
  },
  create: {},
  edit: {},
  view: {},
});
