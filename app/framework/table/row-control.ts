import type { OfferedAction } from '../../../domain/row-actions/offered-actions.ts';
import type { RowAction } from '../../../domain/row-actions/row-actions.ts';
import type { ListRow } from './list-row.ts';

/** An action of a row with its texts in the person's language. */
export interface RowControl {
  readonly action: RowAction;
  readonly label: string;
  /** The control's tooltip and accessible name. */
  readonly name: string;
  readonly isInert: boolean;
}

export const controlOf = (
  { entry, label, title, isInert }: OfferedAction,
  row: ListRow,
  textOf: (key: string) => string,
): RowControl => {
  if (entry.states) {
    const change = entry.states[row.isEnabled ? 1 : 0];
    // A switch that is locked only tells how the record stands.
    const state = textOf(row.isEnabled ? 'LISTS.IS_ON' : 'LISTS.IS_OFF');
    return { action: entry, isInert, label: isInert ? state : change, name: isInert ? state : change };
  }
  const shown = textOf(label);
  return { action: entry, isInert, label: shown, name: title.map(textOf).join(' ') || shown };
};
