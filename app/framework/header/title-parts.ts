import type { PageTitleItem } from './page-header-items.ts';

interface TitleParts {
  readonly parents: readonly PageTitleItem[];
  readonly children: readonly PageTitleItem[];
}

/** From the first "-" on, a title says what the page does with its record. */
export function titleParts(title: readonly PageTitleItem[]): TitleParts {
  const divider = title.findIndex((item) => item.value === '-');
  return divider < 0
    ? { parents: title, children: [] }
    : { parents: title.slice(0, divider), children: title.slice(divider) };
}
