import { Component, computed, inject, resource, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import { pageEnum } from '../../../../domain/constants/pages.ts';
import { dateFormatsEnum, syncQueryEnum } from '../../../../domain/constants/vocabulary.ts';
import { event } from '../../../../domain/events/event.ts';
import { digitalAsset } from '../../../../domain/media/digital-asset.ts';
import { post } from '../../../../domain/social/posts/post.ts';
import type { CustomScreenContent } from '../../../../domain/admin/tenants/custom-screen-content.ts';
import { enterprise } from '../../../../domain/admin/tenants/enterprise.ts';
import { BasePageComponent } from '../../../core/base-page.ts';
import { StaticContentService } from '../../../core/configuration/static-content-service.ts';
import { environment } from '../../../core/environment.ts';
import { LoggerService } from '../../../core/logger.ts';
import { SafeMarkupPipe } from '../../../core/markup/safe-markup.ts';
import { MenuNavigation } from '../../../core/navigation/menu-navigation.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { Screen } from '../../../core/screen.ts';
import { STANDARD_HOME } from '../../../core/session/session-service.ts';
import { session } from '../../../core/session/session.ts';
import { StaticContentBlocksComponent } from '../../../framework/blocks/static-content-blocks.component.ts';
import { type ChildEnterprise, ChildEnterprisesComponent } from './child-enterprises.component.ts';
import { eventTile, type EventTile } from './event-tile.ts';
import { EventTilesComponent } from './event-tiles.component.ts';
import { type CarouselImage, ImageCarouselComponent } from './image-carousel.component.ts';
import { LatestPostsComponent, type ShownPost } from './latest-posts.component.ts';

const SOURCE = 'EnterpriseHomeComponent';

/** Everything that is new in an enterprise. Its parts load by themselves: one that fails leaves the others working. */
@Component({
  selector: 'app-enterprise-home',
  imports: [
    ChildEnterprisesComponent,
    EventTilesComponent,
    ImageCarouselComponent,
    LatestPostsComponent,
    SafeMarkupPipe,
    StaticContentBlocksComponent,
    TranslatePipe,
  ],
  templateUrl: './enterprise-home.component.html',
  styleUrl: './enterprise-home.component.scss',
})
export class EnterpriseHomeComponent extends BasePageComponent {
  readonly #collections = inject(Collections);
  readonly #content = inject(StaticContentService);
  readonly #logger = inject(LoggerService);
  readonly #screen = inject(Screen);
  readonly #texts = inject(TranslateService);
  readonly #menus = inject(MenuNavigation);
  readonly #enterpriseId = session.contentEnterpriseId ?? 0;
  readonly #apiEndPoint = session.filesUrl ?? inject(AuthService).apiEndPoint;
  readonly #enterprise = session.selectedEnterprise;
  readonly #settings = session.uiSettings;
  readonly #recordID: Signal<string | null | undefined> = toSignal(
    this.route.paramMap.pipe(map((params) => params.get('id'))),
  );

  /** The second version of the page differs in a few places. */
  protected readonly isSecondVersion = this.route.snapshot.data['isSecondVersion'] === true;
  protected readonly name = this.#enterprise?.enterprise_name ?? session.selectedEnterpriseName;
  protected readonly takesChildren = this.#enterprise?.allow_child_enterprises === true;
  protected readonly enterprise_address = this.#settings?.enterprise_address ?? '';
  protected readonly sidebarTopImage = this.#settings?.enterprise_top_image_file_name
    ? this.commonService.checkLocalMobileDataImages(
        this.#settings.enterprise_top_image_file_path,
        this.#settings.enterprise_top_image_file_name,
        false,
      )
    : '';
  protected readonly stores = this.#stores();
  protected readonly eventsAreOpen = this.#menus.leads('/events/events');
  /** The second version shows the way to all posts to everybody. */
  protected readonly allPosts =
    (this.isSecondVersion || this.roleRightsValidationByPage(pageEnum.POST)) && this.#menus.leads(STANDARD_HOME)
      ? STANDARD_HOME
      : undefined;

  protected readonly childEnterprisesList = this.#part('getChildEnterprises', () =>
    this.#collections.of(enterprise).pick<ChildEnterprise>([['parententerpriseid', this.#enterpriseId]]),
  );
  protected readonly digitalAssetsImagesData = this.#part('', () => this.#getDigitalAssetsListData());
  protected readonly postListData = this.#part('getPosts', () => this.#getPosts());
  protected readonly eventsListData = this.#part('getEvents', () => this.#getEvents());

  protected readonly contentData = resource({
    params: () => this.#recordID() ?? undefined,
    loader: ({ params }) => this.#getGettingStarted(params),
  });
  protected readonly pageTitle = computed(() => this.contentData.value()?.content_page_display_name ?? '');

  /** A section's data: undefined while loading, an empty list on failure. */
  #part<T>(operation: string, load: () => Promise<readonly T[]>): Signal<readonly T[] | undefined> {
    return resource({
      loader: () =>
        load().catch((error: unknown): readonly T[] => {
          if (operation) this.#logger.setLoggerError(SOURCE, operation, error);
          return [];
        }),
    }).value;
  }

  async #getGettingStarted(recordID: string): Promise<CustomScreenContent | undefined> {
    try {
      const pages = await this.#content.getContentPagesList<CustomScreenContent[]>(this.#enterpriseId);
      const page = pages.find(({ _id }) => String(_id) === recordID);
      if (page) this.commonService.trackView(page.content_page_display_name);
      return page;
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'getContentPagesList', error);
      return undefined;
    }
  }

  async #getDigitalAssetsListData(): Promise<CarouselImage[]> {
    const { rows } = await this.#collections.of(digitalAsset).list([
      ['enterprise.enterprise_id', this.#enterpriseId],
      ['digital_asset_type.lookup_name', 'IMAGE'],
      ['is_published', true],
      ['mobileview', this.#screen.isMobileWindow() || undefined],
    ]);
    return rows.flatMap(({ _id, title, digital_asset_details: { file_path, preview_file_name, file_name } }) => {
      const name = preview_file_name || file_name;
      return file_path && name ? [{ _id, title, source: this.#address(file_path, name) }] : [];
    });
  }

  async #getPosts(): Promise<ShownPost[]> {
    const { rows } = await this.#collections.of(post).list(
      [
        ['skip', syncQueryEnum.SKIP],
        ['limit', syncQueryEnum.LIMIT],
        ['enterprise.enterprise_id', this.#enterpriseId],
        ['parent_post', 'false'],
      ],
      false,
      syncQueryEnum.SYNCFREQ,
    );
    return rows.map((row) => ({
      _id: row._id,
      text: row.post_text,
      kind: row.post_type.lookup_name,
      ratio: row.post_file_ratio,
      ...(!row.is_archive &&
        row.post_file_path &&
        row.post_file_name && { media: this.#address(row.post_file_path, row.post_file_name) }),
      ...(row.post_file_thumbnail_path && { poster: this.#apiEndPoint + row.post_file_thumbnail_path }),
    }));
  }

  async #getEvents(): Promise<EventTile[]> {
    const { rows } = await this.#collections.of(event).list(
      [
        ['enterprise.enterprise_id', this.#enterpriseId],
        ['status', 'ACTIVE'],
        ['mobileview', this.#screen.isMobileWindow() || undefined],
      ],
      false,
      syncQueryEnum.SYNCFREQ,
    );
    const { timeZoneDescription } = this.commonService.getLoginUserTimeZoneDateFormat();
    const { utcMinutes, utcMinutesSign } = this.commonService.getUTCMinuteAndSign(timeZoneDescription);
    const shown = (date: string) =>
      this.commonService.convertDateToUserFormat(
        this.commonService.convertDateToUserTimeZone(date, utcMinutes, utcMinutesSign),
        dateFormatsEnum.HOURS_MINS,
      );
    const context = {
      isPhone: this.#screen.isMobileWindow(),
      assets: this.#apiEndPoint,
      enterpriseImage: String(this.sidebarTopImage),
      location: (await this.#texts.getAsync('COMMON_FIELDS.LOCATION')) as string,
      shown,
    };
    return rows.map((row) => eventTile(row, context));
  }

  #address(folder: string, file: string): string {
    return `${this.#apiEndPoint}${folder}/${file}`;
  }

  #stores() {
    const general = session.generalSettings?.rows[0]?.configoption_json.generalConfigOptions;
    const own = general?.['store_settings'] as Partial<typeof environment.stores> | undefined;
    return {
      playstore: own?.google_play_store_url || environment.stores.google_play_store_url,
      appstore: own?.app_store_url || environment.stores.app_store_url,
    };
  }
}
