import type { AssetPriceEntry } from '../../../domain/media/asset-price.ts';
import { amountText } from '../../core/amounts.ts';

/** "USD 1,250.50" */
export const priceText = (entry?: AssetPriceEntry): string =>
  entry ? `${entry.currency_code.lookup_name} ${amountText(entry.price)}` : '';
