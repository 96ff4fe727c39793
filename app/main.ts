/*
 * Starts the app with `AppComponent` as its root and logs a failed start.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './core/app.component.ts';
import { appProviders } from './providers.ts';

bootstrapApplication(AppComponent, appProviders).catch((error: unknown) => console.error(error));
