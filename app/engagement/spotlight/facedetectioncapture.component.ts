/*
 * Takes pictures from the camera at a fixed pace and lists the animals that recognition finds in
 * them. goLive() starts the camera and a timer; each tick draws the video onto a canvas, and the
 * result becomes imgSrc, the source for the cropper. Recognition reads the cropped image element
 * and fills the predictions shown here. The last frame and its predictions are stored, so that
 * coming back restores them frozen instead of starting the camera. freeze() ends the camera and
 * both timers, and runs on destruction too.
 */
import { Component, computed, DestroyRef, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { ImageCropperComponent } from 'ngx-image-cropper';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { trackViewNamesEnum } from '../../../domain/constants/track-views.ts';
import { Analytics } from '../../core/analytics.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { tellParentWindow } from '../../core/navigation/parent-window.ts';
import { MediaPermissions } from '../../core/platform/media-permissions.ts';
import { Platform } from '../../core/platform/platform.ts';
import { Camera } from './camera.ts';
import type { Backend } from './image-runtime.ts';
import { Recognition, SOURCE } from './recognition.ts';
import { restoreFrame, storeFrame } from './stored-frame.ts';

/**
 * Serves both as the time between frames and as the delay before the first start.
 */
const FRAME_MS = 500;
const WIDE_WINDOW = 1024;
const WIDTH_ON_WIDE_WINDOWS = 400;
const LARGEST_SCALE = 4;

const BACKENDS: readonly (readonly [text: string, backend: Backend])[] = [
  ['WEBGL - Max Performance', 'webgl'],
  ['WASM - 90% Compatibility', 'wasm'],
  ['CPU - Max Compatibility', 'cpu'],
];

/** Tells which animal the camera is pointed at. No picture leaves the device. */
@Component({
  selector: 'app-facedetectioncapture',
  imports: [ImageCropperComponent, MatButtonModule, TranslatePipe],
  providers: [Camera, Recognition],
  templateUrl: './facedetectioncapture.component.html',
  styleUrl: './facedetectioncapture.component.scss',
  host: { '(window:pagehide)': 'showSideMenu()' },
})
export class FacedetectioncaptureComponent {
  protected readonly camera = inject(Camera);
  protected readonly recognition = inject(Recognition);
  protected readonly navigation = inject(PageNavigation);
  protected readonly isBrowser = inject(Platform).isBrowserApp();
  readonly #analytics = inject(Analytics);
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);
  readonly #page = inject(DestroyRef);
  readonly #permissions = inject(MediaPermissions);
  readonly #router = inject(Router);
  readonly #sheet = inject(ActionSheet);
  readonly #texts = inject(TranslateService);
  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private readonly cropped = viewChild<ElementRef<HTMLImageElement>>('cropped');

  protected readonly imageWidth = signal(1);
  protected readonly imageHeight = signal(1);
  protected readonly imgSrc = signal('');
  protected readonly croppedImage = signal('');
  protected readonly freezeCam = signal(false);
  protected readonly showToast = signal(false);
  protected readonly scale = signal(1);
  /** The cropper measures itself once, so each new size gets a new one. */
  protected readonly cropperSizes = computed(() =>
    this.imgSrc() ? [`${this.imageWidth()}x${this.imageHeight()}`] : [],
  );
  protected readonly transform = computed(() => ({ scale: this.scale() }));
  /**
   * Translates each class name for display. instant() returns the key itself when there is no
   * translation, and then the raw class name is shown. A probability of 0.876 becomes 88.
   */
  protected readonly predictions = computed(() =>
    this.recognition.animalPredictionsList()?.map(({ className, probability }) => {
      const key = `ANIMAL_NAMES.${className.toUpperCase()}`;
      const name = this.#texts.instant(key) as string;
      return { className, name: name === key ? className : name, percent: Math.round(probability * 100) };
    }),
  );

  /**
   * Both timers are kept so that freeze() can clear them; a start still waiting would otherwise
   * turn the camera on after the page is gone.
   */
  #startTimer?: ReturnType<typeof setTimeout>;
  #frameTimer?: ReturnType<typeof setInterval>;

  constructor() {
    void this.recognition.initializeRecognition();
    void this.#initializeComponent();
    this.#page.onDestroy(() => {
      // A skipped onboarding is put back to "onboarding" when the page is left.
      if (stored(keys.ONBOARDING_STATUS) === 'onboarding-Skipped')
        LocalStorageUtils.storeValue(keys.ONBOARDING_STATUS, 'onboarding');
      this.showSideMenu();
      this.freeze();
    });
  }

  /**
   * The key is removed before the parent window is told, so a listener that reads it finds the new
   * state. It also runs on pagehide, when the window goes without the component being destroyed.
   */
  protected showSideMenu(): void {
    LocalStorageUtils.removeValue(keys.SIDEMENU);
    tellParentWindow('custom-event');
  }

  /**
   * The capture timer starts without waiting for the camera: #getScreenshot skips ticks until the
   * video has data.
   */
  protected goLive(): void {
    this.freezeCam.set(false);
    this.scale.set(1);
    void this.camera.checkCameraPermissionsAndStartCamera();
    this.#startScreenShotCapture();
  }

  protected freeze(): void {
    clearTimeout(this.#startTimer);
    clearInterval(this.#frameTimer);
    this.camera.stop();
    this.freezeCam.set(true);
  }

  protected switchCamera(): void {
    // With two cameras, index 1 goes back to 0. The fallback to 1 avoids a remainder by zero,
    // which would make the index NaN.
    this.camera.cameraIndex.update((index) => (index + 1) % (this.camera.numCams() || 1));
    this.goLive();
  }

  protected zoom(by: number): void {
    // Keeps the scale between 1 and 4: from 3.5, a step of 1 ends at 4.
    this.scale.update((scale) => Math.min(LARGEST_SCALE, Math.max(1, scale + by)));
  }

  protected facedetectiondetails(className: string): void {
    // Must come before navigating, because the details page reads this key as it is created.
    LocalStorageUtils.storeValue(keys.ANIMAL_CLICKED, className);
    void this.#router.navigateByUrl('/facedetectiondetails/facedetectiondetails/list');
  }

  protected closePopup(): void {
    this.showToast.set(false);
  }

  protected loadImageFailed(): void {
    this.#logger.setLoggerError(SOURCE, 'loadImageFailed', new Error('The frame is no picture'));
  }

  protected showTools(): void {
    void this.#sheet.present([
      { text: 'FACILITY_SPOTLIGHT.DEMO_PICTURE', icon: 'image', handler: () => this.loadDemoAnimalsImage() },
      {
        text: 'FACILITY_SPOTLIGHT.CHOOSE_BACKEND',
        icon: 'microchip',
        handler: () => this.#showTensorBackendSelection(),
      },
      {
        text: 'FACILITY_SPOTLIGHT.CHECK_WEBGL',
        icon: 'stethoscope',
        handler: () => this.recognition.detectWebGLContext(),
      },
    ]);
  }

  protected async loadDemoAnimalsImage(): Promise<void> {
    try {
      const image = Object.assign(new Image(), { src: '/assets/images/demoanimals.jpg' });
      // Rejects when the picture cannot be loaded, and as freeze() comes after it, a live camera
      // then keeps running.
      await image.decode();
      // Without this the next tick of the timer would replace the demo picture with a camera
      // frame.
      this.freeze();
      this.scale.set(1);
      this.#takeFrame(image, image.naturalWidth, image.naturalHeight);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'loadDemoAnimalsImage', error);
    }
  }

  async #initializeComponent(): Promise<void> {
    await this.#permissions
      .requestPhotoLibrary()
      .catch((error: unknown) => this.#logger.setLoggerError(SOURCE, 'initializeComponent', error));
    // The person may leave while the permission question is open. Going on would hide the side
    // menu after onDestroy had restored it, and start a timer that nothing clears.
    if (this.#page.destroyed) return;
    this.#analytics.trackView(trackViewNamesEnum.ANIMAL_SPOTLIGHT);
    LocalStorageUtils.storeValue(keys.SIDEMENU, 'hide');
    tellParentWindow('custom-event');
    // A restored frame counts as frozen; only without one does the camera start by itself.
    if (this.#restoreImageFromLocalStorage()) this.freezeCam.set(true);
    else {
      this.showToast.set(true);
      this.#startTimer = setTimeout(() => this.goLive(), FRAME_MS);
    }
    // Passes functions rather than values: the cropped image element may not be drawn yet, and the
    // frame to store changes with time.
    this.recognition.startRecognition(
      () => this.cropped()?.nativeElement,
      () => this.#storeImageInLocalStorage(),
    );
  }

  #startScreenShotCapture(): void {
    // Clears the earlier timer first, since goLive() can be called while one is running and two
    // would take frames at double pace.
    clearInterval(this.#frameTimer);
    this.#frameTimer = setInterval(() => this.#getScreenshot(this.video().nativeElement), FRAME_MS);
  }

  #getScreenshot(video: HTMLVideoElement): void {
    // Before the first frame the video's width can be 0, and #takeFrame divides by it.
    if (video.readyState < video.HAVE_CURRENT_DATA) return;
    try {
      this.#takeFrame(video, video.videoWidth, video.videoHeight);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'ERROR in Trying to capture image..', error);
    }
  }

  /**
   * Scales the source to the window's width, or to 400 in windows wider than 1024, and keeps its
   * proportions. In a window of 1440, a frame of 1280 by 720 becomes 400 by 225; in one of 390, a
   * frame of 1920 by 1080 becomes 390 by 219.
   */
  #takeFrame(source: CanvasImageSource, sourceWidth: number, sourceHeight: number): void {
    const width = innerWidth > WIDE_WINDOW ? WIDTH_ON_WIDE_WINDOWS : innerWidth;
    const height = Math.round((sourceHeight * width) / sourceWidth);
    this.imageWidth.set(width);
    this.imageHeight.set(height);
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    canvas.getContext('2d')!.drawImage(source, 0, 0, width, height);
    this.imgSrc.set(canvas.toDataURL());
    this.#storeImageInLocalStorage();
  }

  /**
   * Called for each frame taken and handed to recognition as a callback. A failure to store is
   * only logged, so capturing goes on.
   */
  #storeImageInLocalStorage(): void {
    try {
      storeFrame({
        imgSrc: this.imgSrc(),
        imageWidth: this.imageWidth(),
        imageHeight: this.imageHeight(),
        animalPredictionsList: this.recognition.animalPredictionsList(),
        cameraIndex: this.camera.cameraIndex(),
        numCams: this.camera.numCams(),
      });
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'storeImageInLocalStorage', error);
    }
  }

  /**
   * Returns false both when nothing is stored and when restoring throws, and the caller then
   * starts the camera. The defaults for index and count equal the camera's own initial values.
   */
  #restoreImageFromLocalStorage(): boolean {
    try {
      const frame = restoreFrame();
      if (!frame) return false;
      this.imgSrc.set(frame.imgSrc);
      this.imageWidth.set(frame.imageWidth);
      this.imageHeight.set(frame.imageHeight);
      this.recognition.animalPredictionsList.set(frame.animalPredictionsList);
      this.camera.cameraIndex.set(frame.cameraIndex ?? 0);
      this.camera.numCams.set(frame.numCams ?? 1);
      return true;
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'restoreImageFromLocalStorage error:', error);
      return false;
    }
  }

  /**
   * Each entry restarts recognition with its backend. Device information follows only if that
   * succeeds; otherwise an alert says so.
   */
  #showTensorBackendSelection(): Promise<void> {
    const select = async (backend: Backend) => {
      if (await this.recognition.initializeRecognition(backend)) await this.recognition.showDeviceInformation();
      else await this.#dialogs.alert('FACILITY_SPOTLIGHT.BACKEND_FAILED');
    };
    const entries = BACKENDS.map(([text, backend]) => ({ text, handler: () => select(backend) }));
    return this.#sheet.present(entries, 'CHECK DEVICE COMPATIBILITY');
  }
}
