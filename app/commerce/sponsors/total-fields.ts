/*
 * Makes one display field for each banner total, which adds that total up over the banners a hook
 * returns. The hook lets one function serve two forms: the banner's passes its own values as a
 * list of one, the campaign's passes all its banners.
 */
import { BANNER_TOTALS } from '../../../domain/commerce/sponsor-banner.ts';
import { figureText } from '../../core/amounts.ts';
import type { Hook, Mode } from '../../framework/forms/form-context.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';

type Totals = Partial<Record<(typeof BANNER_TOTALS)[number], number | null>>;

const LABELS = {
  count_impressions_total: 'SPONSOR_CAMPAIGNS.SPONSOR_IMPRESSION',
  count_clicks_total: 'SPONSOR_CAMPAIGNS.SPONSOR_CLICKS',
  count_conversions_total: 'SPONSOR_CAMPAIGNS.SPONSOR_CONVERSIONS',
};

/** The impressions, clicks and conversions that were logged of some banners together. */
export const totalFields = <T>(banners: Hook<readonly Totals[], T>, modes?: readonly Mode[]) =>
  Object.fromEntries(
    BANNER_TOTALS.map((total) => {
      // A missing or null total counts as 0, so 5, null and 7 give 12, and an empty list gives 0.
      const sum: Hook<string, T> = (context) =>
        figureText(banners(context).reduce((all, banner) => all + (banner[total] ?? 0), 0));
      // The $ keeps the sum apart from the stored field of the same name, as in
      // '$count_clicks_total'.
      return [`$${total}`, { ...shown(LABELS[total], sum), in: modes }];
    }),
  ) as KindLayout<T>;
