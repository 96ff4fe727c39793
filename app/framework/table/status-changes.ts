import type { ListRow } from './list-row.ts';

/** Rows whose status switch was pressed, each with the state that it had before. */
export class StatusChanges {
  readonly #before = new WeakMap<ListRow, boolean>();

  /** Pages get the event while the row still has its old state, and may reject it at once. */
  change(row: ListRow, report: () => void): void {
    const before = !!row.isEnabled;
    this.#before.set(row, before);
    report();
    if (this.#before.has(row)) row.isEnabled = !before;
  }

  undo(row: ListRow): void {
    const before = this.#before.get(row);
    if (before === undefined) return;
    this.#before.delete(row);
    row.isEnabled = before;
  }
}
