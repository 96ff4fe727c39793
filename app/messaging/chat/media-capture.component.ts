import { Component, computed, inject, input, output, viewChild, type ElementRef } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { Platform } from '../../core/platform/platform.ts';
import { CapturedFilesComponent } from './captured-files.component.ts';
import { CapturedFiles } from './captured-files.ts';
import { LONGEST_RECORDING_SECONDS, VoiceRecorder } from './voice-recorder.ts';

export type Capture = { type: 'multiimages'; value: File[] } | { type: 'image' | 'audio' | 'video'; value: File };

const MOST_PICTURES = 10;
const GALLERY_SIDE = 400;
const CAMERA_SIDE = 1600;

async function asJpeg(file: File, longestSide: number): Promise<File> {
  const picture = await createImageBitmap(file);
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height));
  const canvas = new OffscreenCanvas(Math.ceil(picture.width * scale), Math.ceil(picture.height * scale));
  const drawing = canvas.getContext('2d')!;
  // JPEG has no transparency, and would turn it black.
  drawing.fillStyle = 'white';
  drawing.fillRect(0, 0, canvas.width, canvas.height);
  drawing.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  const data = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
  return new File([data], file.name.replace(/\.\w+$/, '.jpg'), { type: data.type });
}

/** Zero when the browser can't tell. */
function secondsOf(file: File): Promise<number> {
  const video = Object.assign(document.createElement('video'), { preload: 'metadata', src: URL.createObjectURL(file) });
  return new Promise<number>((resolve) => {
    video.onloadedmetadata = video.onerror = () => resolve(Number.isFinite(video.duration) ? video.duration : 0);
  }).finally(() => URL.revokeObjectURL(video.src));
}

/** The microphone, and on phones and tablets the camera and the gallery. */
@Component({
  selector: 'app-media-capture',
  imports: [MatButtonModule, TranslatePipe],
  providers: [VoiceRecorder],
  template: `
    @if (isHandheld && !isHidden()) {
      <button
        matIconButton
        type="button"
        [attr.aria-label]="'COMMON_BUTTONS.BUTTON_CAMERA' | translate"
        (click)="offer()"
      >
        <i class="fas fa-camera" aria-hidden="true"></i>
      </button>
    }
    @if (recorder.isSupported && !isHidden()) {
      <button matIconButton type="button" [attr.aria-label]="'CHAT.RECORD_AUDIO' | translate" (click)="recordAudio()">
        <i class="fas fa-microphone" aria-hidden="true"></i>
      </button>
    }
    @if (clock(); as clock) {
      <div class="recording">
        <button
          matIconButton
          type="button"
          [attr.aria-label]="'OUTBOX.DISCARD' | translate"
          (click)="recorder.stop(false)"
        >
          <i class="fas fa-trash-can" aria-hidden="true"></i>
        </button>
        <span role="timer"><i class="fas fa-circle fa-fade" aria-hidden="true"></i> {{ clock }} / 1:00</span>
        <button matButton="filled" type="button" (click)="recorder.stop(true)">{{ 'CHAT.SEND' | translate }}</button>
      </div>
    }
    <input #chooser type="file" hidden (change)="chosen(chooser)" />
  `,
  styles: `
    :host {
      display: flex;
    }
    .recording {
      position: absolute;
      inset: 0;
      z-index: 1;
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-inline: 8px;
      background: var(--surface-color);
      font-variant-numeric: tabular-nums;
    }
    .fa-circle {
      color: var(--danger-color);
    }
  `,
})
export class MediaCaptureComponent {
  readonly #sheet = inject(ActionSheet);
  readonly #dialogs = inject(Dialogs);
  readonly #captured = inject(CapturedFiles);
  readonly #logger = inject(LoggerService);
  #onChoice?: (files: File[]) => Promise<void>;
  protected readonly recorder = inject(VoiceRecorder);
  protected readonly isHandheld = inject(Platform).isHandheld();
  protected readonly input = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  readonly isHidden = input(false);
  readonly valueChange = output<Capture>();
  /** A text key. */
  readonly failed = output<string>();

  protected readonly clock = computed(() => {
    const seconds = this.recorder.seconds();
    return seconds === undefined ? '' : `0:${String(seconds).padStart(2, '0')}`;
  });

  pickImages(): void {
    this.#choose('pickImages', 'image/*', false, async (files) => {
      if (files.length > MOST_PICTURES) return this.failed.emit('CHAT.TOO_MANY_PICTURES');
      const value = await Promise.all(files.map((file) => asJpeg(file, GALLERY_SIDE)));
      this.valueChange.emit({ type: 'multiimages', value });
    });
  }
  captureImage(): void {
    this.#choose('captureImage', 'image/*', true, async ([file]) =>
      this.#hand('image', await asJpeg(file!, CAMERA_SIDE)),
    );
  }
  recordVideo(): void {
    this.#choose('recordVideo', 'video/*', true, async ([file]) => {
      if (Math.floor(await secondsOf(file!)) > LONGEST_RECORDING_SECONDS) this.failed.emit('CHAT.VIDEO_TOO_LONG');
      else this.#hand('video', file!);
    });
  }
  recordAudio(): Promise<void> {
    return this.#attempt('recordAudio', 'CHAT.NO_MICROPHONE', async () => {
      const file = await this.recorder.record();
      if (file) this.#hand('audio', file);
    });
  }

  protected offer(): Promise<void> {
    const list = () => this.#dialogs.open(CapturedFilesComponent, { width: '480px' });
    return this.#sheet.present([
      { text: 'CHAT.TAKE_PICTURE', icon: 'camera', handler: () => this.captureImage() },
      { text: 'CHAT.RECORD_VIDEO', icon: 'video', handler: () => this.recordVideo() },
      { text: 'CHAT.GALLERY', icon: 'images', handler: () => this.pickImages() },
      ...(this.#captured.isThere ? [{ text: 'CHAT.CAPTURED_FILES', icon: 'folder', handler: list }] : []),
    ]);
  }

  protected chosen(chooser: HTMLInputElement): void {
    const files = Array.from(chooser.files ?? []);
    chooser.value = '';
    if (files.length) void this.#onChoice?.(files);
  }

  /** With `capture`, phones and their web views open the camera in place of the gallery. */
  #choose(operation: string, accept: string, capture: boolean, take: (files: File[]) => Promise<void>): void {
    const chooser = Object.assign(this.input().nativeElement, { accept, multiple: !capture });
    if (capture) chooser.setAttribute('capture', 'environment');
    else chooser.removeAttribute('capture');
    this.#onChoice = (files) =>
      this.#attempt(operation, 'COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_FILENAME', () => take(files));
    chooser.click();
  }

  #hand(type: 'image' | 'audio' | 'video', value: File): void {
    if (this.#captured.isThere) void this.#captured.copyFileToLocalDir(value);
    this.valueChange.emit({ type, value });
  }

  async #attempt(operation: string, failure: string, run: () => Promise<void>): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.#logger.setLoggerError('MediaCaptureComponent', operation, error);
      this.failed.emit(failure);
    }
  }
}
