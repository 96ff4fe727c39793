export { isReserved } from './reservations/booking-checks.ts';
