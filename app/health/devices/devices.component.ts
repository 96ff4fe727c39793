import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { trackViewNamesEnum } from '../../../domain/constants/track-views.ts';
import { bandFactsIn } from '../../../domain/health/band-facts.ts';
import { Analytics } from '../../core/analytics.ts';
import { LoggerService } from '../../core/logger.ts';
import { Platform } from '../../core/platform/platform.ts';
import { session } from '../../core/session/session.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { demoDevice } from '../../core/devices/demo-device.ts';
import { STATECONNECTED, STATERECONNECTING } from '../../core/devices/device-interface.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { HealthService } from './health-service.ts';
import { HealthStoreReadings } from './health-store-readings.ts';

const ICONS: Readonly<Record<string, string>> = { sensor: 'heart-pulse', wristband: 'stopwatch', demo: 'flask' };

/** The person's health devices: Bluetooth, the connected one with its readings, the camera and the phone's health store. */
@Component({
  selector: 'app-devices',
  imports: [MatButtonModule, MatProgressSpinnerModule, PageheaderComponent, TranslatePipe],
  providers: [HealthStoreReadings],
  templateUrl: './devices.component.html',
  styleUrl: './devices.component.scss',
})
export class DevicesComponent {
  readonly #platform = inject(Platform);
  readonly #logger = inject(LoggerService);
  #savedId?: string;
  protected readonly deviceServices = inject(HealthDeviceService);
  protected readonly store = inject(HealthStoreReadings);

  protected readonly titles = [
    { key: 'COMMON_FIELDS.ALL' },
    { key: 'COMMON_PAGE_TITLES.DEVICES', showSubMenuDisplayName: true },
  ];
  protected readonly SHOWDEMODEVICE = true;
  protected readonly isBrowserApp = this.#platform.isBrowserApp();
  /** The health store can be used. */
  protected readonly isThirdPartyAccess = inject(HealthService).isSupported;
  protected readonly isPlatfromIOS = this.#platform.is('ios');

  protected readonly connected = this.deviceServices.connectedDevice;
  protected readonly facts = computed(() => bandFactsIn(this.deviceServices.lastBLEFWBATT()));
  /** A scan also finds beacons and televisions. */
  protected readonly found = computed(() =>
    this.deviceServices.devices().filter(({ type, id }) => type && id !== this.connected().id),
  );
  protected readonly icon = (type: string) => ICONS[type] ?? 'heart-pulse';

  constructor() {
    inject(Analytics).trackView(trackViewNamesEnum.DEVICE);
    this.deviceServices.subjectCONNDEVICE.pipe(takeUntilDestroyed()).subscribe(() => this.#connectionChanged());
    void this.deviceServices.setBluetoothStateHandler();
    this.deviceServices.learnSettings();
    this.deviceServices.addDemoDevice();
    // Each scan starts with an empty list.
    this.deviceServices.subjectENDSCAN.pipe(takeUntilDestroyed()).subscribe(() => this.deviceServices.addDemoDevice());
    if (this.isThirdPartyAccess) void this.store.authorizeHealth();
    else this.#logger.setLoggerInfo(1, 'DevicesComponent', 'ionViewWillEnter', 'The platform is not supported');
  }

  protected async scanBLEDevices(): Promise<void> {
    await this.deviceServices.scanBLEDevices();
    this.deviceServices.addDemoDevice();
  }

  #connectionChanged(): void {
    const { id, type, state } = this.connected();
    if (state === STATECONNECTED && type !== demoDevice.type) this.#savedId = id;
    // One that never was connected isn't the person's.
    if (id === this.#savedId && state !== STATERECONNECTING) void this.saveDeviceDetails();
  }

  async saveDeviceDetails(): Promise<void> {
    const { enterprise, user_profile_id, f_name, l_name } = session.user!;
    const { enterprise_id, enterprise_name, short_name } = enterprise;
    const { name, type, id, state: status } = this.connected();
    try {
      await this.deviceServices.saveDeviceData({
        enterprise: { enterprise_id, enterprise_name, short_name },
        user_profile: { user_profile_id, f_name, l_name },
        connected_device_details: { name, type, id, status },
      });
    } catch (error) {
      this.#logger.setLoggerError('DevicesComponent', 'saveDeviceDetails', error);
    }
  }
}
