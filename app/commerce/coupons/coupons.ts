import { inject } from '@angular/core';
import { coupon, type Coupon, givesItems } from '../../../domain/commerce/coupons/coupon.ts';
import { later } from '../../../domain/dates/date-text.ts';
import { wholeMinute } from '../../../domain/dates/time-window.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind } from '../../framework/kinds/kind.ts';

type Context = FormContext<Coupon>;

const FIRST_DAYS = 10;

const withBarcode = { when: ({ values }: Context) => !!values.is_display_html };

export const coupons = kind(coupon, {
  title: 'COMMON_PAGE_TITLES.SAVINGS',
  recordTitle: 'COMMON_PAGE_TITLES.COUPON',
  base: '/coupons/coupons',
  paths: { list: '/coupons/coupons/list' },
  fields: {
    coupon_name: { label: 'COUPONS.COUPON_NAME' },
    coupon_code: { label: 'COUPONS.COUPON_CODE' },
    is_display_html: { label: 'COUPONS.IS_DISPLAY_HTML' },
    coupon_type: { label: 'COUPONS.COUPON_TYPE', pick: 0, store: 'whole', ...withBarcode },
    discount_type: { label: 'COUPONS.DISCOUNT_TYPE', pick: 0, store: 'whole', ...withBarcode },
    discount: {
      label: 'COUPONS.DISCOUNT',
      relabel: ({ values }) => (givesItems(values) ? 'COUPONS.FREE_ITEMS' : undefined),
      ...withBarcode,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    start_datetime: { label: 'COMMON_FIELDS.START_DATE' },
    end_datetime: { label: 'COMMON_FIELDS.END_DATE', checksAtOnce: true },
    coupon_barcode_file_path: { label: 'COUPONS.COUPON_BARCODE_IMAGE', frame: 'none', ...withBarcode },
    coupon_image_file_path: {
      label: 'COUPONS.COUPON_IMAGE',
      frame: 'free',
      when: ({ values }) => !values.is_display_html,
    },
  },
  actions: { VIEW: {}, EDIT: {}, CHECKBOX: {}, DELETE: {} },
  list: {
    columns: 'getCouponsHeaders',
    cells: {
      'coupon_type.lookup_name': ({ coupon_type }) =>
        inject(LookupNames).lookupLanguageTranslations(coupon_type?.lookup_id),
    },
    links: ['coupon_name'],
    track: 'COUPON_LIST',
    lines: ['coupon_name', ['coupon_code', 'coupon_type'], ['start_datetime', 'end_datetime']],
    empty: 'COUPONS.NO_COUPONS_VALIDATION_MESSAGES',
    emptyLogo: true,
  },
  create: {
    track: 'COUPON_CREATE',
    start() {
      const now = new Date();
      return { start_datetime: wholeMinute(now), end_datetime: wholeMinute(later(now, FIRST_DAYS, 'day')) };
    },
  },
  edit: { track: 'COUPON_EDIT' },
  view: { track: 'COUPON_VIEW' },
});
