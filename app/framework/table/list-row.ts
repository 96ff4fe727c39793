import type { PhoneRow } from '../../../domain/records/phone-list-lines.ts';

/** A sponsor's banner that stands behind a row. */
export interface SponsoredRowEntry {
  readonly banner_id: number;
  readonly banner_name: string;
  readonly banner_media_file_name: string;
  readonly banner_media_file_path: string;
  readonly destination_url?: string;
}

/** A record in a list, with what pages add to it for display. */
export interface ListRow extends PhoneRow {
  _id: number;
  /** The kind of list, which chooses the rules of the row's actions. */
  page_name?: string;
  /** "Yes" or "No". */
  is_enabled?: string | boolean;
  isEnabled?: boolean;
  checked?: boolean;
  rowIndex?: number;
  /** Folder and name of the picture; null shows the initials of `imageName`. */
  imageDisplay?: string | null;
  imageName?: string;
  display_grid_title?: string;
  is_recordDisable?: boolean;
  /** Actions of the page that this row does not have. */
  withheld?: readonly string[];
  is_recordDisableClass?: string;
  status_lookup_name?: string;
  ads?: SponsoredRowEntry;
  [field: string]: unknown;
}

/** What a row's control reports; `data` is the row itself. */
export interface RowActionEvent {
  action: string;
  data: ListRow;
}

/** Which row actions a page offers; missing ones are not. */
export type RowActionRights = Record<string, boolean>;
