import {
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialog, MatDialogModule, type MatDialogRef } from '@angular/material/dialog';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { type ImageCroppedEvent, ImageCropperComponent } from 'ngx-image-cropper';
import { imageExtensionsEnum } from '../../../domain/constants/file-types.ts';
import { mediaTypesEnum } from '../../../domain/constants/media-types.ts';
import { shortFileName } from '../../../domain/media/asset-rules.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PhotoViewer } from '../../core/platform/photo-viewer.ts';
import { Screen } from '../../core/screen.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { AvatarComponent } from '../table/avatar.component.ts';
import { acceptText, isAccepted, sizeText } from '../controls/accepted-file.ts';

export interface ImageChange<T = string> {
  readonly value: T;
  /** A key or a finished text; forms keep the value only when it is empty. */
  readonly error: string;
}

const PLACEHOLDER = 'assets/img/image_placeholder.jpg';
const WHILE_PICKING = 'modale-popup-open';
/** Larger pictures are scaled down: none is shown wider. */
const WIDEST = 1280;
/** Of the crop frame, unless the picture is smaller still. */
const LEAST_WIDTH = 128;
const LARGEST = Number(mediaTypesEnum.IMAGEMAXSIZE) * 1000;

/**
 * A record's picture or initials, with choose, crop and delete. It stores nothing: it emits the picture when its dialog
 * is confirmed.
 */
@Component({
  selector: 'app-imageupload',
  imports: [
    AvatarComponent,
    ImageCropperComponent,
    MatButtonModule,
    MatDialogModule,
    MatProgressSpinner,
    TranslatePipe,
  ],
  templateUrl: './image-upload.component.html',
  styleUrl: './image-upload.component.scss',
})
export class ImageuploadComponent {
  readonly #dialog = inject(MatDialog);
  readonly #dialogs = inject(Dialogs);
  readonly #sheet = inject(ActionSheet);
  readonly #texts = inject(TranslateService);
  readonly #forms = inject(TextForms);
  readonly #viewer = inject(PhotoViewer);
  readonly #logger = inject(LoggerService);

  /** The address of the stored picture. */
  readonly defaultImage = input<string>();
  /** The record's name. */
  readonly imageName = input<string>();
  readonly enableImageDelete = input(false);
  /** Tells apart the dialogs of several pictures on one page. */
  readonly imageid = input<string | number>('master');
  /** "true": the file is taken as it is. */
  readonly cropHide = input<string>();
  /** Any text but "true" lets uncropped pictures have any size. */
  readonly showValidation = input<string>();
  /** Whether the frame stays a square. */
  readonly maintainAspectRatioValue = input(true);
  readonly action = input<string>();
  /** On an edit form, the address of the picture that comes back when a new one is removed. */
  readonly editImg = input<string>();
  /** The id of a line that names the accepted file; without one there is no such line. */
  readonly nameId = input<string>();
  readonly btnHide = input<boolean>();
  readonly actionsToDlt = input<{ DELETE?: boolean }>();

  readonly valueChange = output<ImageChange<string | File>>();
  readonly imageChange = output<ImageChange>();
  readonly imageRemove = output<ImageChange>();
  readonly deleteClick = output<{ value: string }>();

  protected readonly popup = viewChild.required<TemplateRef<unknown>>('popup');
  #open?: MatDialogRef<unknown>;

  /** The accepted picture. */
  protected readonly validImgSrc = linkedSignal(() => this.defaultImage() ?? '');
  protected readonly acceptedName = signal('');
  /** Whether the picture is shown, or else the initials. */
  protected readonly imageShow = linkedSignal(() => !!this.defaultImage());
  protected readonly show_RemoveUploadImageIcon = linkedSignal({ source: this.defaultImage, computation: () => false });
  /** The picture in the dialog. */
  protected readonly imgSrc = signal(PLACEHOLDER);
  protected readonly imgFile = signal<File | undefined>(undefined);
  protected readonly imgCheck = signal(false);
  protected readonly enabledSpineer = signal(false);
  protected readonly showCropper = signal(false);
  protected readonly leastWidth = signal(LEAST_WIDTH);
  protected readonly error = signal('');

  protected readonly isPhone = inject(Screen).phoneWindow;
  protected readonly isCropping = computed(() => this.cropHide() !== 'true');
  protected readonly allowedImageFormatsList = this.#forms.getExtension(imageExtensionsEnum);
  protected readonly accepted = acceptText(this.allowedImageFormatsList);
  protected readonly placeholder = PLACEHOLDER;
  protected readonly widest = WIDEST;
  protected readonly canDelete = computed(
    () => this.enableImageDelete() && !!this.validImgSrc() && this.validImgSrc() !== PLACEHOLDER,
  );
  protected readonly hasControls = computed(() => this.btnHide() ?? !this.imageShow());
  protected readonly canConfirm = computed(() => this.imgCheck() && !this.enabledSpineer() && !this.error());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#open?.close());
  }

  protected uploadpopup(): void {
    this.deleteUpload();
    this.#open = this.#dialog.open(this.popup(), {
      id: `uploadimage${this.imageid()}`,
      width: '560px',
      maxWidth: '96vw',
      autoFocus: 'dialog',
    });
    this.#open.afterClosed().subscribe(() => this.deleteUpload());
  }

  protected async fileChangeEvent(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (!file) return;
    this.deleteUpload();
    this.error.set(this.#refusal(file));
    if (this.error()) return;
    document.body.classList.add(WHILE_PICKING);
    this.imgFile.set(file);
    this.enabledSpineer.set(true);
    const picture = await createImageBitmap(file).catch(() => undefined);
    // Another file may have been chosen meanwhile, or none.
    if (this.imgFile() !== file) return;
    if (!picture) return this.loadImageFailed();
    this.leastWidth.set(Math.min(LEAST_WIDTH, picture.width, picture.height));
    picture.close();
    this.imgCheck.set(true);
    if (this.isCropping()) return;
    this.imgSrc.set(URL.createObjectURL(file));
    this.enabledSpineer.set(false);
  }

  protected validCroppedImageFormat(file: File): boolean {
    return isAccepted({ name: file.name, type: '' }, this.allowedImageFormatsList);
  }
  protected validSelectedImageFileType({ type }: File): boolean {
    const [main, subtype = ''] = type.split('/');
    return main === 'image' && this.allowedImageFormatsList.includes(subtype);
  }

  protected imageLoaded(): void {
    this.showCropper.set(true);
  }
  protected cropperReady(): void {
    this.enabledSpineer.set(false);
  }
  protected loadImageFailed(): void {
    this.deleteUpload();
    this.error.set('COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_FILENAME');
  }
  protected imageCropped({ base64 }: ImageCroppedEvent): void {
    if (base64) this.imgSrc.set(base64);
  }

  /** Accepts the picture of the dialog. */
  protected imageUpload(): void {
    const file = this.imgFile();
    if (!this.canConfirm() || !file) return;
    const value = this.imgSrc();
    this.validImgSrc.set(value);
    this.acceptedName.set(shortFileName(file.name));
    this.imageShow.set(true);
    this.show_RemoveUploadImageIcon.set(true);
    const actions = this.actionsToDlt();
    if (actions) actions.DELETE = false;
    this.valueChange.emit({ value: this.isCropping() ? value : file, error: '' });
    this.imageChange.emit({ value, error: '' });
    this.closeUploadModal();
  }
  protected closeUploadModal(): void {
    this.#open?.close();
  }
  protected deleteUpload(): void {
    document.body.classList.remove(WHILE_PICKING);
    this.error.set('');
    this.imgSrc.set(PLACEHOLDER);
    this.imgFile.set(undefined);
    this.imgCheck.set(false);
    this.enabledSpineer.set(false);
    this.showCropper.set(false);
  }

  /** Goes back from a new picture to the one before. */
  protected removeSelectedFile(): void {
    const isNew = this.action() === 'create';
    const before = isNew ? '' : this.action() === 'edit' ? this.editImg() : this.defaultImage();
    this.validImgSrc.set(before || PLACEHOLDER);
    this.imageShow.set(!!before || isNew);
    this.show_RemoveUploadImageIcon.set(false);
    this.imageRemove.emit({ value: this.validImgSrc(), error: '' });
  }

  protected async deleteAction(value: string): Promise<void> {
    try {
      if (!(await this.#dialogs.confirm('COMMON_CONFIRM_MESSAGES.CONFIRM_IMAGE_DELETE'))) return;
      this.validImgSrc.set('');
      this.imageShow.set(false);
      this.deleteClick.emit({ value });
    } catch (error) {
      this.#logger.setLoggerError('ImageuploadComponent', 'removeImage', error);
    }
  }

  protected ImageActionsheet(): Promise<void> {
    return this.#sheet.present([
      { text: 'COMMON_BUTTONS.BUTTON_UPLOAD', icon: 'camera', handler: () => this.uploadpopup() },
      ...(this.canDelete()
        ? [{ text: 'COMMON_BUTTONS.BUTTON_DELETE', icon: 'trash-can', handler: () => this.deleteAction('DELETE') }]
        : []),
    ]);
  }

  protected async photoview(url: string): Promise<void> {
    try {
      await this.#viewer.show(url, 'Do you want to Share');
    } catch (error) {
      this.#logger.setLoggerError('ImageuploadComponent', 'photoview', error);
    }
  }

  /** What is wrong with the file, or nothing. */
  #refusal(file: File): string {
    if (!this.validCroppedImageFormat(file))
      return (this.#texts.instant('COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_SUPPORT_FORMATS') as string).replaceAll(
        '&&IMAGEFORMATS&',
        this.allowedImageFormatsList.join(','),
      );
    if (!this.validSelectedImageFileType(file)) return 'COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_FILENAME';
    const hasLimit = !this.isCropping() && ['', 'true'].includes(this.showValidation() ?? '');
    return hasLimit && file.size > LARGEST
      ? (this.#texts.instant('COMMON_VALIDATION_MESSAGES.VALID_FILE_SIZE', { size: sizeText(LARGEST) }) as string)
      : '';
  }
}
