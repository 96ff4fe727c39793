import {
  type ContentTranslation,
  type CustomScreenContent,
  isSameTranslation,
} from '../../../../domain/admin/tenants/custom-screen-content.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { languageField } from '../../../framework/lines/language-field.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';

type Context = FormContext<ContentTranslation>;

const screenOf = ({ parent }: Context) => parent as Partial<CustomScreenContent>;
const blocksOf = (context: Context) =>
  (screenOf(context).block_details ?? []).map(({ block_id, block_name }) => ({ ID: block_id, NAME: block_name }));

/** The translations of a custom screen and of its blocks. */
export const screenTranslations = lineTable<ContentTranslation, CustomScreenContent>({
  label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
  name: 'LINES.TRANSLATION',
  fields: {
    language: { ...languageField(), fixed: ['edit'] },
    block_id: {
      label: 'CUSTOM_SCREENS.BLOCK',
      relabel: () => 'CUSTOM_SCREENS.BLOCK_OR_SCREEN',
      control: 'select',
      fixed: ['edit'],
      options: blocksOf,
      changed: ({ chosen }) => ({ block_name: chosen('block_id')?.NAME }),
      view: { text: (context) => blocksOf(context).find(({ ID }) => ID === Number(context.values.block_id))?.NAME },
    },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
  },
  columns: ['language', 'block_id', 'display_name', 'is_enabled'],
  start: ({ values, record }) => ({
    content_page_display_name: values.content_page_display_name || record?.content_page_display_name,
  }),
  rules: [
    (context) =>
      context.mode === 'create' &&
      screenOf(context).language_translations?.some((other) =>
        isSameTranslation(other, context.values as ContentTranslation),
      )
        ? 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS'
        : undefined,
  ],
  bodyClass: 'modale-popup-open',
  ids: {
    ADD: { dialog: 'exampleModal5' },
    EDIT: { dialog: 'exampleModal6' },
    DELETE: { dialog: 'exampleModal7' },
    VIEW: {},
  },
});
