/*
 * Gathers the text keys of all sports' fields, career labels and categories and expects each to
 * lead to a text in the English file; a failure lists the keys without one.
 */
import { expect, it } from 'vitest';
import { valueAt } from '../../../domain/records/paths.ts';
import { allFieldsOf, categoriesOf, SPORT_FIGURES, titleOf } from '../../../domain/sports/statistics/sport-figures.ts';
import texts from './texts.en.json' with { type: 'json' };

it('has a text for every figure and category', () => {
  // A career label without a dot is taken for plain text, and an empty category has no key, so
  // both are left out.
  const keys = SPORT_FIGURES.flatMap((figures) => [
    ...allFieldsOf(figures).map((field) => titleOf(figures.texts, field)),
    ...figures.career.map(({ label }) => label).filter((label) => label.includes('.')),
    ...categoriesOf(figures.sport).flatMap((category) => (category ? `SPORTS_STATS.${category}` : [])),
  ]);
  expect(keys.filter((key) => !valueAt(texts, key))).toEqual([]);
});
