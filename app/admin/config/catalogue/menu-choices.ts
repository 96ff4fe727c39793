import type { ApplicationPage } from '../../../../domain/admin/config/module-settings.ts';
import { displayViewsEnum, profileMenuPagesEnum } from '../../../../domain/constants/vocabulary.ts';
import type { PublishedPage } from '../../../core/configuration/configuration-service.ts';
import type { Option } from '../../../framework/controls/option.ts';
import { publishedPages } from '../../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { Options } from '../../../framework/forms/form-field.ts';

const byName = (a: Option, b: Option) => a.NAME.localeCompare(b.NAME);

/** The enterprise's pages. Those that share a name, such as "Contracts", are told apart by their keys. */
export async function pageOptions<T>(context: FormContext<T>): Promise<PublishedPage[]> {
  const pages = await publishedPages(context as FormContext);
  const namesakes = Map.groupBy(pages, ({ NAME }) => NAME);
  return pages
    .map((page) =>
      namesakes.get(page.NAME)!.length > 1 ? { ...page, NAME: `${page.NAME} (${page.module.page_name})` } : page,
    )
    .sort(byName);
}

/** A field that holds an `ApplicationPage`. */
export const pageField = {
  label: 'COMMON_FIELDS.PAGE',
  control: 'search',
  options: pageOptions,
  store: (option: Option): ApplicationPage => (option as PublishedPage).module,
} as const;

/** The page of a new entry: some pages only hold rights, and an entry for them would never show. */
export const entryPageField = {
  ...pageField,
  required: true,
  fixed: ['edit'],
  options: async <T>(context: FormContext<T>) =>
    (await pageOptions(context)).filter(
      ({ page_routing, module }) =>
        context.mode !== 'create' || page_routing || module.page_name in profileMenuPagesEnum,
    ),
} as const;

/** The views that are switched on for a page. */
export const viewsOf = (page: PublishedPage | undefined): string[] =>
  Object.entries(page?.display_setttings ?? {}).flatMap(([view, isOn]) =>
    isOn && view in displayViewsEnum ? view : [],
  );

let icons: Options | undefined;

/** Read from the icon font's style sheet, so that exactly those are offered that can be drawn. */
export function iconOptions(): Options {
  const ownSheets = [...document.styleSheets].filter(({ href }) => !href || href.startsWith(location.origin));
  return (icons ??= ownSheets
    .flatMap((sheet) => [...sheet.cssRules])
    .flatMap((rule) =>
      rule instanceof CSSStyleRule && rule.style.getPropertyValue('--fa')
        ? [...rule.selectorText.matchAll(/\.fa-([a-z][a-z0-9-]+)/g)].map(([, name]) => name!)
        : [],
    )
    .map((name) => ({ ID: name, NAME: name[0]!.toUpperCase() + name.slice(1).replaceAll('-', ' '), optionIcon: name }))
    .sort(byName));
}

/** A field that holds an icon's name, with its display name beside it. `within` is the path of both. */
export const iconField = (within = '') =>
  ({
    label: 'MENU.ICON',
    control: 'search',
    options: iconOptions,
    changed: <T>({ chosen }: FormContext<T>) =>
      ({ [`${within}icon_display_name`]: chosen(`${within}icon_name` as never)?.NAME }) as Partial<T>,
  }) as const;
