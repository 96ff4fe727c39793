/*
 * Checks the parts of the upload form, their order and content, and the reasons for which a file
 * name is refused.
 */
import { expect, test } from 'vitest';
import { attachmentForm, nameFault, type AttachmentEntry } from './attachment-entries.ts';

const entry = (file_name: string, more: Partial<AttachmentEntry> = {}): AttachmentEntry => ({
  file_path: new File(['x'], file_name),
  file_name,
  last_uploaded_date: '',
  ...more,
});

test('a list is sent whole and in order, each entry behind its file', () => {
  const stored = entry('plan.pdf', { _id: 7, file_path: 'attachments/1f' });
  const parts = [...attachmentForm([stored, entry('new.pdf')], [3, 5])];
  expect(parts.map(([name]) => name)).toEqual(['fileObj', 'fileData', 'fileObj', 'fileData', 'deletedAttachments']);
  expect(parts[0]![1]).toBe('attachments/1f');
  expect(JSON.parse(parts[1]![1] as string)).toMatchObject({ _id: 7, file_path: 'attachments/1f' });
  expect((parts[2]![1] as File).name).toBe('new.pdf');
  // `JSON.stringify` turns a `File` into `{}`, so a picked file's contents travel only in its
  // `fileObj` part.
  expect(JSON.parse(parts[3]![1] as string)).toMatchObject({ file_name: 'new.pdf', file_path: {} });
  expect(parts[4]![1]).toBe('3,5');
  // Even an empty list sends the part for deletions.
  expect([...attachmentForm([], [])]).toEqual([['deletedAttachments', '']]);
});

// Names are compared with case, so `Plan.pdf` may join `plan.pdf`; 200 characters are still
// accepted, 201 are not.
test.each([
  ['plan.pdf', 'VALID_RECORD_ALREADY_EXISTS'],
  ['Plan.pdf', ''],
  ['x'.repeat(200), ''],
  ['x'.repeat(201), 'VALID_FILE_NAME'],
])('%s joins a list unless its name is taken or too long', (name, fault) => {
  expect(nameFault(name, [entry('plan.pdf')])).toBe(fault && `COMMON_VALIDATION_MESSAGES.${fault}`);
});
