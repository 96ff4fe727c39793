import { provideHttpClient } from '@angular/common/http';
import { type ApplicationConfig, provideZonelessChangeDetection } from '@angular/core';
import { provideRouter, RouteReuseStrategy, withComponentInputBinding, withInMemoryScrolling } from '@angular/router';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import { routes } from '../routes.ts';
import { stored } from './local-storage.ts';
import { AppRouteReuseStrategy } from './navigation/route-reuse.ts';
import { TextLoader } from './texts/text-loader.ts';

export const appProviders: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    provideHttpClient(),
    provideRouter(routes, withComponentInputBinding(), withInMemoryScrolling({ scrollPositionRestoration: 'enabled' })),
    { provide: RouteReuseStrategy, useExisting: AppRouteReuseStrategy },
    provideTranslateService({
      lang: stored(storageKeysEnum.LOGIN_USER_LANGUAGE) ?? 'en',
      fallbackLang: 'en',
      loader: provideTranslateLoader(TextLoader),
    }),
  ],
};
