import { categoryOf, figuresOf, SPORT_FIGURES, titleOf } from './sport-figures.ts';

export interface StatsColumn {
  field: string;
  header: string;
  sortfield?: string;
  /** "disableth": the column can't be sorted. */
  headersort: '' | 'disableth';
  class: string;
  columnclass: string;
}

/** The column sets by their names, such as `cricketStatsBattingTab`. Each call makes a new list. */
export const StatsTabColumnHeader: Readonly<Record<string, () => StatsColumn[]>> = Object.fromEntries(
  SPORT_FIGURES.flatMap(({ categories, texts, isSortable }) =>
    Object.values(categories).map(({ set, fields }) => [
      set,
      () =>
        fields.map((field): StatsColumn => ({
          field,
          header: titleOf(texts, field),
          ...(isSortable ? { sortfield: field, headersort: '' } : { headersort: 'disableth' }),
          class: '',
          columnclass: 'text-end',
        })),
    ]),
  ),
);

export function statsColumnsOf(sportName: string | undefined, tab: string | undefined): StatsColumn[] | undefined {
  const figures = figuresOf(sportName);
  const category = figures && categoryOf(figures, tab);
  return category && StatsTabColumnHeader[category.set]!();
}
