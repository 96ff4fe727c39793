import { Component, computed, DestroyRef, ElementRef, inject, Injector, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { Router, RouterOutlet } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import { CallService } from './calls/call-service.ts';
import { ConfigOptionsService } from './configuration/config-options-service.ts';
import { Dialogs } from './dialogs/dialogs.ts';
import { API_END_POINT } from './environment.ts';
import { LocalStorageUtils } from './local-storage.ts';
import { LoggerService } from './logger.ts';
import { BackgroundMode } from './platform/background-mode.ts';
import { focusAfterNavigation } from './navigation/focus-after-navigation.ts';
import { keepFocus } from './navigation/kept-focus.ts';
import { InterruptedInput } from './navigation/interrupted-input.ts';
import { announceInterruptedStart } from './navigation/interrupted-start.ts';
import { openOwnLinks } from './navigation/own-links.ts';
import { WindowTitle } from './navigation/window-title.ts';
import { BrowserNotifications } from './notices/browser-notifications.ts';
import { announceChosenFiles } from './notices/chosen-files.ts';
import { ignoreComposedKeys } from './platform/composed-keys.ts';
import { keepPresses } from './platform/kept-presses.ts';
import { Platform } from './platform/platform.ts';
import { PushTokens } from './platform/push-tokens.ts';
import { HostedSignIn } from './session/hosted-sign-in.ts';
import { session } from './session/session.ts';
import { SharedService } from './shared-service.ts';
import { SyncDecisions } from './sync/sync-decisions.ts';
import { AppLanguage } from './texts/app-language.ts';
import { ThemeService } from './themes/theme-service.ts';

@Component({
  selector: 'app-root',
  imports: [MatProgressBarModule, RouterOutlet, TranslatePipe],
  template: `
    @if (loading()) {
      <mat-progress-bar
        class="global-loader"
        mode="indeterminate"
        aria-live="polite"
        [aria-label]="
          language.hasTexts() ? ('COMMON_VALIDATION_MESSAGES.VALID_LOADING_PLEASE_WAIT' | translate) : 'Loading'
        "
      />
    }
    @if (language.hasTexts()) {
      <router-outlet />
    }
  `,
  styles: `
    .global-loader {
      position: fixed;
      inset: 0 0 auto;
      z-index: 1200;
      /* What is there at once needs no bar. */
      animation: appear 0.2s 0.2s backwards;
    }
    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class AppComponent {
  readonly #endPoint = inject(API_END_POINT);
  readonly #platform = inject(Platform);
  readonly #logger = inject(LoggerService);
  readonly #dialogs = inject(Dialogs);
  readonly #configOptions = inject(ConfigOptionsService);
  readonly #calls = inject(CallService);
  readonly #browserNotification = inject(BrowserNotifications);
  readonly #push = inject(PushTokens);
  readonly #sync = inject(SyncDecisions);
  readonly #hostedSignIn = inject(HostedSignIn);
  readonly #background = inject(BackgroundMode);
  readonly #injector = inject(Injector);
  readonly #router = inject(Router);
  readonly #reading = signal(false);
  protected readonly language = inject(AppLanguage);
  /** On a slow connection the next page's code takes its time, too. */
  readonly loading = computed(() => this.#reading() || !!this.#router.currentNavigation() || !this.language.hasTexts());

  apiEndPoint = this.#endPoint;
  platformIs = false;
  myId: number | undefined;
  backgroundModeStateHandler?: (state: string) => void;
  connDeviceHandler?: (notice: string) => void;

  constructor() {
    inject(ThemeService).applyStoredLook();
    this.language.applyStored();
    inject(DestroyRef).onDestroy(inject(WindowTitle).follow(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement));
    focusAfterNavigation();
    keepFocus();
    const listeners = new AbortController();
    ignoreComposedKeys(listeners.signal);
    inject(DestroyRef).onDestroy(() => listeners.abort());
    announceChosenFiles();
    openOwnLinks();
    inject(InterruptedInput);
    announceInterruptedStart();
    keepPresses();
    this.initiateHandlers();
    inject(SharedService)
      .changeEmittedLoader.pipe(takeUntilDestroyed())
      .subscribe((on) => this.#reading.set(on));
    void this.initializeApp();
  }

  async initializeApp(): Promise<void> {
    this.apiEndPoint = session.filesUrl ?? this.#endPoint;
    await this.#platform.ready();
    if (!this.#platform.isBrowserApp())
      this.#injector.get((await import('./platform/kept-downloads.ts')).KeptDownloads);
    LocalStorageUtils.storeValue(storageKeysEnum.API_END_POINT, this.#endPoint);
    if (this.#platform.isHandheld()) await this.#platform.onOpenUrl((url) => this.#hostedSignIn.onRedirectUri(url));
    this.platformIs = this.#platform.is('ios');
    LocalStorageUtils.storeValue(storageKeysEnum.IS_IOS, this.platformIs);
    await this.#platform.onBackButton((canGoBack) => {
      // An open dialog, sheet, menu or list closes first. The overlays listen for Escape by its key code.
      if (document.querySelector('.cdk-overlay-backdrop-showing, .mat-mdc-autocomplete-visible, [role=dialog]'))
        document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode: 27, bubbles: true }));
      else if (canGoBack) history.back();
      else void this.presentAlertConfirm1();
    });
    const isGuest = session.isGuest;
    if (!isGuest) void this.#keepPosition();
    this.myId = session.me;
    if (!this.myId) return;
    // Every sign-in ends with a reload, so listeners and offline sync are started here.
    if (!isGuest) this.#calls.subscribeForAudioVideoCall(this.myId);
    if (!isGuest) this.#push.start();
    this.#sync.startSyncFromAws();
    this.#browserNotification.getnotifications();
    // What waits is sent whichever page is open.
    if (!isGuest) this.#injector.get((await import('./outbox/outbox.ts')).Outbox);
  }

  async getToken(userProfileId: number | string): Promise<void> {
    await this.#platform.ready();
    this.#calls.storeCallToken(await this.#calls.generateJWTtoken(userProfileId));
  }

  initiateHandlers(): void {
    this.backgroundModeStateHandler = (state) => {
      this.#logger.setLoggerInfo(1, 'app.component', 'initiateHandlers:BACKGROUNDMODESTATE', state);
      if (state === 'activate') this.#background.disableWebViewOptimizations();
    };
    this.connDeviceHandler = (notice) => {
      this.#logger.setLoggerInfo(1, 'app.component', 'initiateHandlers:CONNDEV:ENABLINGBACKGROUNDMODE', notice);
      this.#background.enable();
    };
    this.#background.listen(this.backgroundModeStateHandler);
  }

  async presentAlertConfirm1(): Promise<void> {
    const leave = await this.#dialogs.confirm({
      title: 'APP.EXIT',
      text: 'APP.EXIT_TEXT',
      no: 'COMMON_BUTTONS.BUTTON_CANCEL',
      yes: 'APP.CLOSE',
    });
    if (leave) await this.#platform.exitApp();
  }

  async #keepPosition(): Promise<void> {
    const position = await this.#platform.position();
    if (position) LocalStorageUtils.storeValue(storageKeysEnum.CURRENT_POSITION, position);
  }

  async getSyncSettingJson(): Promise<void> {
    try {
      await this.#platform.ready();
      const { rows } = await this.#configOptions.getsyncSettingsData(session.selectedEnterpriseId);
      if (rows) LocalStorageUtils.storeValue(storageKeysEnum.SYNC_SETTINGS, rows);
    } catch (error) {
      this.#logger.setLoggerError('app.component', 'getSyncSettingJson', error);
    }
  }
}
