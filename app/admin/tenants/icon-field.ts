/*
 * Builds the form field for choosing an icon, with a path that decides where in the record the
 * choice lives. Icon name and display name are stored side by side: the field itself holds the
 * name, and each change also updates the display name. Loading, sending and viewing all read the
 * pair through iconIn.
 */
import { inject } from '@angular/core';
import type { ChosenIcon } from '../../../domain/admin/tenants/chosen-icon.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import type { Option } from '../../framework/controls/option.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import { withValue } from '../../framework/forms/form-store.ts';

const WHOLE_CATALOGUE = 'api/v1/uiicons?type=drop&limit=500';

/** A choice from the icon catalogue, kept at `path` as a `ChosenIcon` with the icon's name without "fa-". */
export function iconField<T>(path: string, label: string): KindLayout<T> {
  // Gives an empty object when nothing is stored at the path, so callers can read its properties
  // without a check.
  const iconIn = (values: object) => (valueAt(values, path) ?? {}) as ChosenIcon;
  const name = `${path}.icon_name`;
  const layout: KindLayout = {
    [name]: {
      label,
      control: 'search',
      async options({ values }) {
        const icons = await inject(AuthService).read<(Option & ChosenIcon)[]>(WHOLE_CATALOGUE);
        // Just a leading "fa-" is cut: "fa-school" becomes "school", while "my-fa-icon" stays as
        // it is. The stored name has to be in this short form to match.
        const options = icons.map(({ icon_name = '', NAME }) => ({ ID: icon_name.replace(/^fa-/, ''), NAME }));
        const { icon_name: ID, icon_display_name } = iconIn(values);
        const isKnown = !ID || options.some((option) => option.ID === ID);
        // A stored icon that the catalogue lacks is put first, so that the current value still has
        // an option; its name stands in for a missing display name.
        return isKnown ? options : [{ ID, NAME: icon_display_name || ID }, ...options];
      },
      // Clearing the choice sets the display name to null, so no old name is left behind.
      changed: ({ chosen }) => ({ [`${path}.icon_display_name`]: chosen(name)?.NAME ?? null }),
      // Sends the whole object at the path, display name included, and nothing when the path is
      // empty.
      send: ({ values }) => (valueAt(values, path) ? withValue({}, path, iconIn(values)) : {}),
      view: { text: ({ values }) => iconIn(values).icon_display_name || iconIn(values).icon_name },
    },
  };
  return layout as KindLayout<T>;
}
