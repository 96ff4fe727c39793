import dayjs from 'dayjs';
import type { PublishedCoupon } from '../../../domain/commerce/coupons/coupon.ts';

/** Both days in the device's time. */
export const validityOf = ({ start_datetime, end_datetime }: PublishedCoupon): string =>
  [start_datetime, end_datetime].map((time) => dayjs(time).format('DD-MMM-YYYY')).join(' To ');
