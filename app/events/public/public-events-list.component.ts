/*
 * Shows the public events list and turns touches, taps and the browser's online event into calls
 * on its own state object, which holds the window and the events. On creation it reads the display
 * settings from the session and starts three independent loads: the events, the cache settings and
 * the facility icons. None waits for another, so the list can appear before its icons do.
 * Returning to a kept page reads only the events again.
 */
import { Component, computed, inject, signal, type TemplateRef, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatDialog, MatDialogModule } from '@angular/material/dialog';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { mapSettingsOf } from '../../../domain/admin/tenants/map-settings.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { windowTitle } from '../../../domain/events/public/event-window.ts';
import { iconClassOf } from '../../../domain/facilities/sites/ui-icon.ts';
import { Analytics } from '../../core/analytics.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import type { KeptPage } from '../../core/navigation/route-reuse.ts';
import { session } from '../../core/session/session.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { FacilitiesService } from '../../facilities/index.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../framework/kinds/page-context.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { NearViewDirective } from '../../framework/table/near-view.directive.ts';
import { PUBLIC_EVENTS_PATH, publicContext } from './public-event-service.ts';
import { PublicEventTexts, type ShownEvent } from './public-event-texts.ts';
import { PublicEventsState } from './public-events-state.ts';

/** Shorter touch movements are taps. */
const SWIPE_PX = 40;

/** The events that an enterprise publishes, a day, a week or a month at a time. */
@Component({
  selector: 'app-public-events-list',
  imports: [
    ImageTransformPipe,
    ListNoticeComponent,
    MatButtonModule,
    MatButtonToggleModule,
    MatDialogModule,
    NearViewDirective,
    PageheaderComponent,
    RouterLink,
    TranslatePipe,
  ],
  providers: [PublicEventsState],
  templateUrl: './public-events-list.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './public-events-list.component.scss'],
  host: { '(window:online)': 'state.reconnected()' },
})
export class PublicEventsListComponent implements KeptPage {
  readonly #texts = inject(PublicEventTexts);
  readonly #dialog = inject(MatDialog);
  readonly #logger = inject(LoggerService);
  readonly #facilities = inject(FacilitiesService);
  readonly #cache = inject(PageCacheSettings);
  /** The icons of the building's facilities, by their ids. */
  readonly #icons = signal(new Map<number | undefined, string | undefined>());

  protected readonly state = inject(PublicEventsState);
  protected readonly menuQuery = menuQueryOf(inject(ActivatedRoute).snapshot.queryParams);
  protected readonly titles = [{ key: 'PUBLIC_EVENTS.TITLE' }];
  protected readonly modes = ['Date', 'Week', 'Month'] as const;
  /**
   * Follows the window signal, so the heading changes at once on a move, before the events of the
   * new window have arrived.
   */
  protected readonly title = computed(() => windowTitle(this.state.window()));
  protected readonly isGrid = signal(true);
  protected readonly publishEnabled = signal(false);
  protected readonly popup = viewChild.required<TemplateRef<unknown>>('popup');
  /**
   * Where the current touch began, in pixels. It must be set before `swiped` runs, which measures
   * the distance from it.
   */
  protected touchedAt = 0;

  /**
   * A constructor cannot await, so the loads are only started here. The state's load handles its
   * own failures; the other two would end as unhandled rejections without their catch.
   */
  constructor() {
    inject(Analytics).trackView('OPPPORTUNITIES');
    this.#getEnterpriseData();
    void this.state.getpubliceventslocal();
    this.#getsyncSettings().catch((error: unknown) => this.#log('getsyncSettings', error));
    this.#getFacilitiesList().catch((error: unknown) => this.#log('getFacilitiesList', error));
  }

  /**
   * A kept page is reused without running its constructor again, so the events are refreshed here.
   * The window, the scroll steps and the icons stay as they were.
   */
  entered(): void {
    void this.state.getpubliceventslocal();
  }

  protected swiped(endedAt: number): void {
    // Positive when the touch ended at a smaller coordinate than it began. From 300 to 220 the
    // distance is 80, which moves the window by +1; from 220 to 300 it moves by -1; from 300 to
    // 270 it is 30, under the limit, and nothing happens. The sign keeps a long swipe to a single
    // step.
    const distance = this.touchedAt - endedAt;
    if (Math.abs(distance) >= SWIPE_PX) this.state.move(Math.sign(distance));
  }

  /**
   * Has to stay in line with the view route of the public pages, which reads the id from the same
   * place in the path.
   */
  protected pathOf({ _id }: ShownEvent): string {
    return `${PUBLIC_EVENTS_PATH}/${_id}/view`;
  }

  protected iconOf({ facilityObj, fleetId }: ShownEvent): string {
    // The event's own icon wins. Otherwise its fleet id is looked up among the facility ids. Until
    // the icons have loaded, or when the id is unknown, the calendar icon stands in, and the
    // signal brings in the right one later.
    const icon = facilityObj.facility_icon_file_name ?? this.#icons().get(fleetId);
    return icon ? iconClassOf(icon) : 'fas fa-calendar-day';
  }

  protected eventsPopupDetails(event: ShownEvent): void {
    const close = this.#texts.moment(event.registration_close_datetime, 'h:mm A');
    // Pairs of a label's translation key and a text that is ready to show. The dates are already
    // in the person's time zone, so the popup need not convert them.
    const facts = [
      ['COMMON_ADDRESS_BLOCK.VENUE', event.Venue],
      ['COMMON_FIELDS.START_DATE', this.#texts.moment(event.start_datetime, 'h:mm A')],
      ['COMMON_FIELDS.DURATION', event.duration],
      ['PUBLIC_EVENTS.REGISTRATION_CLOSES', close],
    ];
    this.#dialog.open(this.popup(), { width: '420px', maxWidth: '96vw', data: { name: event.event_name, facts } });
  }

  #getEnterpriseData(): void {
    // A session without settings is treated as one with empty settings, so the destructuring below
    // cannot fail.
    const settings: Partial<DefaultUiSettings> = session.uiSettings ?? {};
    const { general_settings: general } = settings;
    const { radiusMeters, showFleets } = mapSettingsOf(settings);
    // A missing list type counts as GRID_VIEW. Any other name switches the grid off.
    this.isGrid.set((general?.facility_list_type?.lookup_name || 'GRID_VIEW') === 'GRID_VIEW');
    if (general) LocalStorageUtils.storeValue(storageKeysEnum.SELECT_LIMIT, general.group_locate_selection_limit);
    if (radiusMeters) LocalStorageUtils.storeValue(storageKeysEnum.RADIUS_METERS, radiusMeters);
    if (showFleets) LocalStorageUtils.storeValue(storageKeysEnum.SHOW_FLEETS, showFleets);
  }

  async #getsyncSettings(): Promise<void> {
    this.publishEnabled.set(!!(await this.#cache.getCacheSettings('EVENTS')).publishEnabled);
  }

  async #getFacilitiesList(): Promise<void> {
    const { enterpriseId, buildingCode } = publicContext();
    // Without a building there is nothing to look up. The map stays empty and events without an
    // icon of their own get the calendar.
    if (!buildingCode) return;
    const { floorsData = [] } = await this.#facilities.getStaticContentJson(enterpriseId, buildingCode);
    // Flattens the features of all floors into one list. If a facility id occurs on several
    // floors, the last one decides its icon, since a later Map entry replaces an earlier one.
    const places = floorsData.flatMap(({ features }) => features);
    this.#icons.set(new Map(places.map(({ facilityId, properties }) => [facilityId, properties.iconName])));
  }

  #log(operation: string, error: unknown): void {
    this.#logger.setLoggerError('PublicEventsListComponent', operation, error);
  }
}
