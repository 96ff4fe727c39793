/*
 * Shows the sample grid under the path `widget`, without lazy loading its component.
 */
import type { Routes } from '@angular/router';
import { SampleGridComponent } from './sample-grid.component.ts';

export default [{ path: 'widget', component: SampleGridComponent }] satisfies Routes;
