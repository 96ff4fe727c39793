import { coupon, type Coupon } from '../../../domain/commerce/coupons/coupon.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { drawBarcode, drawVoucher } from './coupon-drawing.ts';

interface Offer {
  readonly name: string;
  readonly code: string;
  readonly about: string;
  /** The start and the end, in days from now. */
  readonly days: readonly [number, number];
  readonly in: readonly number[];
  readonly discount?: readonly [type: string, discountType: string, amount: number];
  readonly voucher?: readonly [headline: string, colour: string];
  readonly isOff?: true;
}

const OFFERS: readonly Offer[] = [
  {
    name: '15% off running shoes',
    code: 'TALLOAK15',
    about: 'At Tall Oak Sports, on every pair that is not reduced already. Show the barcode at the till.',
    days: [-10, 80],
    in: [1, 2, 3],
    discount: ['PRODUCT', 'PERCENTAGE', 15],
  },
  {
    name: 'Two teas for the price of one',
    code: 'KETTLE2FOR1',
    about: 'At the Blue Kettle, on weekdays after three.',
    days: [-20, 40],
    in: [1, 3, 4],
    voucher: ['2 for 1', '#1d4e89'],
  },
  {
    name: 'A tenth off a bicycle service',
    code: 'WHEEL10',
    about: 'Wheel and Wind checks brakes, gears and lights while you wait.',
    days: [-2, 120],
    in: [1, 3, 4],
    discount: ['SERVICE', 'PERCENTAGE', 10],
  },
  {
    name: 'A free programme at the spring play',
    code: 'SPRINGPLAY',
    about: 'One for each family, at the door of the assembly hall.',
    days: [50, 60],
    in: [1],
    discount: ['EVENT', 'FREE_ITEM', 1],
    isOff: true,
  },
];

export default seed('coupons', 40, async ({ work, add, enterprise, lookup, daysFromNow }) => {
  for (const { name, code, about, days, discount, voucher, isOff, in: enterprises } of OFFERS) {
    const drawing = Buffer.from(voucher ? drawVoucher(voucher[0], code, voucher[1]) : drawBarcode(code));
    for (const id of enterprises) {
      const { folder, file } = await keepFile(work, coupon, { public: true }, id, drawing, 'svg');
      const ofMode: Partial<Coupon> = discount
        ? {
            coupon_type: lookup('COUPON_TYPE', discount[0]),
            discount_type: lookup('DISCOUNT_TYPE', discount[1]),
            discount: discount[2],
            coupon_barcode_file_path: folder,
            coupon_barcode_image: file,
          }
        : { coupon_image_file_path: folder, coupon_image: file };
      await add(coupon, {
        ...ofMode,
        enterprise: enterprise(id),
        coupon_name: name,
        coupon_code: code,
        description: about,
        is_display_html: !!discount,
        start_datetime: daysFromNow(days[0], 8),
        end_datetime: daysFromNow(days[1], 18),
        is_enabled: !isOff,
      });
    }
  }
});
