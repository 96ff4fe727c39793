import type { LookupRef, NamedPerson } from './references.ts';

/** One line of a record's action history. Only the server adds to a history. */
export interface LogAction {
  action_date: string;
  action_taken?: LookupRef;
  acted_by?: { work_resource_id?: number; work_resource_name: string };
  /** Who really acted, where that was somebody else than `acted_by`. */
  recorded_by?: NamedPerson;
  action_comment?: string;
}

export const LONGEST_ACTION_COMMENT = 2000;

export const isSubmission = (action: LookupRef | null | undefined): boolean => action?.lookup_name === 'SUBMITTED';

/** The one answer that rejects, and that needs a comment. */
export const isRejection = (action: LookupRef | null | undefined): boolean => action?.lookup_name === 'NO';
