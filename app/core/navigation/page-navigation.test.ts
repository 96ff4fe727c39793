import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, RouteReuseStrategy } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { PublishedFiles } from '../configuration/published-files.ts';
import { Platform } from '../platform/platform.ts';
import { NavigationService } from './navigation-service.ts';
import { moduleOf, PageNavigation } from './page-navigation.ts';
import { AppRouteReuseStrategy, routeKey } from './route-reuse.ts';

@Component({ template: '' })
class PageComponent {}

const entered = vi.fn();
@Component({ selector: 'app-kept', template: '' })
class KeptComponent {
  readonly entered = entered;
}

const pages = (...names: string[]) =>
  ({ CORE: names.map((page_name) => ({ module: { page_name } })), EMPTY: [], NOTE: 'x' }) as never;
const exitApp = vi.fn();
let router: Router;
let navigation: PageNavigation;

beforeEach(() => {
  exitApp.mockClear();
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideRouter([
        { path: 'kept', component: KeptComponent, data: { keep: true } },
        { path: '**', component: PageComponent },
      ]),
      { provide: RouteReuseStrategy, useExisting: AppRouteReuseStrategy },
      { provide: PublishedFiles, useValue: { getDynamicJson: async () => pages('EVENTS', 'WORK_TASKS') } },
      { provide: Platform, useValue: { exitApp } },
    ],
  });
  router = TestBed.inject(Router);
  TestBed.inject(NavigationService);
  navigation = TestBed.inject(PageNavigation);
});

test('the last page of the file whose word stands in the address is its module', () => {
  const url = '/tournaments/tournamentevents/1';
  expect(moduleOf(pages('EVENT', 'TOURNAMENT_EVENTS'), url)).toBe('tournamentevents');
  expect(moduleOf(pages('TOURNAMENT_EVENTS', 'EVENT'), url)).toBe('event');
  expect(moduleOf(pages('POLLS'), url)).toBe('');
});

test('going back restores the list as it was asked for, drops its kept pages and says so', async () => {
  const kept = vi.spyOn(TestBed.inject(AppRouteReuseStrategy), 'clearModuleRouteCache');
  const heard: unknown[] = [];
  await navigation.redirectToPreviousUrl();
  expect(exitApp).toHaveBeenCalledOnce();

  await router.navigateByUrl('/work/worktasks/list?default_view=GRID_VIEW');
  await router.navigateByUrl('/work/worktasks/create');
  await navigation.redirectToPreviousUrl();
  expect(router.url).toBe('/work/worktasks/list?default_view=GRID_VIEW');
  expect(kept).toHaveBeenCalledWith('worktasks');
  // Late subscribers get the last change replayed.
  navigation.currentEvent.subscribe((module) => heard.push(module));
  expect(heard).toEqual(['worktasks']);
});

test('opening a page with no commands does nothing, and nothing is dropped unless asked', async () => {
  const kept = vi.spyOn(TestBed.inject(AppRouteReuseStrategy), 'clearModuleRouteCache');
  await router.navigateByUrl('/events/list');
  await navigation.redirectToUrl([], true);
  await navigation.redirectToUrl(['/events', 7, 'view']);
  expect([router.url, kept.mock.calls]).toEqual(['/events/7/view', []]);
  await navigation.redirectToUrl(
    ['..', 'edit'],
    true,
    true,
    { selectedMenuId: 3 },
    router.routerState.root.firstChild!,
  );
  expect(router.url).toContain('selectedMenuId=3');
});

test('kept pages are found by their whole way and dropped by the words in it', async () => {
  const strategy = TestBed.inject(AppRouteReuseStrategy);
  const destroyed: string[] = [];
  const keep = async (url: string) => {
    await router.navigateByUrl(url);
    const route = router.routerState.snapshot.root.firstChild!;
    strategy.store(route, { componentRef: { instance: {}, destroy: () => destroyed.push(routeKey(route)) } } as never);
    return route;
  };
  const [login, events, tournament] = [
    await keep('/login'),
    await keep('/events/list'),
    await keep('/t/tournamentevents'),
  ];
  expect(routeKey(events)).toBe('/events/list////');
  strategy.clearModuleRouteCache('event');
  expect([login, events, tournament].map((route) => strategy.shouldAttach(route))).toEqual([true, false, false]);
  expect(destroyed).toHaveLength(2);
  await keep('/posts/list');
  strategy.clearModuleRoutesCacheExceptToBeCachedRoute('', 'login');
  expect(strategy.shouldAttach(login)).toBe(true);
  strategy.clearAllRoutesCache();
  expect(strategy.shouldAttach(login)).toBe(false);
});

test('a kept page that can read again stays as it was left, and learns that its data has changed', async () => {
  const strategy = TestBed.inject(AppRouteReuseStrategy);
  await router.navigateByUrl('/events/list');
  const route = router.routerState.snapshot.root.firstChild!;
  const [outdated, destroy] = [vi.fn(), vi.fn()];
  strategy.store(route, { componentRef: { instance: { outdated }, destroy } } as never);
  strategy.clearModuleRouteCache('event');
  expect([strategy.shouldAttach(route), outdated.mock.calls.length, destroy.mock.calls.length]).toEqual([true, 1, 0]);
});

test('a kept page is told once that it is shown again', async () => {
  const harness = await RouterTestingHarness.create('/kept');
  await harness.navigateByUrl('/other');
  expect(entered).not.toHaveBeenCalled();
  await harness.navigateByUrl('/kept');
  expect(entered).toHaveBeenCalledOnce();
});
