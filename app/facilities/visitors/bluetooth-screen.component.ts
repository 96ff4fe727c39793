import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatDialog } from '@angular/material/dialog';
import { MatMenuModule } from '@angular/material/menu';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { delay, firstValueFrom, interval, type Observable, switchMap, timer } from 'rxjs';
import { defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import {
  coolOffMs,
  greetingsAt,
  messageFor,
  type BeaconMessage,
  type Greeting,
} from '../../../domain/facilities/visitors/beacon-messages.ts';
import type { MediaKind } from '../../../domain/media/media-kind.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { InAppNotices } from '../../core/notices/in-app-notices.ts';
import { Bluetooth, type BleDevice } from '../../core/platform/bluetooth.ts';
import { Platform } from '../../core/platform/platform.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { session } from '../../core/session/session.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { BluetoothEnablePopupComponent } from './bluetooth-enable-popup.component.ts';
import { BluetoothScreenService } from './bluetooth-screen-service.ts';

const DECIDE_MS = 2000;
/** Between two scans, to spare the battery. */
const PAUSE_MS = 20_000;
/** Messages begin and beacons change while the app stays open. */
const REREAD_MS = 300_000;
const USUAL_DISPLAY_SECONDS = 5;
const ASKED = 'bluetooth_asked';
/** The service "device_information". */
const DEVICE_INFORMATION = '0000180a-0000-1000-8000-00805f9b34fb';

/** Recognises the enterprise's beacons and logs visits to them: by scanning on phones, by the picker on a desktop. */
@Component({
  selector: 'app-bluetooth-screen',
  imports: [MatButtonModule, MatMenuModule, TranslatePipe],
  template: `
    @if (isOnDesktop()) {
      <button
        matIconButton
        type="button"
        [matMenuTriggerFor]="menu"
        [attr.aria-label]="'BLUETOOTH.MESSAGES' | translate"
      >
        <i class="fas fa-tower-broadcast" aria-hidden="true"></i>
      </button>
      <mat-menu #menu>
        @for (one of messages(); track $index) {
          <p>
            <small>{{ one.place }}</small>
            <b>{{ one.message_title }}</b>
            {{ one.message_description }}
          </p>
        } @empty {
          <p>{{ 'BLUETOOTH.NO_MESSAGES' | translate }}</p>
        }
        @if (bluetooth.hasPicker) {
          <button mat-menu-item type="button" (click)="scanWebBLEDevices()">{{ 'BLUETOOTH.PICK' | translate }}</button>
        }
      </mat-menu>
    }
  `,
  styles: `
    [matIconButton] {
      color: inherit;
      font-size: 1rem;
    }
    p {
      display: grid;
      margin: 0;
      padding: 8px 12px;
    }
    small {
      color: var(--muted-text-color);
    }
  `,
})
export class BluetoothScreenComponent {
  readonly #service = inject(BluetoothScreenService);
  readonly #devices = inject(HealthDeviceService);
  readonly #settings = inject(Collections).of(defaultUiSettings);
  readonly #platform = inject(Platform);
  readonly #dialogs = inject(MatDialog);
  readonly #notices = inject(InAppNotices);
  readonly #urls = inject(MediaUrls);
  readonly #menus = inject(MenuNavigation);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  readonly #destroyed = inject(DestroyRef);
  /** Guests share one profile, so they have no history. */
  readonly #isGuest = inject(RightsService).validateAccess();
  readonly #enterpriseId = session.selectedEnterpriseId;
  readonly #beacons = signal<readonly BeaconMessage[]>([]);
  /** When each beacon last counted, by its id. */
  readonly #metAt = new Map<number, number>();

  protected readonly bluetooth = inject(Bluetooth);
  protected readonly isOnDesktop = signal(false);
  protected readonly messages = computed(() =>
    this.#beacons().flatMap((met) =>
      greetingsAt(met, new Date()).map((one) => ({ ...one, place: met.facility.facility_name })),
    ),
  );

  constructor() {
    this.intiate();
  }

  intiate(): void {
    const enableBluetoothScreen = this.#settings
      .list([['enterprise.enterprise_id', this.#enterpriseId]], true)
      .then(({ rows }) => rows[0]?.screens?.bluetooth_screen?.is_screen_enabled === true, this.#failed('intiate'));
    // On a slow connection the settings come later than that.
    const decision = timer(DECIDE_MS).pipe(switchMap(() => enableBluetoothScreen));
    this.#on(decision, (isEnabled) => isEnabled && this.#start());
  }

  protected async scanWebBLEDevices(): Promise<void> {
    try {
      const device = await this.bluetooth.pick([DEVICE_INFORMATION]);
      LocalStorageUtils.storeValue(keys.WEB_BLUETOOTH_DEVICE, device.name ?? '');
      this.#checkAndAddDevice(device);
      await this.bluetooth.connect(device);
    } catch {
      // The person chose none, or the beacon takes no connections, which a visit does not need.
    }
  }

  #readBeacons(): Promise<void> {
    return this.#service
      .getBeaconsList(this.#enterpriseId)
      .then((entries) => this.#beacons.set(entries), this.#failed('getBeaconsList'));
  }

  async #start(): Promise<void> {
    await this.#readBeacons();
    this.#on(interval(REREAD_MS), () => this.#readBeacons());
    if (!this.#platform.isHandheld()) return this.isOnDesktop.set(true);
    if (!this.bluetooth.canScan) return this.#log('The platform is not supported');
    this.#initiateHandlers();
    this.#devices.forceScanBLEDevices();
  }

  #initiateHandlers(): void {
    const devices = this.#devices;
    this.#on(devices.subjectBLUETOOTH, ([, state]) => {
      this.#log(`CONSTRUCTOR:SUBSCRIBE:BLUETOOTH:STATUS ${state}`);
      if (state === 'off') void this.#askToEnable();
    });
    this.#on(devices.subjectFOUNDDEVICE, ([, index]) => {
      const device = devices.devices()[index]!;
      this.#log(`CONSTRUCTOR:SUBSCRIBE:FOUNDDEVICE ${device.id}`);
      this.#checkAndAddDevice(device);
    });
    this.#on(devices.subjectENDSCAN, () => this.#log('CONSTRUCTOR:SUBSCRIBE:ENDSCAN'));
    this.#on(devices.subjectENDSCAN.pipe(delay(PAUSE_MS)), () => devices.forceScanBLEDevices());
  }

  /** Once for as long as the app stays open. */
  async #askToEnable(): Promise<void> {
    if (sessionStorage.getItem(ASKED)) return;
    sessionStorage.setItem(ASKED, 'true');
    const popup = this.#dialogs.open<unknown, void, boolean>(BluetoothEnablePopupComponent, { width: '360px' });
    if (await firstValueFrom(popup.afterClosed())) this.#devices.forceScanBLEDevices();
  }

  #checkAndAddDevice(device: BleDevice): void {
    const met = messageFor(this.#beacons(), device);
    if (!met || Date.now() < (this.#metAt.get(met.beacon_id) ?? 0) + coolOffMs(met)) return;
    this.#metAt.set(met.beacon_id, Date.now());
    for (const greeting of greetingsAt(met, new Date())) this.#show(greeting, Number(met.display_duration_in_sec));
    if (!this.#isGuest) this.#service.logVisit(met).catch(this.#failed('getVisitorHistory'));
  }

  #show({ message_title, message_description = '', link_to_screen, ...greeting }: Greeting, seconds: number): void {
    const { message_type, message_file_path: folder, message_file_name: file } = greeting;
    const kind = message_type.lookup_name as MediaKind;
    const isPicture = kind === 'IMAGE';
    const media = file && !isPicture ? { kind, url: this.#urls.imageManipulation(folder!, file) } : undefined;
    const path = link_to_screen?.navigation_path;
    this.#notices.announce({
      title: message_title,
      messagesData: {
        image: file && `${folder}/${file}`,
        imageenable: isPicture,
        message: escapeMarkup(message_description),
        media,
      },
      // Whoever listens or watches closes it.
      seconds: media ? undefined : seconds || USUAL_DISPLAY_SECONDS,
      open: () => {
        if (path && !this.#menus.opensOutside(path) && this.#menus.leads(path)) void this.#router.navigateByUrl(path);
      },
    });
  }

  #on<T>(stream: Observable<T>, handler: (value: T) => unknown): void {
    if (!this.#destroyed.destroyed) stream.pipe(takeUntilDestroyed(this.#destroyed)).subscribe(handler);
  }
  #log(text: string): void {
    this.#logger.setLoggerInfo(1, 'BluetoothScreenComponent', 'ionViewWillEnter', text);
  }
  #failed(operation: string) {
    return (error: unknown) => this.#logger.setLoggerError('BluetoothScreenComponent', operation, error);
  }
}
