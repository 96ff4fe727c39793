import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { ImageCropperComponent, type ImageCroppedEvent, type LoadedImage } from 'ngx-image-cropper';
import { mediaTypesEnum } from '../../../../domain/constants/media-types.ts';
import { assetTypeOf, shortFileName } from '../../../../domain/media/asset-rules.ts';
import { LARGEST_ASSET, LARGEST_ASSET_IMAGE, type DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { mediaKindOf } from '../../../../domain/media/media-kind.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { isAccepted, sizeText } from '../../../framework/controls/accepted-file.ts';
import { MediaPreviewComponent } from '../../../framework/files/media-preview.component.ts';
import { MEDIA_TYPES } from '../../../framework/files/media-refusal.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import { posterOf } from './video-poster.ts';

const TEXTS = 'COMMON_RECORD_ICON_BLOCK';
const LEAST_CROP = 128;

/** The main file or the preview of an asset: a picture is cropped, a video or a sound is sent as it is. */
@Component({
  selector: 'app-asset-file',
  imports: [ImageCropperComponent, MatButtonModule, MediaPreviewComponent, TranslatePipe],
  templateUrl: './asset-file.component.html',
  styleUrl: './asset-file.component.scss',
})
export class AssetFileComponent extends BoundControl {
  /** The main file gives a video its poster. */
  readonly isMain = input(false);

  readonly #urls = inject(MediaUrls);
  readonly #notices = inject(UiUtilsService);
  readonly #texts = inject(TranslateService);
  private readonly tile = viewChild.required('tile', { read: ElementRef<HTMLElement> });
  /** Lets a submission go on that waits for the first crop. */
  #cropped?: () => void;
  #choices = 0;

  readonly #form = computed(() => this.field().form());
  readonly #record = computed(() => this.#form().place().record as DigitalAsset | undefined);
  protected readonly type = computed(() => assetTypeOf(this.#form().values() as object) ?? 'IMAGE');
  protected readonly file = computed(() => {
    const value = this.field().value();
    return value instanceof File ? value : undefined;
  });
  protected readonly storedUrl = computed(() => {
    const { name, fileName } = this.field().declared();
    const [folder, file] = [name, fileName!].map((path) => valueAt(this.#record(), path) as string | undefined);
    return folder && file && this.field().value() ? this.#urls.imageManipulation(folder, file) : undefined;
  });
  protected readonly storedPoster = computed(() => {
    const path = this.#record()?.file_thumbnail_path;
    return path && !this.file() ? this.#urls.imageManipulation(path) : undefined;
  });
  protected readonly about = computed(() => {
    const file = this.file();
    return file && `${shortFileName(file.name)} · ${sizeText(file.size)}`;
  });
  /** The picture in the cropper. */
  protected readonly original = linkedSignal<string, File | undefined>({
    source: this.type,
    computation: () => undefined,
  });
  /** Why the last choice was not taken. It stops the form, which would otherwise be sent without that file. */
  protected readonly error = linkedSignal({ source: this.type, computation: () => '' });
  protected readonly isMissing = signal(false);
  protected readonly canvasRotation = linkedSignal({ source: this.original, computation: () => 0 });
  protected readonly leastWidth = signal(0);

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => this.#cropped?.());
  }

  override isValid(): boolean {
    this.isMissing.set(this.field().required() && !this.file() && !this.storedUrl());
    return !this.error() && !this.isMissing();
  }
  override focus(): void {
    this.tile().nativeElement.focus();
  }

  protected fileChangeEvent(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (!file) return;
    const type = this.type();
    if (mediaKindOf(file.type) !== type || (type === 'IMAGE' && !isAccepted(file, MEDIA_TYPES.IMAGE)))
      return this.refuse();
    this.undo();
    if (type === 'IMAGE') {
      this.#form().waitFor(new Promise<void>((done) => (this.#cropped = done)));
      this.original.set(file);
    } else if (file.size > LARGEST_ASSET) {
      const { VIDEOMINSIZE, VIDEOMAXSIZE } = mediaTypesEnum;
      this.#tooLarge('VIDEO_SIZE_VALIDATION_PART1', VIDEOMINSIZE, VIDEOMAXSIZE, 'ICON_SIZE_VALIDATION_PART3');
    } else {
      this.field().change(file);
      if (type === 'VIDEO' && this.isMain()) this.#form().waitFor(this.#takePoster(file));
    }
  }

  protected imageLoaded({ transformed }: LoadedImage): void {
    this.leastWidth.set(Math.min(LEAST_CROP, transformed.size.width));
  }

  protected imageCropped({ blob }: ImageCroppedEvent): void {
    const original = this.original();
    if (!blob || !original) return;
    const { IMAGEMINSIZE, IMAGEMAXSIZE } = mediaTypesEnum;
    this.error.set('');
    if (blob.size <= LARGEST_ASSET_IMAGE) this.field().change(new File([blob], original.name, { type: 'image/jpeg' }));
    else this.#tooLarge('ICON_SIZE_VALIDATION_PART1', IMAGEMINSIZE, IMAGEMAXSIZE, 'ICON_SIZE_VALIDATION_PART2');
    this.#cropped?.();
  }

  protected loadImageFailed(): void {
    this.undo();
    this.refuse();
  }

  protected refuse(): void {
    this.#notices.displayNotice(`${TEXTS}.VALID_IMAGE_FILENAME`, 2000);
  }

  /** Drops what was chosen; the stored file is shown again. */
  protected undo(): void {
    this.#choices++;
    this.#cropped?.();
    this.original.set(undefined);
    this.error.set('');
    this.isMissing.set(false);
    this.field().change(valueAt(this.#record(), this.field().declared().name));
    if (this.isMain()) this.#form().set('$poster', null);
  }

  async #takePoster(file: File): Promise<void> {
    const choice = this.#choices;
    const poster = await posterOf(file);
    if (choice === this.#choices && file === this.file()) this.#form().set('$poster', poster);
  }

  #tooLarge(before: string, least: string, most: string, after: string): void {
    const text = (key: string) => this.#texts.instant(`${TEXTS}.${key}`) as string;
    this.error.set(`${text(before)} ${least} & ${most} ${text(after)}`);
  }
}
