import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import type { LogAction } from '../../../domain/records/action-history.ts';

interface HistoryDeclaration<Entry> {
  readonly label: string;
  /** Counts the lines in a first column. */
  readonly numbered?: boolean;
  /** For entries whose fields have other names. */
  readonly read?: (entry: Entry) => LogAction;
}

/** The entry of a kind's `fields` that shows who did what with the record. It is never sent. */
export const actionHistory = <Entry = LogAction>({ label, ...inputs }: HistoryDeclaration<Entry>) =>
  ({
    label,
    control: () => import('./action-history-field.component.ts').then((file) => file.ActionHistoryFieldComponent),
    inputs,
    readsItself: true,
    wide: true,
    send: false,
  }) as const;

/** The same lines, of which the last one is answered in a dialog with a code of `answers`. They are sent whole. */
export const actionBlock = ({ label, answers }: { readonly label: string; readonly answers: LookupType }) =>
  ({
    label,
    control: () => import('./action-block-field.component.ts').then((file) => file.ActionBlockFieldComponent),
    inputs: { answers },
    wide: true,
    send: true,
  }) as const;
