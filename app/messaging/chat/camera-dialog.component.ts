/*
 * Runs the camera in a dialog through three stages: waiting for the stream, live picture, and a
 * shot to submit or retake. The signals hold the stage, and the template picks its buttons from
 * them. The stream is released as soon as a shot is taken, so retaking asks the browser for a new
 * one. Closing by submit hands over the file, and cancelling hands over nothing.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { LoggerService } from '../../core/logger.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';

/**
 * Serves both as the size asked of the camera, which may deliver another, and as the exact size of
 * the saved picture.
 */
const SIZE = { width: 640, height: 480 };

/** Takes a picture with the browser's camera, and closes with it as a file. */
@Component({
  selector: 'app-camera-dialog',
  imports: [MatButtonModule, MatDialogModule, MediaPreviewComponent, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_BUTTONS.BUTTON_CAMERA' | translate }}</h2>
    <mat-dialog-content>
      <video
        #video
        autoplay
        playsinline
        muted
        [srcObject]="stream()"
        [hidden]="!stream()"
        (playing)="isLive.set(true)"
      ></video>
      <app-media-preview [file]="shot()" />
      @if (isRefused()) {
        <p role="alert">{{ 'CHAT.NO_CAMERA' | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close type="button">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      @if (shot(); as shot) {
        <button matButton type="button" (click)="retakeImage()">
          {{ 'COMMON_BUTTONS.BUTTON_RETAKE' | translate }}
        </button>
        <button matButton="filled" type="button" [mat-dialog-close]="shot">
          {{ 'COMMON_BUTTONS.BUTTON_SUBMIT' | translate }}
        </button>
      } @else {
        <button matButton="filled" type="button" [disabled]="!isLive()" (click)="capture(video)">
          {{ 'CHAT.TAKE_PICTURE' | translate }}
        </button>
      }
    </mat-dialog-actions>
  `,
  styles: `
    :host {
      --media-height: 480px;
    }
    video {
      width: 100%;
      border-radius: var(--radius-small);
    }
  `,
})
export class CameraDialogComponent {
  readonly #logger = inject(LoggerService);
  readonly #ends = inject(DestroyRef);
  protected readonly stream = signal<MediaStream | null>(null);
  protected readonly shot = signal<File | undefined>(undefined);
  /**
   * Set by the video's playing event. Before that there is no frame to draw, so the capture button
   * stays disabled.
   */
  protected readonly isLive = signal(false);
  protected readonly isRefused = signal(false);

  constructor() {
    // Without this the camera would stay on after the dialog is cancelled.
    this.#ends.onDestroy(() => this.#stop());
    void this.retakeImage();
  }

  /**
   * Also makes the first start, from the constructor. Clearing the shot brings back the capture
   * button.
   */
  protected async retakeImage(): Promise<void> {
    this.shot.set(undefined);
    try {
      this.stream.set(await navigator.mediaDevices.getUserMedia({ video: SIZE }));
      // The dialog may be closed while the browser still asks for permission. The destroy callback
      // then found no stream to stop, so the late one is stopped here, after it is stored where
      // #stop() looks.
      if (this.#ends.destroyed) this.#stop();
    } catch (error) {
      this.isRefused.set(true);
      this.#logger.setLoggerError('CameraDialogComponent', 'captureImage', error);
    }
  }

  protected capture(video: HTMLVideoElement): void {
    const canvas = Object.assign(document.createElement('canvas'), SIZE);
    canvas.getContext('2d')!.drawImage(video, 0, 0, SIZE.width, SIZE.height);
    // Only after drawing, because stopping takes the stream away from the video element.
    this.#stop();
    // Encoding finishes later, and gives null when it fails; the shot then stays undefined.
    canvas.toBlob(
      (data) => data && this.shot.set(new File([data], `${Date.now()}.png`, { type: data.type })),
      'image/png',
    );
  }

  #stop(): void {
    for (const track of this.stream()?.getTracks() ?? []) track.stop();
    this.stream.set(null);
    this.isLive.set(false);
  }
}
