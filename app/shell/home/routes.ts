import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { objectTypesEnum } from '../../../domain/constants/object-types.ts';
import { pageEnum } from '../../../domain/constants/pages.ts';

const enterpriseHome = () =>
  import('./enterprise/enterprise-home.component.ts').then((file) => file.EnterpriseHomeComponent);
const onboardingui = () => import('./onboarding/onboardingui.component.ts').then((file) => file.OnboardinguiComponent);
const introduction = { title: 'onboardingui', module: objectTypesEnum.MY_PROFILE, pageName: pageEnum.ONBOARDINGUI };

/** The pages on which people arrive. */
const routes: Routes = [
  {
    path: 'home/home',
    loadComponent: () => import('./home-content.component.ts').then((file) => file.HomeContentComponent),
  },
  { path: 'home/homescreen', canActivate: [needsRight('HOMESCREEN1', 'VIEW')], loadComponent: enterpriseHome },
  { path: 'home/homescreen/:id', canActivate: [needsRight('HOMESCREEN1', 'VIEW')], loadComponent: enterpriseHome },
  { path: 'home/enterprisehome', data: { isSecondVersion: true }, loadComponent: enterpriseHome },
  { path: 'home/enterprisehome/:id', data: { isSecondVersion: true }, loadComponent: enterpriseHome },
  {
    path: 'globalsearch',
    canActivate: [needsRight('GLOBALSEARCH', 'VIEW')],
    data: { title: 'Globalsearch' },
    loadComponent: () => import('./search/global-search.component.ts').then((file) => file.GlobalSearchComponent),
  },
  {
    path: 'onboardingui/list',
    canActivate: [needsRight('ONBOARDINGUI', 'VIEW')],
    data: introduction,
    loadComponent: onboardingui,
  },
  {
    path: 'onboardingui/onboardingui/list',
    canActivate: [needsRight('ONBOARDINGUI', 'VIEW')],
    data: introduction,
    loadComponent: onboardingui,
  },
];
export default routes;
