import type { Route } from '@angular/router';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { TrackView } from '../../../domain/constants/track-views.ts';
import type { ControlKind } from '../forms/form-field.ts';
import type { KindField } from '../kinds/kind.ts';

/** A page of one enterprise's settings, which are kept under a name and not in records of their own. */
export interface SettingsDeclaration {
  readonly page: PageKind;
  readonly title: string;
  /** The address of the page. */
  readonly base: string;
  /** The word by which changes are announced. */
  readonly module: string;
  /** The name of the option, and the values' place in it. */
  readonly option: string;
  readonly fields: Readonly<Record<string, KindField & { readonly control: ControlKind }>>;
  readonly track?: TrackView;
}

export const settings = (declaration: SettingsDeclaration): SettingsDeclaration => Object.freeze(declaration);

export const settingsRoute = (declaration: SettingsDeclaration): Route => ({
  path: declaration.base.replace(/^\//, ''),
  data: { settings: declaration },
  loadComponent: () => import('./settings-page.component.ts').then((file) => file.SettingsPageComponent),
});
