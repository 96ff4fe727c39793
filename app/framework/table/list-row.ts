import type { AdBannerEntry } from '../../../domain/commerce/banner-choice.ts';
import type { PhoneRow } from '../../../domain/records/phone-list-lines.ts';
import type { OfferedAction } from '../../../domain/row-actions/offered-actions.ts';
import type { RowContext } from '../../../domain/row-actions/row-context.ts';
import type { Tone } from './record-state.ts';

/** A sponsor's banner that stands behind a row. */
export type SponsoredRowEntry = Readonly<AdBannerEntry>;

/** What a cell shows; tables draw the markup if there is any, phone lines the text. */
export interface ShownCell {
  readonly text: string;
  readonly markup?: string;
  /** Of a cell that says how the record stands. */
  readonly tone?: Tone;
}

/** What a row shows of one's own record where all rows are one's own. */
interface OwnRow {
  /** The path of the person's name, which says nothing there. */
  readonly name: string;
  /** By the column's field. The cell that tells the records apart leads to them in place of that name. */
  readonly shown: Readonly<Record<string, ShownCell>>;
}

/** A record in a list, with what pages add to it for display. */
export interface ListRow extends PhoneRow {
  _id: number;
  /** The kind of list, which chooses the rules of the row's actions. */
  listedAs?: string;
  /** What is shown in place of the record's values, by the column's field. */
  shown?: Readonly<Record<string, ShownCell>>;
  is_enabled?: boolean;
  /** About the reader. */
  own?: OwnRow;
  /** How the record stands, beside its phone lines. */
  badge?: ShownCell;
  /** The position of the row's switch, which moves before the server has answered. */
  isEnabled?: boolean;
  checked?: boolean;
  rowIndex?: number;
  /** Folder and name of the picture; null shows the initials of `imageName`. */
  imageDisplay?: string | null;
  imageName?: string;
  display_grid_title?: string;
  is_recordDisable?: boolean;
  is_recordDisableClass?: string;
  status_lookup_name?: string;
  ads?: SponsoredRowEntry;
  [field: string]: unknown;
}

/** What a row's control reports; `data` is the row itself. */
export interface RowActionEvent {
  action: string;
  data: ListRow;
  /** The row's box was ticked or cleared. */
  isTick?: boolean;
}

/** Which of the catalogue's row actions a page offers, or what it offers for each row. */
export type RowActionRights = Record<string, boolean> | ((row: ListRow, context: RowContext) => OfferedAction[]);
