/** What a device copies of a page. All paths are those of the asset bucket. */
export interface SyncedFiles {
  /** The files of the page's published folder. */
  readonly files: readonly string[];
  /** The pictures of the page's records: for each folder all that the person may see. */
  readonly media: Readonly<Record<string, readonly string[]>>;
}
