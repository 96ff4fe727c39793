import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

const routes: Routes = [
  {
    path: 'facilityspotlight/facilityspotlight/list',
    canActivate: [needsRight('ANIMAL_SPOTLIGHT', 'VIEW')],
    loadComponent: () =>
      import('./facedetectioncapture.component.ts').then((file) => file.FacedetectioncaptureComponent),
  },
  {
    path: 'facedetectiondetails/facedetectiondetails/list',
    canActivate: [needsRight('ANIMAL_SPOTLIGHT', 'VIEW')],
    loadComponent: () =>
      import('./face-detection-details.component.ts').then((file) => file.FaceDetectionDetailsComponent),
  },
];
export default routes;
