import { amount, datetime, flag, image, lookup, text } from '../../records/fields.ts';
import { END_BEFORE_START, endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_WHOLE } from '../../records/rules.ts';

/** An offer that people present on their phones. */
export interface Coupon extends TenantRecord {
  coupon_name: string;
  coupon_code: string;
  /** With it the coupon has a discount and a barcode; without it, a ready-made picture. */
  is_display_html: boolean;
  coupon_type?: LookupRef;
  discount_type?: LookupRef;
  discount?: number;
  description: string;
  start_datetime: string;
  end_datetime: string;
  coupon_image_file_path?: string;
  coupon_image?: string;
  /** The same folder as that of the coupon's image. */
  coupon_barcode_file_path?: string;
  coupon_barcode_image?: string;
  is_enabled: boolean;
}

export const PUBLISHED_KEYS = [
  '_id',
  'coupon_name',
  'description',
  'coupon_code',
  'is_display_html',
  'start_datetime',
  'end_datetime',
  'coupon_image_file_path',
  'coupon_image',
  'coupon_barcode_image',
] as const;

/** An entry of "coupons/coupons.json". */
export type PublishedCoupon = Omit<Pick<Coupon, (typeof PUBLISHED_KEYS)[number]>, 'is_display_html'> & {
  is_display_html?: boolean;
};

/** Its discount is a number of items. */
export const givesItems = ({ discount_type }: { discount_type?: LookupRef | null }) =>
  discount_type?.lookup_name === 'FREE_ITEM';

/** A coupon that the app draws names its discount; a picture speaks for itself. */
const isDrawn = ({ is_display_html }: Partial<Coupon>) => !!is_display_html;

/** The barcode or the coupon's image, by its mode; nothing when that is missing. */
export function couponPicture(entry: PublishedCoupon): { folder: string; name: string } | undefined {
  const name = entry.is_display_html ? entry.coupon_barcode_image : entry.coupon_image;
  return name && entry.coupon_image_file_path ? { folder: entry.coupon_image_file_path, name } : undefined;
}

export const coupon = core<Coupon>({
  path: 'coupons',
  page: 'COUPONS',
  display: 'coupon_name',
  search: ['coupon_name', 'coupon_code'],
  json: 'CouponsData',
  fields: {
    coupon_name: text({ required: true, max: 120 }),
    coupon_code: text({ required: true, max: 40 }),
    is_display_html: flag(true),
    coupon_type: lookup('COUPON_TYPE', { required: isDrawn }),
    discount_type: lookup('DISCOUNT_TYPE', { required: isDrawn }),
    discount: amount({ required: isDrawn }),
    description: text({ required: true, max: 1000 }),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime({ required: true }),
    coupon_barcode_file_path: image('barcodeImage', 'coupon_barcode_image', { public: true }),
    coupon_image_file_path: image('couponImage', 'coupon_image', { public: true }),
    is_enabled: flag(true),
  },
  rules: [
    endsAfter('start_datetime', 'end_datetime', { text: END_BEFORE_START }),
    (one) =>
      isDrawn(one) && !Number(one.discount)
        ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_DISCOUNT_CANNOT_BE_ZERO', field: 'discount' }
        : undefined,
    (one) =>
      givesItems(one) && !Number.isInteger(Number(one.discount)) ? { text: NOT_WHOLE, field: 'discount' } : undefined,
    (one) =>
      (givesItems(one) || one.discount_type?.lookup_name === 'PERCENTAGE') && Number(one.discount) > 100
        ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_MAX_VALUE', values: { value: 100 }, field: 'discount' }
        : undefined,
  ],
  indexed: ['coupon_name', 'coupon_code', 'end_datetime'],
  actions: { ACTIVATE: { right: 'ACTIVATE' }, INACTIVATE: { right: 'INACTIVATE' } },
});
