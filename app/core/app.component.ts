import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { RouterOutlet } from '@angular/router';
import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import { ConfigOptionsService } from './configuration/config-options-service.ts';
import { Dialogs } from './dialogs/dialogs.ts';
import { API_END_POINT } from './environment.ts';
import { LocalStorageUtils, stored } from './local-storage.ts';
import { LoggerService } from './logger.ts';
import { Platform } from './platform/platform.ts';
import { SharedService } from './shared-service.ts';

@Component({
  selector: 'app-root',
  imports: [MatProgressBarModule, RouterOutlet],
  template: `
    @if (loading()) {
      <mat-progress-bar class="global-loader" mode="indeterminate" aria-label="Loading" />
    }
    <router-outlet />
  `,
  styles: `
    .global-loader { position: fixed; inset: 0 0 auto; z-index: 1200; }
  `,
})
export class AppComponent {
  readonly #endPoint = inject(API_END_POINT);
  readonly #platform = inject(Platform);
  readonly #logger = inject(LoggerService);
  readonly #dialogs = inject(Dialogs);
  readonly #configOptions = inject(ConfigOptionsService);
  readonly #reading = signal(false);
  readonly loading = computed(() => this.#reading());

  apiEndPoint = this.#endPoint;
  platformIs = false;
  myId: string | undefined;
  backgroundModeStateHandler?: (state: string) => void;
  connDeviceHandler?: (notice: string) => void;

  constructor() {
    inject(SharedService).changeEmittedLoader.pipe(takeUntilDestroyed()).subscribe((on) => this.#reading.set(on));
    void this.initializeApp();
  }

  async initializeApp(): Promise<void> {
    this.apiEndPoint = stored(storageKeysEnum.S3_URL) ?? this.#endPoint;
    await this.#platform.ready();
    LocalStorageUtils.storeValue(storageKeysEnum.API_END_POINT, this.#endPoint);
    this.platformIs = this.#platform.is('ios');
    LocalStorageUtils.storeValue(storageKeysEnum.IS_IOS, this.platformIs);
    await this.#platform.onBackButton((canGoBack) => (canGoBack ? history.back() : void this.presentAlertConfirm1()));
    this.myId = stored(storageKeysEnum.LOG_IN_USER_ID);
  }

  async presentAlertConfirm1(): Promise<void> {
    const leave = await this.#dialogs.confirm({
      title: 'Exit App',
      text: 'Are you sure you want to exit the app?',
      no: 'Cancel',
      yes: 'Close App',
    });
    if (leave) await this.#platform.exitApp();
  }

  async getSyncSettingJson(): Promise<void> {
    try {
      await this.#platform.ready();
      const { rows } = await this.#configOptions.getsyncSettingsData(stored(storageKeysEnum.SELECTED_ENTERPRISE) ?? '0');
      if (rows) LocalStorageUtils.storeValue(storageKeysEnum.SYNC_SETTINGS, rows);
    } catch (error) {
      this.#logger.setLoggerError('app.component', 'getSyncSettingJson', error);
    }
  }
}
