import { Component, computed, input, linkedSignal, model } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { MediaKind } from '../../../domain/media/media-kind.ts';
import { acceptText } from '../controls/accepted-file.ts';
import type { FieldMessage } from '../controls/field-control.ts';
import { MediaPreviewComponent } from './media-preview.component.ts';
import { MEDIA_TYPES, mediaRefusal } from './media-refusal.ts';

const LABELS: Readonly<Record<MediaKind, string>> = {
  IMAGE: 'COMMON_BUTTONS.BUTTON_IMAGE',
  AUDIO: 'COMMON_BUTTONS.BUTTON_AUDIO',
  VIDEO: 'COMMON_BUTTONS.BUTTON_VIDEO',
  OTHER: 'COMMON_BUTTONS.BUTTON_FILE',
};

/** Chooses one file of a kind, checks its type and size, and previews it in place of the stored one. */
@Component({
  selector: 'app-media-input',
  imports: [MatButtonModule, MediaPreviewComponent, TranslatePipe],
  template: `
    <app-media-preview [file]="file()" [url]="url()" [kind]="kind()" [name]="name()" />
    <div>
      <button matButton="outlined" type="button" (click)="chooser.click()">
        <i class="fas fa-upload" aria-hidden="true"></i>
        {{ label() | translate }}
      </button>
      @if (file()) {
        <button matButton type="button" (click)="file.set(undefined)">
          {{ 'COMMON_BUTTONS.BUTTON_CLEAR' | translate }}
        </button>
      }
    </div>
    <input #chooser type="file" hidden [accept]="accepted()" (change)="take(chooser)" />
    @if (refusal(); as refusal) {
      <p role="alert">{{ refusal.text | translate: refusal.values }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    p {
      color: var(--danger-color);
    }
  `,
})
export class MediaInputComponent {
  readonly kind = input.required<MediaKind>();
  /** The stored file. */
  readonly url = input<string>();
  readonly name = input<string>();
  readonly file = model<File>();

  protected readonly label = computed(() => LABELS[this.kind()]);
  protected readonly accepted = computed(() => acceptText(MEDIA_TYPES[this.kind()]));
  protected readonly refusal = linkedSignal<MediaKind, FieldMessage | undefined>({
    source: this.kind,
    computation: () => undefined,
  });

  protected take(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (!file) return;
    this.refusal.set(mediaRefusal(file, this.kind()));
    // Otherwise the form would send the earlier file while it shows a refusal.
    this.file.set(this.refusal() ? undefined : file);
  }
}
