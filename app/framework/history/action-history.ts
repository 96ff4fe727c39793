import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import type { LogAction } from '../../../domain/records/action-history.ts';

interface HistoryDeclaration<Entry> {
  readonly label: string;
  /** Counts the lines in a first column. */
  readonly numbered?: boolean;
  /** For entries whose fields have other names. It may `inject()`. */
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
    // The form that answers the history has it in its action block.
    when: ({ variant }: { readonly variant?: string }) => variant !== 'respond',
  }) as const;

interface BlockDeclaration {
  readonly label: string;
  /** The field that holds the history. */
  readonly of: string;
  readonly answers: LookupType;
}

/** A `$` entry in which the history's last line is answered, in a dialog. It sends all lines under the history's name. */
export const actionBlock = ({ label, ...inputs }: BlockDeclaration) =>
  ({
    label,
    control: () => import('./action-block-field.component.ts').then((file) => file.ActionBlockFieldComponent),
    inputs,
    wide: true,
  }) as const;
