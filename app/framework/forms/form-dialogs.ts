import { inject, Injectable } from '@angular/core';
import type { Fault } from '../../../domain/records/rules.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import type { Changes, Draft, Following, FormPlace } from './form-context.ts';
import type { Values } from './form-field.ts';
import { isField, type Layout } from './layout.ts';
import type { Submission } from './submit.ts';

export interface FormDialog<T = Values> {
  /** Translation keys or texts. */
  readonly title: string;
  readonly text?: Following<string | undefined, T>;
  readonly layout: Layout<T>;
  readonly values?: Changes<T>;
  readonly place?: Partial<FormPlace<T>>;
  /** An empty label leaves its button out. */
  readonly submitLabel?: string;
  readonly cancelLabel?: string;
  /** With `send`, the dialog stays open until the server has agreed; without it, the values are only checked. */
  readonly submit?: Partial<Submission<T>>;
  /** What is wrong with the values from the start. */
  readonly fault?: Fault;
  readonly ids?: { readonly dialog?: string; readonly submit?: string; readonly cancel?: string };
}

/** Forms in dialogs. */
@Injectable({ providedIn: 'root' })
export class FormDialogs {
  readonly #dialogs = inject(Dialogs);

  /** The submitted values; nothing when the dialog was cancelled. */
  async ask<T = Values>(dialog: FormDialog<T>): Promise<Draft<T> | undefined> {
    const { FormDialogComponent } = await import('./form-dialog.component.ts');
    return this.#dialogs.open(FormDialogComponent, {
      data: dialog,
      width:
        dialog.layout.length > 4 || dialog.layout.some((entry) => isField(entry) && entry.control === 'lines')
          ? '720px'
          : '440px',
      // A click on the backdrop must not discard what was typed.
      disableClose: true,
      // One that is only read starts at its top, not at a button further down.
      ...(dialog.submitLabel === '' && { autoFocus: 'dialog' }),
      ...(dialog.ids?.dialog && { id: dialog.ids.dialog }),
    });
  }
}
