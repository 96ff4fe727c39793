import { Component, computed, inject, resource } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { pageEnum } from '../../../../domain/constants/pages.ts';
import { LoggerService } from '../../../core/logger.ts';
import { SessionService } from '../../../core/session/session-service.ts';
import { session } from '../../../core/session/session.ts';
import { PageCacheSettings } from '../../../core/sync/page-cache-settings.ts';
import { ButtonComponent } from '../../../framework/controls/button.component.ts';
import { SlidesComponent } from '../../../framework/slides/slides.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { OnboardinguiService } from './onboardingui-service.ts';
import { slidesOf } from './slides-of.ts';

/** Introduces an enterprise to people who have just signed in for the first time. */
@Component({
  selector: 'app-onboardingui',
  imports: [ButtonComponent, ListNoticeComponent, SlidesComponent, TranslatePipe],
  template: `
    <h1 class="visually-hidden">{{ 'INTROSCREENS.TITLE' | translate }}</h1>
    @if (slides().length) {
      <app-slides [slidesData]="slides()" [publishEnabled]="publishEnabled" (valueChange)="openPage()" />
    } @else if (screens.error()) {
      <app-list-notice reason="failed" (retried)="screens.reload()" />
      <app-button label="INTROSCREENS.GET_STARTED" (buttonOnClick)="openPage()" />
    } @else if (!screens.isLoading()) {
      <p>{{ 'INTROSCREENS.NONE' | translate }}</p>
      <app-button label="INTROSCREENS.GET_STARTED" (buttonOnClick)="openPage()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 560px);
      gap: 16px;
      place-content: center;
      justify-items: center;
      min-height: min(640px, 70dvh);
    }
  `,
})
export class OnboardinguiComponent {
  readonly #service = inject(OnboardinguiService);
  readonly #session = inject(SessionService);
  readonly #logger = inject(LoggerService);
  readonly #router = inject(Router);
  readonly #enterpriseId = session.selectedEnterpriseId;

  readonly #cache = inject(PageCacheSettings);
  /** The device gets the pictures with this page, or with the one on which the slides are written. */
  protected readonly publishEnabled = [pageEnum.ONBOARDINGUI, pageEnum.ONBOARD_SCREENS].some(
    (page) => this.#cache.getSyncSettingsForOffileApk(page).publishEnabled,
  );
  protected readonly screens = resource({ loader: () => this.#read() });
  protected readonly slides = computed(() => slidesOf(this.screens.hasValue() ? this.screens.value() : []));

  /** Continues to the first page after sign-in. */
  protected async openPage(): Promise<void> {
    const settings = session.uiSettings;
    const { navigationURL } = await this.#session.getLoadingPageURLAfterLogin(this.#enterpriseId, settings, false);
    await this.#router.navigateByUrl(navigationURL);
  }

  async #read() {
    try {
      return await this.#service.getOnboard(this.#enterpriseId);
    } catch (error) {
      this.#logger.setLoggerError('OnboardinguiComponent', 'getOnboard', error);
      throw error;
    }
  }
}
