/** The page and the record that a notification, an e-mail or a feedback is about. */
export interface ObjectReference {
  object_type: { page_id: number; page_name: string; page_display_name?: string };
  object_id: number | string;
  /** A call's is "text:room:text". */
  object_name: string;
}
