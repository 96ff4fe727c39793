import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  SETTINGS_GROUPS,
  type SettingsGroup,
  type SettingSwitch,
  switchesAsFlags,
} from '../../../../domain/admin/config/module-settings.ts';
import { staysOn } from '../../../../domain/admin/config/editor-pages.ts';
import type { Flags } from '../../../../domain/admin/config/page-definition.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { flagMatrix } from '../../../framework/controls/flag-matrix.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { KindLayout } from '../../../framework/forms/form-declaration.ts';

/** Module settings keep a group as a list of switches, page definitions as flags by name. */
type Group = readonly SettingSwitch[] | Flags | null | undefined;

export const flagsOf = (group: unknown): Flags =>
  Array.isArray(group) ? switchesAsFlags(group) : ((group ?? {}) as Flags);

/** A switch without a text of its own reads as its name. */
function labelOf(name: string): string {
  const texts = inject(TranslateService);
  const upper = name.toUpperCase();
  const keys = [
    `MODULE_SWITCHES.${name}`,
    `PAGE_HEADER.FILTER_${upper}`,
    `ROLE_RIGHTS.ACTION_${upper}`,
    `PAGE_HEADER.${upper}`,
    `COMMON_BUTTONS.BUTTON_${upper}`,
  ];
  return keys.find((key) => texts.instant(key) !== key) ?? upper[0] + name.slice(1).replaceAll('_', ' ');
}

const boxesOf = (group: Group, pageName: unknown) =>
  Object.keys(flagsOf(group)).map((name, i) => ({
    label: labelOf(name),
    locked: staysOn(String(pageName), name),
    path: Array.isArray(group) ? `${i}.is_enabled` : name,
  }));

export const hasFilters = (values: { readonly actions?: unknown }): boolean =>
  flagsOf(values.actions)['filters'] === true;

function groupField(name: SettingsGroup) {
  const label = `MODULE_GROUPS.${name}`;
  return {
    ...flagMatrix(label, ({ values }) => [
      {
        id: `${name}_tab_id`,
        label,
        rows: [{ flags: boxesOf(values[name] as Group, values['page_name'] ?? valueAt(values, 'module.page_name')) }],
      },
    ]),
    section: 'MODULES.SETTINGS',
    wide: true,
    when: ({ values }: FormContext) => name !== 'filters' || hasFilters(values as object),
    // What was ticked before the group was hidden is kept.
    send: true,
  };
}

/** One collapsed section of check boxes for each of a page's settings groups. */
export const settingsGroups = <T extends Record<SettingsGroup, unknown>>() =>
  Object.fromEntries(SETTINGS_GROUPS.map((name) => [name, groupField(name)])) as object as KindLayout<T>;
