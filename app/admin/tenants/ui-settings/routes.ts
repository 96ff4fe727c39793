/*
 * Opens the page of the default UI settings to those with the VIEW right; the component itself
 * checks for EDIT.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../../framework/kinds/may-open.ts';
import { DefaultUiSettingsComponent } from './default-ui-settings.component.ts';

export default [
  {
    path: 'admin/defaultuisettings',
    canActivate: [needsRight('DEFAULT_UI_SETTINGS', 'VIEW')],
    component: DefaultUiSettingsComponent,
  },
] satisfies Routes;
