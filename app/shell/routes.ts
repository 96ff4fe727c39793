import type { Routes } from '@angular/router';
import { firstPageOfMembers } from './landing/first-page-of-members.ts';

const landing = () => import('./landing/landing-page.component.ts').then((file) => file.LandingPageComponent);

const registration = () =>
  import('./registration/registration.component.ts').then((file) => file.RegistrationComponent);

/** The pages that people see before they have signed in. */
const routes: Routes = [
  { path: '', pathMatch: 'full', canActivate: [firstPageOfMembers], loadComponent: landing },
  { path: 'demoenterprises/demoenterprises/list', loadComponent: landing },
  { path: 'demoenterprises/registration/:registrationEnterpriseId', loadComponent: landing },
  { path: 'demoenterprises/:enterpriseId', loadComponent: landing },
  { path: 'demoenterprises/:enterpriseId/login/:login', loadComponent: landing },
  { path: 'demoenterprises/:enterpriseId/school/:school', loadComponent: landing },
  {
    path: 'industries/industries/list',
    loadComponent: () => import('./landing/industries-list.component.ts').then((file) => file.IndustriesListComponent),
  },
  {
    path: 'driverules',
    loadComponent: () => import('./landing/drive-rules.component.ts').then((file) => file.DriveRulesComponent),
  },
  { path: 'login', loadComponent: () => import('./sign-in/login.component.ts').then((file) => file.LoginComponent) },
  { path: 'register', loadComponent: registration },
  {
    path: 'enterpriseregister',
    loadComponent: () =>
      import('./registration/enterprise-register.component.ts').then((file) => file.EnterpriseRegisterComponent),
  },
  { path: 'registration/:enterpriseId', loadComponent: registration },
  {
    path: 'forgotpassword',
    loadComponent: () => import('./recovery/forgot-password.component.ts').then((file) => file.ForgotPasswordComponent),
  },
  {
    path: 'forgotpassword/otpconfirm',
    loadComponent: () => import('./recovery/otp-confirm.component.ts').then((file) => file.OtpConfirmComponent),
  },
  {
    path: 'resetpassword/:id',
    loadComponent: () => import('./recovery/reset-password.component.ts').then((file) => file.ResetPasswordComponent),
  },
  {
    path: 'callback',
    loadComponent: () => import('./sign-in/callback.component.ts').then((file) => file.CallbackComponent),
  },
  {
    path: 'reset-storage',
    loadComponent: () => import('./sign-in/reset-storage.component.ts').then((file) => file.ResetStorageComponent),
  },
];
export default routes;
