import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, input, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { completeUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { isAnimal } from '../../../domain/facilities/details/asset-details.ts';
import type { FacilityBlockContent } from '../../../domain/facilities/sites/facility-content.ts';
import { nameIn, whereaboutsOf, type FacilityFeature } from '../../../domain/facilities/sites/floors-data.ts';
import { iconClassOf } from '../../../domain/facilities/sites/ui-icon.ts';
import { leadsToScreen } from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import { Analytics } from '../../core/analytics.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { Platform } from '../../core/platform/platform.ts';
import { ApiError } from '../../core/rest/api-error.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { ZoomableDirective } from '../../framework/files/zoomable.directive.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../framework/kinds/page-context.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { Locator } from '../sites/locator.ts';
import { AssetState } from './asset-state.ts';
import { RatingDialogComponent } from './rating-dialog.component.ts';
import { RatingStarsComponent } from './rating-stars.component.ts';

const WALKER = '/facedetectiondetails/facedetectiondetails/list';
const OK_OR_CANCEL = { yes: 'COMMON_BUTTONS.BUTTON_OK', no: 'COMMON_BUTTONS.BUTTON_CANCEL' };

/** A content block is known by its id. */
type Card = 'similarAssets' | 'deals' | 'contact' | number;
const FIRST_OPEN: readonly Card[] = ['similarAssets', 'contact'];

/** The facility that a list or the map has left in storage, in cards that open and close. */
@Component({
  selector: 'app-asset-details',
  imports: [
    ImageTransformPipe,
    MatButtonModule,
    MediaPreviewComponent,
    NgTemplateOutlet,
    PageheaderComponent,
    RatingStarsComponent,
    RecordUnreadComponent,
    RouterLink,
    SafeMarkupPipe,
    TranslatePipe,
    ZoomableDirective,
  ],
  providers: [AssetState],
  templateUrl: './asset-details.component.html',
  styleUrls: [
    '../../framework/views/record-page.scss',
    '../../framework/views/detail-cards.scss',
    '../../framework/views/detail-colors.scss',
    './asset-details.component.scss',
  ],
  host: {
    '[style.--app-color]': 'settings().application_color',
    '[style.--button-color]': 'settings().background_color',
    '[style.--button-text-color]': 'settings().button_text_color',
    '[style.--link-color]': 'settings().link_text_color',
  },
})
export class AssetDetailsComponent {
  /** The facility type's display name, with "~" for blanks. */
  readonly name = input.required<string>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #router = inject(Router);
  readonly #dialogs = inject(Dialogs);
  readonly #translate = inject(TranslateService);
  readonly #look = inject(EnterpriseLook);
  readonly #rights = inject(RightsService);
  readonly #gate = inject(AccountGate);
  readonly #platform = inject(Platform);
  readonly #analytics = inject(Analytics);
  readonly #locator = inject(Locator);
  readonly #sync = inject(PageCacheSettings);
  readonly #language = inject(PublishedFiles).language();
  readonly #open = signal(FIRST_OPEN);
  readonly #syncFlags = resource({ loader: () => this.#sync.getSyncSettings('FACILITIESUI') });

  protected readonly state = inject(AssetState);
  protected readonly media = inject(MediaUrls);
  protected readonly menuQuery = menuQueryOf(inject(ActivatedRoute).snapshot.queryParams);
  protected readonly missing = new ApiError({ status: 404 });
  protected readonly isAnimal = isAnimal;
  protected readonly iconClassOf = iconClassOf;
  protected readonly settings = computed(() => completeUiSettings(this.#look.storedSettings()));
  protected readonly publishEnabled = computed(() => !!this.#syncFlags.value()?.publishEnabled);
  /** An animal has no main card to name it. */
  protected readonly isNamedByTitle = computed(() => {
    const shown = this.state.fleetData();
    return !!shown && isAnimal(shown);
  });
  protected readonly titles = computed(() => {
    const shown = this.state.fleetData();
    if (!shown) return [{ value: this.name().replaceAll('~', ' ') }];
    return [{ value: this.isNamedByTitle() ? this.nameOf(shown) : shown.properties.facilityTypeDisplayName }];
  });
  protected readonly blocks = computed(() =>
    this.state
      .fleetData()
      ?.properties.custom_content_blocks?.toSorted((a, b) => a.display_sequence - b.display_sequence),
  );
  protected readonly contact = computed(() => {
    const { contact_details, address } = this.state.fleetData() ?? {};
    const { email, phone, phone_country_code } = contact_details ?? {};
    const code = phone_country_code?.lookup_name?.split('-')[0];
    const lines = [
      address?.address_line1,
      address?.address_line2,
      address?.city,
      address?.state?.state_name,
      address?.ZIP,
    ];
    return { email, address: lines.filter(Boolean).join(', '), phone: phone && (code ? `${code}-${phone}` : phone) };
  });

  constructor() {
    void this.state.show();
  }

  protected nameOf(feature: FacilityFeature): string {
    return nameIn(feature, this.#language);
  }
  protected whereabouts(feature: FacilityFeature): string {
    return whereaboutsOf(feature, this.settings().general_settings.is_city_enabled);
  }
  protected isOpen(card: Card): boolean {
    return this.#open().includes(card);
  }
  protected handleTab(card: Card): void {
    this.#open.update((open) => (open.includes(card) ? open.filter((one) => one !== card) : [...open, card]));
  }

  protected assetDetails(similar: FacilityFeature): void {
    this.#open.set(FIRST_OPEN);
    void this.state.show(similar);
    this.#host.querySelector<HTMLElement>('.head')?.focus({ preventScroll: true });
    this.#host.scrollIntoView();
  }

  protected async followToAssets(): Promise<void> {
    const isGuest = this.#rights.validateAccess();
    if (this.state.isOwnEnterprise() && !isGuest) return this.state.follow();
    if (!(await this.#dialogs.confirm({ text: 'ASSET_DETAILS.LOGIN_TO_CONTINUE', ...OK_OR_CANCEL }))) return;
    LocalStorageUtils.storeValue(keys.TO_FOLLOW_ASSET, 'toFollowAsset');
    if (isGuest) await this.#gate.accessDeniedPopup();
  }

  protected async confirmationAlert(shown: FacilityFeature): Promise<void> {
    const text = this.#translate.instant('ASSET_DETAILS.CONFIRM_UNFOLLOW', { name: this.nameOf(shown) }) as string;
    if (await this.#dialogs.confirm({ text, ...OK_OR_CANCEL })) await this.state.unfollow();
  }

  protected async ratenow(shown: FacilityFeature): Promise<void> {
    const deviceId = stored(keys.DEVICE_ID);
    const data = { id: shown.facilityId, name: this.nameOf(shown), deviceId, rated: 'ASSET_DETAILS.RATED' };
    if (await this.#dialogs.open(RatingDialogComponent, { data, width: '360px' })) await this.state.getAvgRateEvent();
  }

  protected async fromAssetsList(shown: FacilityFeature): Promise<void> {
    // The places to start from are those of the building.
    if (!shown.floor_plan_facilityObj) return this.locate(shown);
    LocalStorageUtils.storeValue(keys.TO_LOCATE_FLEET_NAME, shown.properties.facilityName);
    LocalStorageUtils.storeValue(keys.TO_ASSET, shown);
    void this.#router.navigateByUrl('/facilities/facilities/locate');
    if (stored(keys.USER_LOCATION) !== 'false') return;
    LocalStorageUtils.removeValue(keys.USER_LOCATION);
    const position = await this.#platform.position();
    if (position) return LocalStorageUtils.storeValue(keys.CURRENT_POSITION, position);
    LocalStorageUtils.storeValue(keys.USER_LOCATION, 'false');
    this.state.log('fromAssetsList', 'The position is not available');
  }

  protected locate({ facilityId }: FacilityFeature): void {
    this.#locator.locate(facilityId).catch((error: unknown) => this.state.log('locate', error));
  }

  protected hasLink({ link_to_screen: link }: FacilityBlockContent): boolean {
    return leadsToScreen(link) || !!link?.navigation_id;
  }

  protected contentRedirection({ link_to_screen: link }: FacilityBlockContent, { properties }: FacilityFeature): void {
    if (leadsToScreen(link)) {
      LocalStorageUtils.storeValue(keys.ANIMAL_CLICKED, properties.facilityName);
      void this.#router.navigateByUrl(WALKER);
    } else if (link?.navigation_id) {
      this.#analytics.trackView(`${properties.facilityName}-${link.object_name ?? ''}`);
      void this.#router.navigate(['/contentpages', link.navigation_id, 'contentpages-view']);
    }
  }
}
