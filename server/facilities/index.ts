export { checkOpen, isReserved } from './reservations/booking-checks.ts';
export { keepRooms, moveRooms, releaseRooms } from './reservations/served-events.ts';
export { nearestRegistration } from './visitors/visit-facts.ts';
