/*
 * Turns a published coupon's start and end times into day texts such as 05-Mar-2025, dropping the
 * hours.
 */
import dayjs from 'dayjs';
import type { PublishedCoupon } from '../../../domain/commerce/coupons/coupon.ts';

const dayOf = (time: string) => dayjs(time).format('DD-MMM-YYYY');

/** Both days in the device's time. */
export const validityOf = (coupon: PublishedCoupon) => ({
  start: dayOf(coupon.start_datetime),
  end: dayOf(coupon.end_datetime),
});
