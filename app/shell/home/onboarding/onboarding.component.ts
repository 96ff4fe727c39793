import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../../../core/local-storage.ts';
import { LoggerService } from '../../../core/logger.ts';
import { STANDARD_HOME } from '../../../core/session/session-service.ts';
import { session } from '../../../core/session/session.ts';
import { type Slide, SlidesComponent } from '../../../framework/slides/slides.component.ts';
import { OnboardingService } from './onboarding-service.ts';
import { slidesOf } from './slides-of.ts';

const SOURCE = 'OnboardingComponent';

/** Introduces the app to visitors, and leads them to the sign-in. */
@Component({
  selector: 'app-onboarding',
  imports: [SlidesComponent],
  template: `
    <main>
      @if (imagesArray().length) {
        <app-slides [slidesData]="imagesArray()" (valueChange)="skipAndContinue()" />
      }
    </main>
  `,
  styles: `
    main {
      display: grid;
      place-items: center;
      min-height: 100dvh;
      padding: 16px;
    }
  `,
})
export class OnboardingComponent {
  readonly #onboardingservice = inject(OnboardingService);
  readonly #logger = inject(LoggerService);
  readonly #router = inject(Router);

  protected readonly imagesArray = signal<readonly Slide[]>([]);

  constructor() {
    if (session.token) void this.#router.navigateByUrl(STANDARD_HOME);
    else void this.#load();
  }

  protected skipAndContinue(): void {
    LocalStorageUtils.storeValue(storageKeysEnum.USER_CHECK, 'true');
    void this.#router.navigateByUrl('/login');
  }

  async #load(): Promise<void> {
    try {
      const { rows } = await this.#onboardingservice.getOnboardJson(session.selectedEnterpriseId);
      this.imagesArray.set(slidesOf(rows));
      this.#logger.setLoggerInfo(1, SOURCE, 'getOnboardJson', 'Data fetched successfully');
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'getOnboardJson', error);
    }
    if (!this.imagesArray().length) void this.#router.navigateByUrl('/login');
  }
}
