import type { Route } from '@angular/router';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { SettingsCore } from '../../../domain/records/record-core.ts';
import type { FormDeclaration, KindLayout } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';
import { needsRight } from '../kinds/may-open.ts';

export interface OptionValues {
  configoption_image_path?: string;
  configoption_description?: string;
}

export interface SectionLook {
  /** Of the free solid set, without "fa-". */
  readonly icon?: string;
  /** The key of a text above its fields. */
  readonly note?: string;
  /** The title does not say "Edit" while its form is open. */
  readonly plainTitle?: boolean;
}

/** A page of one enterprise's settings, which are kept under a name and not in records of their own. */
export interface SettingsDeclaration<T extends object = Values> extends Pick<
  FormDeclaration<T>,
  'track' | 'order' | 'rules' | 'confirm' | 'codes' | 'body' | 'toast'
> {
  readonly page: PageKind;
  readonly title: string;
  /** The address of the page. */
  readonly base: string;
  /** The key by which changes are announced. */
  readonly module: string;
  /** The name of the option whose `configoption_json` holds the values. */
  readonly option: string;
  /** A right of the page that its forms need besides EDIT. */
  readonly formRight?: RightsField;
  /** What the values are, and what must hold between them. The server's `option()` names it too. */
  readonly core?: SettingsCore<T>;
  /**
   * Each section is read and edited by itself. `configoption_image_path` and `configoption_description` are the option's
   * own picture and description.
   */
  readonly fields: KindLayout<T & OptionValues>;
  /** The sections are closed until opened, and a search box finds the one that has a setting. */
  readonly folded?: boolean;
  /** More about sections, by their titles. */
  readonly sections?: Readonly<Record<string, SectionLook>>;
  /** The option holds a list, which the form knows under this name. */
  readonly listAs?: keyof T & string;
  /** What holds as long as nothing is stored. */
  readonly defaults?: Partial<T>;
  /** What else follows once the settings are stored; runs where `inject()` works. */
  readonly saved?: (settings: T) => unknown;
}

export const settings = <T extends object = Values>(
  declaration: SettingsDeclaration<NoInfer<T>>,
): SettingsDeclaration<T> => Object.freeze(declaration);

export const settingsRoute = <T extends object>(declaration: SettingsDeclaration<T>): Route => ({
  path: declaration.base.replace(/^\//, ''),
  data: { settings: declaration },
  canActivate: [needsRight(declaration.page, 'VIEW')],
  loadComponent: () => import('./settings-page.component.ts').then((file) => file.SettingsPageComponent),
});
