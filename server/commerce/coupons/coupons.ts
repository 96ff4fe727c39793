import { coupon, PUBLISHED_KEYS, type Coupon } from '../../../domain/commerce/coupons/coupon.ts';
import { page } from '../../engine/pages/page.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';

const onOffer = (now: Date): Condition => ({
  all: [
    { path: 'is_enabled', is: true },
    { path: 'end_datetime', from: now.toISOString() },
  ],
});

const published = (record: Coupon) => ({
  ...Object.fromEntries(PUBLISHED_KEYS.map((key) => [key, record[key] ?? ''])),
  coupon_image_file_path: record.coupon_image_file_path || record.coupon_barcode_file_path || '',
});

export default [
  page('COUPONS', {
    names: { en: 'Coupons', hd: 'कूपन', sp: 'Cupones', te: 'కూపన్‌లు' },
    application: 'COMMERCE',
    route: '/coupons/coupons/list',
    tables: ['coupons'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
    places: [{ menu: 'BUSINESS', icon: 'ticket', order: 270 }],
    searchFields: ['coupon_name', 'coupon_code', 'coupon_type', 'discount_type', 'start_datetime', 'end_datetime'],
    // Coupons are shown at tills, where there is often no connection.
    settings: { sync_settings: { is_enabled: true, is_publishable: true } },
  }),
  page('SAVINGS', {
    names: { en: 'Savings', hd: 'बचत', sp: 'Ahorros', te: 'పొదుపు' },
    application: 'COMMERCE',
    route: '/couponsui/couponsui/list',
    access: { guest: ['VIEW'] },
    places: [{ menu: 'TAKE_PART', icon: 'tags', order: 610 }],
  }),
  collection(coupon, {
    // A device copies the pictures of those records only that its user may read.
    access: { read: 'guests' },
    visible: async ({ work }) => ({
      any: [
        await whereCallerCan(work, 'COUPONS', 'VIEW'),
        { all: [await whereCallerCan(work, 'SAVINGS', 'VIEW'), onOffer(work.now)] },
      ],
    }),
  }),
  publication('coupons', {
    from: ['coupons'],
    pages: ['COUPONS', 'SAVINGS'],
    async files({ records, now }, enterpriseId) {
      const offered = await records.find(coupon, {
        all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, onOffer(now)],
      });
      offered.sort((a, b) => a.end_datetime.localeCompare(b.end_datetime));
      return { 'coupons/coupons.json': offered.map(published) };
    },
  }),
];
