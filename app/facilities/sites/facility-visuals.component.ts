/*
 * Shows a facility's media files as one list, stored visuals and newly picked files together, and
 * lets the user preview, add and remove them. The entries themselves are kept by
 * `FileListControl`; this class turns each into a row with a name, kind and date, and remembers
 * which one is being viewed. Picked files pass two filters, first by kind and then by
 * `mediaRefusal`, before they join the list.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { FacilityVisual } from '../../../domain/facilities/sites/facility.ts';
import { mediaKindOf } from '../../../domain/media/media-kind.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { FieldMessageComponent } from '../../framework/controls/field-message.component.ts';
import { FileListControl } from '../../framework/files/file-list-control.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { mediaRefusal } from '../../framework/files/media-refusal.ts';

type Entry = FacilityVisual | File;

/**
 * Needs a key for each kind a row can have, since the template builds the icon's class from it.
 */
const ICONS = { IMAGE: 'image', AUDIO: 'music', VIDEO: 'film', OTHER: 'file' };

/** A facility's pictures, sounds and films: the stored ones, then those that will be sent with the form. */
@Component({
  selector: 'app-facility-visuals',
  imports: [FieldMessageComponent, MatButtonModule, MediaPreviewComponent, TranslatePipe],
  template: `
    <div role="group" [attr.aria-label]="field().label() | translate">
      <span class="label">{{ field().label() | translate }}</span>
      <ul>
        @for (row of rows(); track row.entry) {
          <li>
            <i class="fas fa-{{ icons[row.kind] }}" aria-hidden="true"></i>
            <span class="name">
              <span class="ellipsis">{{ row.name }}</span>
              <small>{{ row.date }}</small>
            </span>
            <button
              matIconButton
              type="button"
              [attr.aria-label]="('COMMON_BUTTONS.BUTTON_VIEW' | translate) + ' ' + row.name"
              [attr.aria-pressed]="row.entry === viewed()"
              (click)="viewfile(row.entry)"
            >
              <i class="fas fa-{{ row.entry === viewed() ? 'eye-slash' : 'eye' }}" aria-hidden="true"></i>
            </button>
            @if (!field().locked()) {
              <button
                matIconButton
                type="button"
                [attr.aria-label]="('COMMON_BUTTONS.BUTTON_REMOVE' | translate) + ' ' + row.name"
                (click)="removeOldFile(row.entry)"
              >
                <i class="fas fa-xmark" aria-hidden="true"></i>
              </button>
            }
          </li>
        }
      </ul>
      @if (preview(); as row) {
        <app-media-preview [file]="row.file" [url]="row.url" [kind]="row.kind" [name]="row.name" />
      }
      @if (!field().locked()) {
        <button matButton="outlined" type="button" (click)="chooser.click()">
          <i class="fas fa-paperclip" aria-hidden="true"></i> {{ 'FILES.ADD' | translate }}
        </button>
        <input
          #chooser
          type="file"
          multiple
          hidden
          accept="image/*,audio/*,video/*"
          (change)="imageUploaded(chooser)"
        />
      }
      @if (message(); as fault) {
        <app-field-message class="fault" role="alert" [message]="fault" />
      }
    </div>
  `,
  styleUrl: './site-files.scss',
})
export class FacilityVisualsComponent extends FileListControl<FacilityVisual> {
  readonly #media = inject(MediaUrls);
  readonly #dates = inject(DatesService);
  readonly #notices = inject(UiUtilsService);

  protected readonly icons = ICONS;
  /**
   * Holds the entry and not its row, because the rows are made anew at each computation and a
   * remembered row would no longer match.
   */
  protected readonly viewed = signal<Entry | undefined>(undefined);
  protected readonly rows = computed(() => this.entries().map((entry) => ({ entry, ...this.#shown(entry) })));
  /**
   * Searching the current rows ties the preview to the list: if nothing is viewed, or the entry
   * has left the list, nothing is found and the preview disappears.
   */
  protected readonly preview = computed(() => this.rows().find(({ entry }) => entry === this.viewed()));

  protected imageUploaded(chooser: HTMLInputElement): void {
    const picked = this.picked(chooser);
    // The chooser's `accept` is only a hint to the browser, and users can still pick other files,
    // so the kind is tested again here.
    const media = picked.filter(({ type }) => mediaKindOf(type) !== 'OTHER');
    // One notice covers all the files left out: of five picked with two documents among them,
    // three go on and the notice appears once.
    if (media.length < picked.length)
      this.#notices.displayNotice('COMMON_TOAST_MESSAGES.ACCEPTS_AUDIO_VIDEO_IMAGE', 2000);
    // Each remaining file is judged against the rules for its own kind, so one refused file is a
    // matter for that file and not for the whole choice.
    this.add(media, (file) => mediaRefusal(file, mediaKindOf(file.type)));
  }

  protected viewfile(entry: Entry): void {
    // The same button opens and closes: a click on the viewed entry clears it, a click on another
    // switches straight to that one.
    this.viewed.update((viewed) => (viewed === entry ? undefined : entry));
  }

  protected removeOldFile(entry: Entry): void {
    // Closes the preview whichever row is removed, so that the signal does not hold on to an entry
    // that has gone.
    this.viewed.set(undefined);
    this.remove(entry);
  }

  #shown(entry: Entry) {
    const dated = (instant: string) => this.#dates.dbTimezoneFormatWithHours(instant);
    // Only picked files are `File` objects. They are previewed from the object itself, while
    // stored visuals are previewed from a URL, so a row carries either `file` or `url`.
    if (entry instanceof File) {
      // `lastModified` counts milliseconds since 1970, but the formatter takes text as stored
      // visuals have it: 0 becomes "1970-01-01T00:00:00.000Z".
      const date = dated(new Date(entry.lastModified).toISOString());
      return { file: entry, name: entry.name, kind: mediaKindOf(entry.type), date };
    }
    // The name under which the file was uploaded is preferred, and the stored file name steps in
    // when that is null or undefined.
    return {
      url: this.#media.imageManipulation(entry.visual_file_path, entry.visual_file_name),
      name: entry.original_name ?? entry.visual_file_name,
      kind: entry.visual_file_type,
      date: dated(entry.visual_createdAt),
    };
  }
}
