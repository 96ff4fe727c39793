/*
 * Shows a message's media file, as a preview when the field is locked and as an input to replace
 * it otherwise. Everything is computed from the bound field and the values of its form, so it
 * follows a change of type or file by itself. A newly picked file goes back through the field's
 * change method.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { MediaKind } from '../../../domain/media/media-kind.ts';
import type { ProximityMessage } from '../../../domain/messaging/proximity-message.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { MediaInputComponent } from '../../framework/files/media-input.component.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** A message's file with its name: to look at or play, and on forms to replace. */
@Component({
  selector: 'app-message-media',
  imports: [MediaInputComponent, MediaPreviewComponent, TranslatePipe],
  template: `
    <p>{{ field().label() | translate }}</p>
    @if (field().locked()) {
      <app-media-preview [kind]="kind()" [url]="url()" [name]="message().message_title" />
    } @else {
      <app-media-input [kind]="kind()" [url]="url()" [file]="file()" (fileChange)="field().change($event)" />
    }
    @if (kind() !== 'IMAGE') {
      <p class="ellipsis">{{ file()?.name ?? (url() && message().message_file_name) }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 4px;
      margin-bottom: 12px;
    }
    p {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
})
export class MessageMediaComponent extends BoundControl {
  readonly #urls = inject(MediaUrls);
  /**
   * The values of the whole form, not just this field: type, folder and stored name lie beside it.
   * They are partial, as a new message lacks most of them.
   */
  protected readonly message = computed(() => this.field().form().values() as Partial<ProximityMessage>);
  /**
   * Undefined until a type is chosen, in spite of the cast.
   */
  protected readonly kind = computed(() => this.message().message_type?.lookup_name as MediaKind);
  /**
   * Holds a newly picked file only; null is turned into undefined. Its name takes precedence in
   * the template over the stored one.
   */
  protected readonly file = computed(() => (this.field().value() ?? undefined) as File | undefined);
  protected readonly url = computed(() => {
    const { message_file_path: folder, message_file_name: name } = this.message();
    // Needs both folder and name. The empty string also keeps the template from showing a stored
    // name when there is no address for the file.
    return folder && name ? this.#urls.imageManipulation(folder, name) : '';
  });
}
