import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { reservations, reservationsOfEvent, reservationsOfFacility } from './reservations.ts';

const routes: Routes = [
  ...[reservations, reservationsOfFacility, reservationsOfEvent].flatMap(recordRoutes),
  {
    path: 'qrscanner/list',
    data: { keep: true },
    canActivate: [needsRight('QR_SCANNER', 'VIEW')],
    loadComponent: () => import('./qr-reservations.component.ts').then((file) => file.QrReservationsComponent),
  },
];
export default routes;
