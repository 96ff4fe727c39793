import { Component, computed, inject, resource } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { trackViewNamesEnum } from '../../domain/constants/track-views.ts';
import type { CustomScreenContent } from '../../domain/admin/tenants/custom-screen-content.ts';
import { Analytics } from '../core/analytics.ts';
import { StaticContentService } from '../core/configuration/static-content-service.ts';
import { LoggerService } from '../core/logger.ts';
import { SafeMarkupPipe } from '../core/markup/safe-markup.ts';
import { NavigationService } from '../core/navigation/navigation-service.ts';
import { PageNavigation } from '../core/navigation/page-navigation.ts';
import { STANDARD_HOME } from '../core/session/session-service.ts';
import { session } from '../core/session/session.ts';
import { ImageTransformPipe } from '../core/sync/image-transform.pipe.ts';
import { StaticContentBlocksComponent } from '../framework/blocks/static-content-blocks.component.ts';
import { ButtonComponent } from '../framework/controls/button.component.ts';
import { ZoomableDirective } from '../framework/files/zoomable.directive.ts';
import { PageheaderComponent } from '../framework/header/page-header.component.ts';

/** One of an enterprise's own pages, as everybody reads it. */
@Component({
  selector: 'app-content-page-view',
  imports: [
    ButtonComponent,
    ImageTransformPipe,
    PageheaderComponent,
    SafeMarkupPipe,
    StaticContentBlocksComponent,
    TranslatePipe,
    ZoomableDirective,
  ],
  template: `
    <app-pageheader [pageTitle]="pageTitle()" />
    @if (page.value(); as content) {
      @if (content.image_name) {
        <img
          appZoomable
          [src]="content.image_path | imageTransform: content.image_name : publishEnabled"
          [alt]="content.content_page_display_name"
        />
      }
      <div class="text" [innerHTML]="content.content_page_description | safeMarkup"></div>
      <app-static-content-blocks [blocks]="content.block_details" />
    } @else if (!page.isLoading()) {
      <p>{{ 'CONTENT_PAGES.MISSING' | translate }}</p>
    }
    <app-button label="COMMON_BUTTONS.BUTTON_CLOSE" [primary]="false" (buttonOnClick)="Close()" />
  `,
  styles: `
    :host {
      display: grid;
      gap: 16px;
      max-width: 760px;
      margin-inline: auto;
    }
    img {
      display: block;
      width: 100%;
      aspect-ratio: 2;
      border-radius: 16px;
      background: var(--quiet-color);
      object-fit: cover;
    }
    .text {
      font-size: 1.0625rem;
      overflow-wrap: anywhere;
    }
    app-button {
      justify-self: center;
    }
  `,
})
export class ContentPageViewComponent {
  readonly #service = inject(StaticContentService);
  readonly #analytics = inject(Analytics);
  readonly #navigation = inject(PageNavigation);
  readonly #history = inject(NavigationService);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  readonly #recordId = toSignal(
    inject(ActivatedRoute).paramMap.pipe(map((params) => Number.parseInt(params.get('id') ?? '', 10))),
  );

  protected readonly publishEnabled = false;
  protected readonly page = resource({
    params: () => this.#recordId(),
    loader: ({ params }) => this.#getRecordById(params),
  });
  protected readonly pageTitle = computed(() => {
    const name = this.page.value()?.content_page_display_name;
    return name ? [{ value: name }, { value: '-' }, { key: 'COMMON_BUTTONS.BUTTON_VIEW' }] : [];
  });

  protected async Close(): Promise<void> {
    // After a deep link there is no previous page.
    if (this.#history.getPreviousUrl()) await this.#navigation.redirectToPreviousUrl();
    else await this.#router.navigateByUrl(session.landingPage ?? STANDARD_HOME);
  }

  async #getRecordById(id: number): Promise<CustomScreenContent | undefined> {
    const enterprise = session.contentEnterpriseId ?? 0;
    try {
      const pages = await this.#service.getContentPagesList<CustomScreenContent[]>(enterprise);
      const page = pages.find(({ _id }) => _id === id);
      if (page) this.#analytics.trackView(`${trackViewNamesEnum.LEARN_MORE}-${page.content_page_display_name}`);
      return page;
    } catch (error) {
      this.#logger.setLoggerError('ContentPageViewComponent', 'getRecordById', error);
      return undefined;
    }
  }
}
