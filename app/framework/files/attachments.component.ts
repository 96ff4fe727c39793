/*
 * Shows a record's files in pages of ten and lets them be added, opened and removed. `entries` is
 * the working list: it starts from the `data` input, takes in picked files, and is replaced by the
 * server's list after an upload or a deletion. An entry without an `_id` has not been sent yet,
 * and that alone drives the unsaved-input watch, the upload and the way an entry is deleted.
 * Changes to the list after loading go through `#show`, which keeps the total and the current page
 * in step.
 */
import { listedName } from '../../../domain/records/person.ts';
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatPaginator, MatPaginatorIntl } from '@angular/material/paginator';
import { TranslatePipe } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import { mediaKindOfFile } from '../../../domain/media/media-kind.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { SpokenNotices } from '../../core/notices/spoken-notices.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { saveFile } from '../../core/save-file.ts';
import { session } from '../../core/session/session.ts';
import type { ColumnLists } from '../columns/column-definition.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { PaginatorTexts } from '../table/paginator-texts.ts';
import { isStored, nameFault, type AttachmentEntry } from './attachment-entries.ts';
import { AttachmentService } from './attachment-service.ts';
import { ImageZoom } from './image-zoom.ts';

const ROWS_PER_PAGE = 10;
const ACTIONS = 'COMMON_FIELDS.ACTIONS';

/** The files of a record. Picked ones join the list at once and are stored when it is submitted. */
@Component({
  selector: 'app-attachments',
  imports: [ButtonComponent, MatButtonModule, MatPaginator, TranslatePipe],
  providers: [{ provide: MatPaginatorIntl, useClass: PaginatorTexts }],
  templateUrl: './attachments.component.html',
  styleUrl: './attachments.component.scss',
})
export class AttachmentsComponent {
  readonly #attachments = inject(AttachmentService);
  readonly #dates = inject(DatesService);
  readonly #dialogs = inject(Dialogs);
  readonly #lookups = inject(RecordLookups);
  readonly #notices = inject(UiUtilsService);
  readonly #spoken = inject(SpokenNotices);
  readonly #refusals = inject(Refusals);
  readonly #zoom = inject(ImageZoom);
  readonly #logger = inject(LoggerService);

  readonly objectType = input.required<string>();
  readonly objectId = input.required<number>();
  /** "edit" lets files be added and removed. */
  readonly actionType = input('');
  readonly header = input.required<Readonly<ColumnLists>>();
  /** The list as the page has loaded it. */
  readonly data = input<readonly AttachmentEntry[]>([]);
  readonly totalRecords = input<number>();

  protected readonly isOpen = signal(true);
  protected readonly error = signal('');
  protected readonly disableSubmitBtn = signal(false);
  protected readonly enabledSpineer = signal(false);
  protected readonly mayEdit = computed(() => this.actionType() === 'edit');
  protected readonly columns = computed(() => this.header()[0].filter(({ header }) => header !== ACTIONS));
  /**
   * A writable copy of the input: local changes last until `data` itself changes, which builds the
   * list anew.
   */
  protected readonly entries = linkedSignal(() => this.data().map((entry) => this.#shown(entry)));
  /**
   * Covers a missing or smaller `totalRecords`: with none given and 3 entries loaded, the total is
   * 3. `#show` overwrites it later.
   */
  protected readonly total = linkedSignal(() => Math.max(this.totalRecords() ?? 0, this.data().length));
  protected readonly page = signal(0);
  protected readonly pageSize = ROWS_PER_PAGE;
  /**
   * Page numbers start at 0, so page 1 holds the entries at 10 to 19.
   */
  protected readonly rows = computed(() =>
    this.entries().slice(this.page() * ROWS_PER_PAGE, (this.page() + 1) * ROWS_PER_PAGE),
  );
  protected readonly isStored = isStored;
  /**
   * An empty list has nothing unsent, since `every` is true for it.
   */
  protected readonly hasUnsent = computed(() => !this.entries().every(isStored));

  constructor() {
    // The signal itself is handed over, not its present value, so that files picked later count
    // too.
    inject(UnsavedInput).watch(this.hasUnsent);
  }

  protected onAccordianClick(): void {
    this.isOpen.update((isOpen) => !isOpen);
  }
  protected chooseFile(chooser: HTMLInputElement): void {
    this.isOpen.set(true);
    chooser.click();
  }
  /** The same file can be chosen again after it was refused or removed. */
  protected onClickFileUpload(chooser: HTMLInputElement): void {
    // A browser fires no change event when the chosen file equals the present value, so that value
    // is cleared first.
    chooser.value = '';
  }

  protected onFileChange(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    if (!file) return;
    const fault = nameFault(file.name, this.entries());
    // Also clears the message of an earlier refusal when the new file is accepted.
    this.error.set(fault);
    if (fault) return;
    this.#show([...this.entries(), this.#newEntry(file)]);
    // Goes to the page of the added entry, which is the last: with 11 entries, floor(10 / 10) is
    // 1, the second page. It has to follow `#show`, as it counts the new list.
    this.page.set(Math.floor((this.entries().length - 1) / ROWS_PER_PAGE));
  }

  protected async submit(): Promise<void> {
    // The flag that disables the button also keeps a second upload from starting while one is
    // under way.
    if (!this.hasUnsent() || this.disableSubmitBtn()) return;
    this.disableSubmitBtn.set(true);
    try {
      // No ids are sent for deletion, because `delete` removes stored files on the server by
      // itself.
      await this.#attachments.createAttachment(this.entries(), []);
      this.error.set('');
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_UPLOAD');
      // Replaces the picked entries with their stored versions, so nothing counts as unsent any
      // more. A failure here is caught inside the call and does not turn the finished upload into
      // an error.
      await this.getAttachmentsList();
    } catch (error) {
      this.error.set(this.#refusals.explain(error));
    } finally {
      this.disableSubmitBtn.set(false);
    }
  }

  /** The form around it was submitted: picked files go along. */
  async saveUnsent(): Promise<void> {
    if (!this.hasUnsent() || this.disableSubmitBtn()) return;
    // A failed upload is not caught here: it rejects to the caller, and the picked files stay in
    // the list.
    await this.#attachments.createAttachment(this.entries(), []);
    await this.getAttachmentsList();
  }

  protected async delete(entry: AttachmentEntry): Promise<void> {
    const isSure = await this.#dialogs.confirm('COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_DELETE');
    this.error.set('');
    // A cancelled deletion still brings the list up to date, with the picked files kept.
    if (!isSure) return this.#rereadBesideUnsent();
    // A picked file is unknown to the server, so taking it out of the list is enough. It is found
    // by identity, so the entry must be the very object in `entries`, not a copy.
    if (!isStored(entry)) {
      this.#spoken.say('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_REMOVE');
      return this.#show(this.entries().filter((other) => other !== entry));
    }
    try {
      await this.#attachments.deleteAttachmentsViewData(entry._id);
    } catch (error) {
      this.#logger.setLoggerError('AttachmentsComponent', 'delete', error);
      this.error.set(this.#refusals.explain(error));
      // The list is left as it was, so the entry that could not be deleted stays visible.
      return;
    }
    this.#spoken.say('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DELETE');
    await this.#rereadBesideUnsent();
  }

  /** Pictures are shown, from where they can be saved; other files are saved at once. */
  protected async open({ file_path, file_name }: AttachmentEntry): Promise<void> {
    try {
      // A string is the place of a stored file, which has to be fetched; a picked one is already
      // at hand as a `File`.
      const file =
        typeof file_path === 'string' ? await lastValueFrom(this.#attachments.getFilepath(file_path)) : file_path;
      const save = () => saveFile(file, file_name);
      if (mediaKindOfFile(file_name.toLowerCase()) !== 'IMAGE') return save();
      const url = URL.createObjectURL(file);
      await this.#zoom.open({ url, title: file_name, download: save });
      // The URL holds the file in memory until it is revoked, which must wait for the zoom's
      // promise, as the picture is shown from that URL.
      URL.revokeObjectURL(url);
    } catch (error) {
      this.error.set(this.#refusals.explain(error));
    }
  }

  protected textOf(entry: AttachmentEntry, field: string): string {
    // Dates are written in the user's format; for other fields a missing value becomes blank text
    // instead of "undefined".
    if (field === 'last_uploaded_date') return this.#dates.convertDateToUserFormat(entry.last_uploaded_date);
    return String(valueAt(entry, field) ?? '');
  }

  /** Brings the list as the server has it. */
  async getAttachmentsList(): Promise<void> {
    this.enabledSpineer.set(true);
    try {
      const { rows, totalCount } = await this.#attachments.getAttachmentsList(this.objectType(), this.objectId());
      // Replaces the whole list, picked files included; `#rereadBesideUnsent` is the way to keep
      // those.
      this.#show(
        rows.map((row) => this.#shown(row)),
        totalCount,
      );
    } catch (error) {
      // A failure is only logged, so callers go on with the old list.
      this.#logger.setLoggerError('AttachmentsComponent', 'getAttachmentsList', error);
    } finally {
      this.enabledSpineer.set(false);
    }
  }

  /** Files that were picked stay until they are sent or removed. */
  async #rereadBesideUnsent(): Promise<void> {
    // Has to be collected before the reread, which replaces `entries`.
    const unsent = this.entries().filter((entry) => !isStored(entry));
    await this.getAttachmentsList();
    // Filtering by `isStored` avoids duplicates when the reread failed and the picked files are
    // still in the list.
    if (unsent.length) this.#show([...this.entries().filter(isStored), ...unsent]);
  }

  #show(entries: AttachmentEntry[], total = entries.length): void {
    this.entries.set(entries);
    this.total.set(total);
    // Steps back when the current page no longer exists: deleting the 11th entry leaves ceil(10 /
    // 10) - 1 = 0. An empty list would give -1, so 0 is the lower bound.
    this.page.update((page) => Math.min(page, Math.max(0, Math.ceil(entries.length / ROWS_PER_PAGE) - 1)));
  }

  /**
   * Returns a copy, so the entries of the `data` input stay untouched.
   */
  #shown(entry: AttachmentEntry): AttachmentEntry {
    const { f_name = '', l_name = '' } = entry;
    return {
      ...entry,
      user_name: listedName({ f_name, l_name }),
      last_uploaded_date: this.#dayOf(entry.last_uploaded_date),
    };
  }
  /**
   * Fills in what a stored row would bring, so the new one reads the same in the table. It gets no
   * `_id`, which marks it as unsent.
   */
  #newEntry(file: File): AttachmentEntry {
    const [f_name, l_name] = [session.user?.f_name ?? '', session.user?.l_name ?? ''];
    return {
      enterprise: this.#lookups.getSelcetedEnterpriseObj(),
      object_type: this.objectType(),
      object_id: this.objectId(),
      file_path: file,
      file_name: file.name,
      last_uploaded_date: this.#dayOf(new Date()),
      f_name,
      l_name,
      user_name: listedName({ f_name, l_name }),
      user_profile_id: session.userId,
    };
  }
  #dayOf(date: AttachmentEntry['last_uploaded_date']): Date {
    return this.#dates.getDateObj(date, this.#dates.getLoginUserTimeZoneDateFormat().dateFormat);
  }
}
