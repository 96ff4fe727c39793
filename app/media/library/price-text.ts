import type { AssetPriceEntry } from '../../../domain/media/asset-price.ts';

/** "1,250.50" */
export const priceFigure = (price?: number | null): string =>
  (price ?? 0).toLocaleString(undefined, { minimumFractionDigits: 2, maximumFractionDigits: 3 });

/** "USD 1,250.50" */
export const priceText = (entry?: AssetPriceEntry): string =>
  entry ? `${entry.currency_code.lookup_name} ${priceFigure(entry.price)}` : '';
