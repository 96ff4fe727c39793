/*
 * Declares a settings page whose value is a list of weighted elements, edited as lines in dialogs.
 * On saving, each line passes through asStored, which rebuilds it from its three edited fields.
 */
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { type LumoraSettingsEntry as Entry, weightCore } from '../../../domain/health/board-settings.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { settings } from '../../framework/settings/settings.ts';

interface Weightages {
  entries: Entry[];
}

/**
 * Repeats the chosen element and the switch in flat fields, so they can't drift from the edited
 * ones: an element with ID 7 that is enabled gives widgetElement 7 and enabledFlag 'Yes'.
 */
const asStored = ({ widget_element_obj, weightage, enabled }: Entry): Entry => ({
  widget_element_obj,
  weightage,
  enabled,
  widgetElement: widget_element_obj.ID,
  widgetElementName: widget_element_obj.NAME,
  enabledFlag: enabled ? 'Yes' : 'No',
});

/** What each element counts on the play board. */
export const lumoraSettings = settings<Weightages>({
  page: 'LUMORA_SETTINGS',
  title: 'COMMON_FIELDS.LUMORA_SETTINGS',
  base: '/configoptions/lumorasettings',
  module: 'lumorasettings',
  option: configOptionNamesEnum.LUMORA_SETTINGS,
  listAs: 'entries',
  core: weightCore,
  fields: {
    entries: lineTable<Entry, Weightages>({
      label: 'COMMON_FIELDS.LUMORA_SETTINGS',
      name: 'COMMON_FIELDS.BASE_WIDGET_ELEMENT',
      ids: {
        ADD: { dialog: 'exampleModal1' },
        EDIT: { dialog: 'exampleModal2' },
        DELETE: { dialog: 'exampleModal3' },
      },
      fields: {
        widget_element_obj: { label: 'COMMON_FIELDS.BASE_WIDGET_ELEMENT', query: () => [['measured', true]] },
        weightage: { label: 'COMMON_FIELDS.WEIGHTAGE' },
        enabled: { label: 'COMMON_FIELDS.ENABLED' },
      },
    }),
  },
  // A list that is missing is saved as an empty one.
  body: ({ values }) => ({ entries: (values.entries ?? []).map(asStored) }),
});
