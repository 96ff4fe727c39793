import type { RowContext } from './row-context.ts';
import { rowActions, type RowAction } from './row-actions.ts';

/** An entry as it stands for one row. */
export interface OfferedAction {
  readonly entry: RowAction;
  readonly title: readonly string[];
  readonly label: string;
  /** Shown, but disabled. */
  readonly isInert: boolean;
}

export function judge(entry: RowAction, row: object, context: RowContext): OfferedAction[] {
  // The rules know a list by `page_name`, which some records have as a field of their own.
  const { listedAs } = row as { listedAs?: string };
  const found = entry.rule?.(listedAs ? { ...row, page_name: listedAs } : row, context);
  const isDisabled =
    entry.hasInertForm && !entry.rule && (row as { is_recordDisable?: boolean }).is_recordDisable === true;
  const isAllowed = entry.rule ? (found ? found.answer === entry.when : entry.unlessRefused) : !isDisabled;
  const isInert = !isAllowed && entry.hasInertForm && (found !== undefined || isDisabled);
  if (!isAllowed && !isInert) return [];
  return [{ entry, title: found?.title ?? entry.title, label: found?.label ?? entry.label, isInert }];
}

/** What a page with these rights offers for a row. */
export function actionsFor(
  rights: Readonly<Record<string, boolean>>,
): (row: object, context: RowContext) => OfferedAction[] {
  const switchedOn = rowActions.filter(({ key }) => rights[key]);
  return (row, context) => switchedOn.flatMap((entry) => judge(entry, row, context));
}
