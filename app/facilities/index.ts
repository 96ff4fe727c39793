export { FacilitiesService } from './sites/facilities-service.ts';
export { FacilitiesUiService } from './sites/facilities-ui-service.ts';
export { Locator } from './sites/locator.ts';
export { ReservationsService } from './reservations/reservations-service.ts';
export { BluetoothScreenComponent } from './visitors/bluetooth-screen.component.ts';
export { RatingDialogComponent } from './details/rating-dialog.component.ts';
export { RatingStarsComponent } from './details/rating-stars.component.ts';
export const loadReservations = () => import('./reservations/reservations.ts').then((file) => file.reservations);
