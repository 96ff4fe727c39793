import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { completeUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { mapQueryOf } from '../../../domain/events/live/live-event.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { contrast, readableOn } from '../../core/themes/themes.ts';
import { Locator, RatingDialogComponent, RatingStarsComponent } from '../../facilities/index.ts';
import { ZoomableDirective } from '../../framework/files/zoomable.directive.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../framework/kinds/page-context.ts';
import { SponsoredBannerComponent } from '../../framework/banners/sponsored-banner.component.ts';
import { SponsoredRows } from '../../framework/table/sponsored-rows.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { PUBLIC_EVENTS_PATH } from './public-event-service.ts';
import { PublicEventState } from './public-event-state.ts';

/** Settings start with black, which can't be read on most button colours. */
const textOn = (ground: string, chosen: string) => (contrast(chosen, ground) >= 4.5 ? chosen : readableOn(ground));

type Card = 'description' | 'contact' | 'similarAssets' | 'deals';

/** One public event, in cards that open and close. */
@Component({
  selector: 'app-public-event-detail',
  imports: [
    ImageTransformPipe,
    MatButtonModule,
    NgTemplateOutlet,
    PageheaderComponent,
    RatingStarsComponent,
    RecordUnreadComponent,
    RouterLink,
    SponsoredBannerComponent,
    TranslatePipe,
    ZoomableDirective,
  ],
  providers: [PublicEventState, SponsoredRows],
  templateUrl: './public-event-detail.component.html',
  styleUrls: [
    '../../framework/views/record-page.scss',
    '../../framework/views/detail-cards.scss',
    '../../framework/views/detail-colors.scss',
  ],
  host: {
    '[style.--button-color]': 'settings.application_color',
    '[style.--button-text-color]': 'buttonText',
    '[style.--link-color]': 'settings.link_text_color',
  },
})
export class PublicEventDetailComponent implements OnInit {
  readonly id = input.required<string>();
  readonly #route = inject(ActivatedRoute).snapshot;
  readonly #dialogs = inject(Dialogs);
  readonly #forms = inject(TextForms);
  readonly #locator = inject(Locator);
  readonly #logger = inject(LoggerService);
  readonly #open = signal<readonly Card[]>(['description', 'contact', 'similarAssets']);

  protected readonly state = inject(PublicEventState);
  protected readonly path = PUBLIC_EVENTS_PATH;
  protected readonly titles = [{ key: 'COMMON_FIELDS.DETAILS' }];
  protected readonly menuQuery = menuQueryOf(this.#route.queryParams);
  protected readonly seesEventPage = inject(RightsService).can('EVENTS', 'VIEW');
  protected readonly settings = completeUiSettings(inject(EnterpriseLook).storedSettings());
  protected readonly buttonText = textOn(this.settings.application_color, this.settings.text_color);
  protected readonly addressLine = viewChild<ElementRef<HTMLElement>>('addressLine');

  protected readonly place = computed(() => {
    const { facilityObj, Venue, properties, address } = this.state.event()!;
    const showsCity = this.state.config()?.isCityEnabled ?? this.settings.general_settings?.is_city_enabled;
    return [facilityObj.facilityName || Venue, properties.fleetTypeDisplayName, showsCity && address?.city]
      .filter(Boolean)
      .join(' · ');
  });
  protected readonly address = computed(() => {
    const address = this.state.event()?.address ?? {};
    const text = [address.address_line1, address.address_line2, address.city, address.state?.state_name, address.ZIP];
    return { text: text.filter(Boolean).join(', '), url: this.#forms.getLocationMapUrl(mapQueryOf(address))[0] };
  });

  constructor() {
    // The list's Locate option leads to the address.
    if (this.#route.fragment === 'address') effect(() => this.addressLine()?.nativeElement.focus());
  }

  ngOnInit(): void {
    const navigation = { id: this.id(), ...this.menuQuery };
    LocalStorageUtils.storeValue(storageKeysEnum.PAGE_NAME, 'eventsDeatailsPage');
    LocalStorageUtils.storeValue(storageKeysEnum.CONFIG_ITEM_DATA, navigation);
    LocalStorageUtils.storeValue(storageKeysEnum.CONFIG_ITEM, navigation);
    this.load();
  }

  protected load(): void {
    void this.state.load(Number(this.id().split('$')[0]));
  }

  protected isOpen(card: Card): boolean {
    return this.#open().includes(card);
  }

  protected handleTab(card: Card): void {
    this.#open.update((open) => (open.includes(card) ? open.filter((one) => one !== card) : [...open, card]));
    if (card === 'deals' && this.isOpen(card)) void this.state.getPromotionsByFleetId();
  }

  /** A facility is shown on its floor plan; otherwise the link itself leads to the maps application. */
  protected fromAssetsList(click: Event): void {
    const { fleetId } = this.state.event()!;
    if (!fleetId) return;
    click.preventDefault();
    this.#locator
      .locate(fleetId)
      .catch((error: unknown) => this.#logger.setLoggerError('PublicEventDetailComponent', 'fromAssetsList', error));
  }

  protected async ratenow(): Promise<void> {
    const { _id, event_name } = this.state.event()!;
    const data = { id: _id, name: event_name, deviceId: this.state.deviceId(), rated: 'PUBLIC_EVENTS.RATED' };
    if (await this.#dialogs.open(RatingDialogComponent, { data, width: '360px' })) await this.state.getAvgRateEvent();
  }
}
