import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';

/** One file that hangs on a record of any kind. */
export interface Attachment extends TenantRecord {
  /** The page of the record's kind. */
  object_type: string;
  object_id: number;
  /** Where the server keeps the file. */
  file_path: string;
  /** The file's name as picked, unlike any other of the record's. */
  file_name: string;
  last_uploaded_date: string;
  f_name: string;
  l_name: string;
  user_name: string;
  user_profile_id: number;
}

export const attachment = core<Attachment>({
  path: 'attachments',
  display: 'file_name',
  indexed: ['object_id', 'file_path'],
});

export const LONGEST_FILE_NAME = 200;
