/*
 * Gathers the providers that the whole application shares: HTTP, routing, translations and the
 * sections of a profile. Change detection runs without Zone.js, so a view refreshes when a signal
 * it reads changes or Angular is notified in another way, not after just any timer or promise.
 */
import { provideHttpClient, withXhr } from '@angular/common/http';
import { type ApplicationConfig, provideZonelessChangeDetection } from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withInMemoryScrolling,
  withRouterConfig,
} from '@angular/router';
import { provideTranslateLoader, provideTranslateParser, provideTranslateService } from '@ngx-translate/core';
import { session } from './core/session/session.ts';
import { profileLists } from './profile-sections.ts';
import { routes } from './routes.ts';
import { AppRouteReuseStrategy } from './core/navigation/route-reuse.ts';
import { TextParser } from './core/texts/text-parser.ts';
import { TextLoader } from './core/texts/text-loader.ts';
import { PROFILE_LISTS } from './core/users/profile-lists.ts';

/**
 * Built once, when the module is loaded. `session.language` is read at that moment, so the session
 * must know its language by then; a later change does not reach this setting.
 */
export const appProviders: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    // fetch() reports no upload progress.
    provideHttpClient(withXhr()),
    provideRouter(
      routes,
      withComponentInputBinding(),
      withInMemoryScrolling({ scrollPositionRestoration: 'enabled' }),
      // Who stays on a form when the browser's Back has asked finds the list behind it, not the page before that.
      withRouterConfig({ canceledNavigationResolution: 'computed' }),
    ),
    { provide: RouteReuseStrategy, useExisting: AppRouteReuseStrategy },
    { provide: PROFILE_LISTS, useValue: profileLists },
    provideTranslateService({
      lang: session.language,
      fallbackLang: 'en',
      loader: provideTranslateLoader(TextLoader),
      parser: provideTranslateParser(TextParser),
    }),
  ],
};
