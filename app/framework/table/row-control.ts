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
  if (entry.states)
    return {
      action: entry,
      isInert,
      label: entry.states[row.isEnabled ? 1 : 0],
      name: entry.states[row.isEnabled ? 1 : 0],
    };
  const shown = textOf(label);
  return { action: entry, isInert, label: shown, name: title.map(textOf).join(' ') || shown };
};
