import { LONGEST_FILE_NAME, type Attachment } from '../../../domain/media/attachment.ts';
import type { DateValue } from '../../../domain/dates/date-text.ts';

/** A file of a record's list: stored with an id, or picked and still to be sent. */
export interface AttachmentEntry extends Partial<Omit<Attachment, 'file_path' | 'last_uploaded_date'>> {
  readonly file_name: string;
  readonly file_path: File | string;
  last_uploaded_date: DateValue;
}

export const isStored = (entry: AttachmentEntry): entry is AttachmentEntry & Attachment => entry._id !== undefined;

/** Why a file can't join the list, or nothing. */
export function nameFault(name: string, entries: readonly AttachmentEntry[]): string {
  if (name.length > LONGEST_FILE_NAME) return 'COMMON_VALIDATION_MESSAGES.VALID_FILE_NAME';
  return entries.some((entry) => entry.file_name === name)
    ? 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS'
    : '';
}

/** The whole list as it is sent: each entry behind its file, or behind the place of a stored one. */
export function attachmentForm(entries: readonly AttachmentEntry[], deletedAttachments: readonly number[]): FormData {
  const form = new FormData();
  for (const entry of entries) {
    if (entry.file_path) form.append('fileObj', entry.file_path);
    form.append('fileData', JSON.stringify(entry));
  }
  form.append('deletedAttachments', deletedAttachments.join());
  return form;
}
