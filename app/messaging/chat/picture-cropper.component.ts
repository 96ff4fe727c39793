/*
 * Lets a person crop and turn a picture, then hands the outcome back as a File. The cropper in the
 * template reports each crop into a signal, which feeds the size shown and tells result() whether
 * there is anything to cut. Rotation, least width and last crop all hang on the file input, so a
 * new file starts afresh. The parent calls result() when it wants the picture, and hears through
 * an output when loading fails.
 */
import { Component, computed, input, linkedSignal, output, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageCropperComponent } from 'ngx-image-cropper';
import { sizeText } from '../../framework/controls/accepted-file.ts';

/** The picture that is about to be sent, to be cut and turned. */
@Component({
  selector: 'app-picture-cropper',
  imports: [ImageCropperComponent, MatButtonModule, TranslatePipe],
  template: `
    <image-cropper
      [imageFile]="file()"
      [format]="format()"
      [maintainAspectRatio]="false"
      [resizeToWidth]="1300"
      [onlyScaleDown]="true"
      [cropperMinWidth]="leastWidth()"
      [imageQuality]="90"
      [canvasRotation]="canvasRotation()"
      [cropperFrameAriaLabel]="'FILES.CROP_FRAME' | translate"
      (imageLoaded)="leastWidth.set($event.transformed.size.width < 128 ? 0 : 128)"
      (imageCropped)="cropped.set($event.blob ?? undefined)"
      (loadImageFailed)="failed.emit()"
    />
    <div>
      <span class="ellipsis fs-11">{{ file().name }} · {{ size() }}</span>
      <button matIconButton type="button" [attr.aria-label]="'CHAT.ROTATE_LEFT' | translate" (click)="turn(-1)">
        <i class="fas fa-rotate-left" aria-hidden="true"></i>
      </button>
      <button matIconButton type="button" [attr.aria-label]="'CHAT.ROTATE_RIGHT' | translate" (click)="turn(1)">
        <i class="fas fa-rotate-right" aria-hidden="true"></i>
      </button>
    </div>
  `,
  styles: `
    image-cropper {
      --cropper-outline-color: rgb(0 0 0 / 35%);
      max-height: 36dvh;
    }
    div {
      display: flex;
      align-items: center;
      justify-content: center;
    }
  `,
})
export class PictureCropperComponent {
  readonly file = input.required<File>();
  readonly failed = output<void>();

  /**
   * Can be read only once the view exists. result() reads it after a crop has been reported, which
   * the cropper itself must have done.
   */
  protected readonly cropper = viewChild.required(ImageCropperComponent);
  protected readonly canvasRotation = linkedSignal({ source: this.file, computation: () => 0 });
  /**
   * Zero until the picture has loaded. The template then sets 128, or leaves 0 for a picture
   * narrower than that: one 100 wide couldn't hold a frame of 128.
   */
  protected readonly leastWidth = linkedSignal({ source: this.file, computation: () => 0 });
  /**
   * The last crop reported, or undefined while there is none for this file. Without the reset, a
   * new file would show the size of the former one's crop.
   */
  protected readonly cropped = linkedSignal<File, Blob | undefined>({
    source: this.file,
    computation: () => undefined,
  });
  /**
   * JPEG stays JPEG; any other type, such as image/webp, is written as PNG.
   */
  protected readonly format = computed(() => (this.file().type === 'image/jpeg' ? 'jpeg' : 'png'));
  protected readonly size = computed(() => sizeText((this.cropped() ?? this.file()).size));

  /** The picture as it is framed now. */
  async result(): Promise<File> {
    // Crops once more instead of using the stored blob, so that the result matches the frame at
    // the moment of the call.
    const data = this.cropped() && (await this.cropper().crop('blob'))?.blob;
    // With no crop yet, or one without a blob, the file goes out as it was chosen.
    if (!data) return this.file();
    // The ending follows the format: holiday.webp becomes holiday.png. A name without an ending
    // stays as it is.
    const name = this.format() === 'png' ? this.file().name.replace(/\.\w+$/, '.png') : this.file().name;
    return new File([data], name, { type: data.type });
  }

  protected turn(quarters: number): void {
    // Adding 4 keeps the remainder from going negative: from 0 a turn to the left gives (0 - 1 +
    // 4) % 4 = 3, and from 3 a turn to the right gives 0.
    this.canvasRotation.update((turns) => (turns + quarters + 4) % 4);
  }
}
