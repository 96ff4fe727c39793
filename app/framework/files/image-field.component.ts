import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { FieldControl, REQUIRED, type FieldMessage } from '../controls/field-control.ts';
import { FieldMessageComponent } from '../controls/field-message.component.ts';
import type { CropFrame } from '../forms/form-field.ts';
import { ImageuploadComponent } from './image-upload.component.ts';

/** The picture of a record as a field of its form: a new file, nothing when it is to go, or undefined to keep it. */
@Component({
  selector: 'app-image-field',
  imports: [FieldMessageComponent, ImageuploadComponent, TranslatePipe],
  styleUrl: '../controls/field-control.scss',
  styles: `
    .label {
      display: block;
      margin-bottom: 4px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
  template: `
    <span class="label">{{ label() | translate }}{{ mandatory() ? ' *' : '' }}</span>
    <app-imageupload
      [style.--picture-fit]="frame() === 'free' ? 'contain' : null"
      [action]="address() ? 'edit' : 'create'"
      [defaultImage]="address()"
      [editImg]="address()"
      [imageName]="name()"
      [imageid]="id()"
      [nameId]="nameId()"
      [btnHide]="!disabled()"
      [enableImageDelete]="!mandatory()"
      [maintainAspectRatioValue]="frame() === 'square'"
      [cropHide]="frame() === 'none' ? 'true' : ''"
      (valueChange)="take($event.value)"
      (imageRemove)="set(undefined)"
      (deleteClick)="set(null)"
    />
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class ImageFieldComponent extends FieldControl<File | null | undefined> {
  readonly #media = inject(MediaUrls);
  readonly #texts = inject(TextForms);
  /** Folder and name of the stored picture. */
  readonly picture = input('');
  /** What the record is called. */
  readonly subject = input('');
  readonly nameId = input<string>();
  readonly frame = input<CropFrame>('square');

  /** A picture that the form starts with, which is not stored yet. */
  readonly file = input<unknown>();

  readonly #unsent = signal<string | undefined>(undefined);
  protected readonly address = computed(
    () => this.#unsent() ?? (this.picture() ? this.#media.imageManipulation(this.picture()) : undefined),
  );

  /** Initials stand in for an avatar or a logo, not for an illustration or a barcode. */
  protected readonly name = computed(() => (this.frame() !== 'square' && !this.address() ? '' : this.subject()));

  constructor() {
    super(undefined);
    effect((cleanUp) => {
      const file = this.file();
      // What was picked here shows itself.
      if (!(file instanceof File) || file === this.control.value) return;
      const address = URL.createObjectURL(file);
      this.#unsent.set(address);
      cleanUp(() => {
        URL.revokeObjectURL(address);
        this.#unsent.set(undefined);
      });
    });
  }

  protected take(picture: string | File): void {
    this.set(typeof picture === 'string' ? this.#texts.dataURItoImgBlob(picture, 'image/jpeg') : picture);
  }
  protected set(value: File | null | undefined): void {
    this.control.setValue(value, { emitEvent: false });
    this.change(value);
  }

  protected fault(value: File | null | undefined): FieldMessage | undefined {
    return this.mandatory() && !value && (value === null || !this.picture()) ? REQUIRED : undefined;
  }
}
