import { inject, Injectable, InjectionToken } from '@angular/core';
import { LoggerService } from './logger.ts';

/** Receives screen views; a deployment with analytics provides its own tracker. */
export const VIEW_TRACKER = new InjectionToken<(view: string) => void>('view tracker', {
  providedIn: 'root',
  factory: () => {
    const logger = inject(LoggerService);
    return (view) => logger.setLoggerInfo(6, 'common.service', 'trackView', view);
  },
});

@Injectable({ providedIn: 'root' })
export class Analytics {
  readonly #track = inject(VIEW_TRACKER);

  trackView(view: string): void {
    this.#track(view);
  }
}
