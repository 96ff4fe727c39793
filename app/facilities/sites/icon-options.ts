/*
 * Turns the icon records into select options and cuts a leading "fa-" only for drawing, so
 * "fa-bed" is stored whole but drawn as "bed".
 */
import { inject } from '@angular/core';
import { uiIcon, type UiIcon } from '../../../domain/facilities/sites/ui-icon.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Options } from '../../framework/forms/form-field.ts';

/** The catalogue of icons. A field stores the icon's name. */
export async function getFacilityTypeIcons(): Promise<Options> {
  const icons = await inject(Collections).of(uiIcon).pick<UiIcon & { NAME: string }>();
  return icons.map(({ icon_name, NAME }) => ({ ID: icon_name, NAME, optionIcon: icon_name.replace(/^fa-/, '') }));
}
