/** Where the form stands that a block is part of. */
export interface BlockContext {
  readonly mode: 'create' | 'edit' | 'view';
  /** The enterprise whose lookups are offered, where the block does not know better. */
  readonly enterpriseId?: number | string;
  /** What the part's `reference` hook gives. */
  readonly reference?: number;
}

/** A part of a form that keeps values of its own until the form is sent. */
export interface EmbeddedBlock<Stored, Value = Stored> {
  /** Takes what the record has stored; nothing for a new one. */
  load(stored: Stored | undefined, context: BlockContext): void;
  /** Shows the block's own message when something is wrong. */
  check(): boolean;
  /** What the form sends. */
  value(): Value;
  /** Further fields of the record that are sent beside the value. */
  beside?(): object;
  clear(): void;
  /**
   * What somebody else has made of the values at these paths, in words; empty where the block's own fields say it, and
   * nothing where it can't be said.
   */
  othersTexts?(stored: Stored | undefined, at: readonly string[]): string | undefined;
  /** What it still reads of a new record's first values; the form waits for it before it is checked. */
  pending?(): Promise<unknown> | undefined;
  /** It will take more room once it has read what it shows. */
  isReading?(): boolean;
  /** Where there is nothing to show, the heading is left out, too. */
  isEmpty?(): boolean;
}
