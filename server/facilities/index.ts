export { isReserved } from './reservations/booking-checks.ts';
export { nearestRegistration } from './visitors/visit-facts.ts';
