/*
 * Lists stored and newly picked tour files together, each with a preview, a link to open it and,
 * unless the field is locked, a button to remove it. The inherited entries hold both kinds, and
 * the rows bring them into one shape for the template. A picked file has no address yet, so it
 * gets a temporary one in the browser before it is added, because the rows look it up there. These
 * addresses are released when the component is destroyed.
 */
import { Component, computed, DestroyRef, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { DefaultUiSettings } from '../../../../domain/admin/tenants/default-ui-settings.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { refusalOf } from '../../../framework/controls/accepted-file.ts';
import { FieldMessageComponent } from '../../../framework/controls/field-message.component.ts';
import { FileListControl } from '../../../framework/files/file-list-control.ts';

/**
 * One element of the stored list; NonNullable is needed because the list itself may be missing.
 */
type StoredVisual = NonNullable<DefaultUiSettings['visuals']>[number];

/**
 * In bytes: 16 MiB, which is 16,777,216.
 */
const LARGEST = 16 * 1024 * 1024;
/**
 * Each entry becomes a button with a hidden file input of its own. Its accept list is used twice,
 * as a filter in the file picker and for the check in take().
 */
const CHOOSERS = [
  { label: 'UI_SETTINGS.TOUR_VIDEO', icon: 'video', accept: 'video/mp4,video/webm,video/quicktime' },
  // No SVG: opened from a blob address, it would run its scripts as the app.
  { label: 'UI_SETTINGS.TOUR_IMAGE', icon: 'image', accept: 'image/jpeg,image/png,image/gif,image/webp' },
] as const;

/** The tour's stored and newly chosen pictures and videos in one list. */
@Component({
  selector: 'app-tour-files',
  imports: [FieldMessageComponent, MatButtonModule, TranslatePipe],
  styles: `
    ul {
      display: grid;
      gap: 8px;
      margin: 0;
      padding: 0;
    }
    li,
    .choosers {
      display: flex;
      align-items: center;
      gap: 12px;
      min-width: 0;
    }
    .choosers {
      flex-wrap: wrap;
      margin-top: 12px;
    }
    img,
    video {
      flex: none;
      width: 72px;
      height: 48px;
      border-radius: var(--radius-small);
      background: var(--line-color);
      object-fit: cover;
    }
    .name {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    .muted {
      display: block;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    .fault {
      color: var(--danger-color);
    }
  `,
  template: `
    <ul [attr.aria-label]="field().label() | translate">
      @for (row of rows(); track row.entry) {
        <li>
          @if (row.isVideo) {
            <video [src]="row.address" preload="metadata" muted aria-hidden="true"></video>
          } @else {
            <img [src]="row.address" alt="" />
          }
          <span class="name"> {{ row.name }} <span class="muted">{{ row.date }}</span> </span>
          <a
            matIconButton
            target="_blank"
            rel="noopener"
            [href]="row.address"
            [attr.aria-label]="('COMMON_BUTTONS.BUTTON_VIEW' | translate) + ' ' + row.name"
          >
            <i class="fas fa-eye" aria-hidden="true"></i>
          </a>
          @if (!field().locked()) {
            <button
              matIconButton
              type="button"
              [attr.aria-label]="('COMMON_BUTTONS.BUTTON_REMOVE' | translate) + ' ' + row.name"
              (click)="remove(row.entry)"
            >
              <i class="fas fa-trash-can" aria-hidden="true"></i>
            </button>
          }
        </li>
      } @empty {
        <li class="muted">{{ 'UI_SETTINGS.NO_TOUR' | translate }}</li>
      }
    </ul>
    @if (!field().locked()) {
      <div class="choosers">
        @for (one of choosers; track one.label) {
          <button matButton="outlined" type="button" (click)="chooser.click()">
            <i class="fas fa-{{ one.icon }}" aria-hidden="true"></i> {{ one.label | translate }}
          </button>
          <input #chooser type="file" hidden [accept]="one.accept" (change)="take(chooser)" />
        }
      </div>
    }
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class TourFilesComponent extends FileListControl<StoredVisual> {
  readonly #media = inject(MediaUrls);
  readonly #dates = inject(DatesService);
  /**
   * A plain Map that rows() cannot observe, so an address must be in it before its file joins the
   * entries. The keys are the File objects themselves, so two files of the same name keep separate
   * addresses.
   */
  readonly #previews = new Map<File, string>();

  protected readonly choosers = CHOOSERS;
  /**
   * A picked file tells by its media type whether it is a video, a stored one by the ending of its
   * name: tour.mp4 gets a video element, tour.png an image. The time of a picked file is turned
   * from milliseconds into an ISO string for the date service, and a stored entry without
   * createdAt shows no date.
   */
  protected readonly rows = computed(() =>
    this.entries().map((entry) =>
      entry instanceof File
        ? {
            entry,
            name: entry.name,
            date: this.#dates.dbTimezoneFormatWithHours(new Date(entry.lastModified).toISOString()),
            address: this.#previews.get(entry),
            isVideo: entry.type.startsWith('video/'),
          }
        : {
            entry,
            name: entry.original_name,
            date: entry.createdAt && this.#dates.dbTimezoneFormatWithHours(entry.createdAt),
            address: this.#media.imageManipulation(entry.file_path, entry.file_name),
            isVideo: /\.(mp4|webm|mov)$/.test(entry.file_name),
          },
    ),
  );

  constructor() {
    super();
    // The browser keeps a file's data reachable through such an address until it is revoked or the
    // page is left. Removing a row does not revoke it, so this goes through the whole map,
    // including files that were removed or refused.
    inject(DestroyRef).onDestroy(() => this.#previews.forEach((address) => URL.revokeObjectURL(address)));
  }

  protected take(chooser: HTMLInputElement): void {
    const files = this.picked(chooser);
    // Must precede add(): once the entries change, the rows are computed again and would find no
    // address for the new files.
    for (const file of files) this.#previews.set(file, URL.createObjectURL(file));
    // The accept attribute is only a hint to the file picker, which may let other files through,
    // so type and size are checked here. The list is that of the chooser used: for images, the
    // split gives four types, and a video picked there is not among them.
    this.add(files, (file) => refusalOf(file, chooser.accept.split(','), LARGEST));
  }
}
