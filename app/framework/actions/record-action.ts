import type { UrlTree } from '@angular/router';
import type { Question } from '../../core/dialogs/confirm-dialog.component.ts';
import type { FormField } from '../forms/form-field.ts';
import type { PageContext, Right } from '../kinds/kind.ts';

/** Where actions are offered: a table's row, the phone list's sheet, the record's own page. */
export type Place = 'table' | 'sheet' | 'view';

/** What a person entered when the action asked. */
export type Answers = Readonly<Record<string, unknown>>;

/** Hooks run where `inject()` works. */
type Hook<T, Result> = (record: T, context: PageContext<T>) => Result;
export type Follows<T, Value> = Value | Hook<T, Value>;

/** What an action is and does. It has at most one of `go`, `download`, `run` and `send` / `action`. */
export interface ActionSteps<T> {
  /** A translation key; by default that of the row-action catalogue, or COMMON_BUTTONS.BUTTON_ and the name. */
  readonly label?: Follows<T, string>;
  readonly icon?: Follows<T, string>;
  /** What people come to the view for: its button stands out even when it is the only one. */
  readonly primary?: Follows<T, boolean>;
  /** By default the right of the core's rule, or else the one named like the action. `true` needs none. */
  readonly right?: Right<T>;
  /** On top of the core's rule. What the server must enforce too belongs there. */
  readonly when?: Hook<T, boolean>;
  /** Leaves the action out altogether, where a failed `when` still shows a table's switch as locked. */
  readonly appliesTo?: Hook<T, boolean>;
  /** Guests see it, and are asked to sign in when they choose it. */
  readonly guest?: 'sign-in';
  /** Nothing asks no question. */
  readonly confirm?: Follows<T, string | Question | undefined>;
  /** Asked after the confirmation: the key of a warning, which is shown in place of doing anything. */
  readonly refuse?: Hook<T, string | false | undefined | Promise<string | false | undefined>>;
  /** What follows when the question was answered with No: the list is read again, or the page is left. */
  readonly declined?: 'reload' | 'back';
  /** Asked in a dialog, which stays open when the server refuses. The answers are the body unless `send` makes one. */
  readonly ask?: Follows<T, readonly FormField[]>;
  /** What the dialog says above its fields. */
  readonly explains?: Hook<T, string>;
  /** The dialog's button, where the action's label would not say what it does. */
  readonly submitLabel?: string;
  /** The button that leaves all as it is, where "Cancel" could be read as the action itself. */
  readonly cancelLabel?: string;
  /** What the dialog's fields start with. */
  readonly start?: Hook<T, Answers>;

  /** Obeys the core's rule or transition of this name, and sends PATCH ":id?action=" with it unless `go` or `run` is given. */
  readonly action?: string;
  /**
   * The body of a PATCH to the record, or the promise of a request of its own. That one names the version that was `seen`,
   * if the person decides about what is shown; a named action does so by itself.
   */
  readonly send?: (
    record: T,
    context: PageContext<T>,
    answers: Answers,
    seen: string | undefined,
  ) => object | Promise<unknown>;
  readonly go?: Hook<T, string | UrlTree>;
  readonly download?: Hook<T, Promise<{ readonly data: Blob; readonly name: string }>>;
  readonly run?: Hook<T, unknown>;

  /** A translation key. */
  readonly toast?: Follows<T, string>;
  /** What follows a success: 'reload' after a request, 'stay' otherwise. */
  readonly after?: Follows<T, 'reload' | 'back' | 'list' | 'stay'>;
  /** The operation's name in the log. */
  readonly logAs?: string;
}

/** `false` leaves the action out of a place; an object changes it there. */
type InPlace<T> = boolean | ActionSteps<T>;

export interface RecordAction<T> extends ActionSteps<T> {
  readonly table?: InPlace<T>;
  readonly sheet?: InPlace<T>;
  /** Off by default, except for EDIT and for a kind's status change. */
  readonly view?: InPlace<T>;
  /** Offered in this place alone; 'tap' is what a tap on a row does in place of VIEW or EDIT. */
  readonly only?: Place | 'tap';
}

/** In the order of the phone's sheet and the view's buttons. Names of presets need no more than `{}`. */
export type RecordActionTable<T> = Readonly<Record<string, RecordAction<T>>>;
