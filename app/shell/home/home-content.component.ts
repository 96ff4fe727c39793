import { Component, inject, resource } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { pageEnum } from '../../../domain/constants/pages.ts';
import { trackViewNamesEnum } from '../../../domain/constants/track-views.ts';
import { nameIn } from '../../../domain/admin/tenants/custom-screen-content.ts';
import { toursFacilityTypes } from '../../../domain/admin/tenants/map-settings.ts';
import { typeWordOf } from '../../../domain/facilities/sites/facility-type.ts';
import { Analytics } from '../../core/analytics.ts';
import { LoggerService } from '../../core/logger.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { session } from '../../core/session/session.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { HomeContentService } from './home-content-service.ts';

/** The home page that an enterprise makes of its picture, a greeting, its own pages and its telephone number. */
@Component({
  selector: 'app-home-content',
  imports: [ButtonComponent, ImageTransformPipe, RouterLink, SafeMarkupPipe, TranslatePipe],
  templateUrl: './home-content.component.html',
  styleUrl: './home-content.component.scss',
})
export class HomeContentComponent {
  readonly #service = inject(HomeContentService);
  readonly #logger = inject(LoggerService);
  readonly #langCode = session.language;
  readonly #enterpriseId = session.contentEnterpriseId ?? 0;

  readonly #cache = inject(PageCacheSettings);
  /** Devices hold pictures with the page on which they are chosen. */
  protected readonly publishEnabled = this.#isPublished(pageEnum.DEFAULT_UI_SETTINGS);
  protected readonly cardsEnabled = this.#isPublished(pageEnum.CUSTOM_SCREEN_STATIC_CONTENT);
  protected readonly content = resource({ loader: () => this.#getContent() });
  protected readonly skeleton = Array.from({ length: 6 }, (_, place) => place);

  constructor() {
    inject(Analytics).trackView(trackViewNamesEnum.HOME);
  }

  #isPublished(page: string): boolean {
    return this.#cache.getSyncSettingsForOffileApk(page).publishEnabled;
  }

  async #getContent() {
    try {
      const [settings, pages] = await Promise.all([
        this.#service.getDefaultSettingsData(this.#enterpriseId),
        this.#service.getContentPagesList(this.#enterpriseId),
      ]);
      const { shortcutFilter, topText, bottomText, phoneNumber } = settings.homeScreen ?? {};
      const featured = new Set(settings.home_custom_screens?.map((one) => one.custom_screen_static_content_id));
      const ordered = pages.toSorted((a, b) => Number(featured.has(b._id)) - Number(featured.has(a._id)));
      return {
        settings,
        homeImage: shortcutFilter,
        topText,
        bottomText: this.#service.linkify(bottomText),
        phoneNumber,
        facilityTypes: (settings.home_facility_types ?? []).map(({ facility_type_name: name }) => ({
          name,
          word: typeWordOf(name),
          link: toursFacilityTypes(settings) ? ['/maps/maps/list'] : ['/facilitiesui/facilitiesui', typeWordOf(name)],
        })),
        contentData: ordered.map(({ SVGImage = '', ...page }) => ({
          ...page,
          display_Name: nameIn(page.display_Name, this.#langCode),
          folder: SVGImage.slice(0, SVGImage.lastIndexOf('/')),
          file: SVGImage.slice(SVGImage.lastIndexOf('/') + 1),
        })),
      };
    } catch (error) {
      this.#logger.setLoggerError('HomeContentComponent', 'getContent', error);
      throw error;
    }
  }
}
