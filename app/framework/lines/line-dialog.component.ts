import { Component, effect, inject, linkedSignal, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { FormFieldComponent } from '../forms/form-field.component.ts';
import { type Check, FormStore } from '../forms/form-store.ts';
import type { LineAction, LineDialogIds, LineRule } from './line-table.ts';

export interface LineDialog {
  readonly action: LineAction;
  readonly name?: string;
  readonly fields: readonly FormField[];
  readonly values: Values;
  readonly order?: readonly Check[];
  readonly rules: readonly LineRule[];
  readonly ids: LineDialogIds;
  /** The check box that asks a question when it is ticked. */
  readonly replaces?: { readonly field: string; readonly question: string };
}

const LABELS: Readonly<Record<LineAction, { title: string; cancel: string }>> = {
  ADD: { title: 'COMMON_BUTTONS.BUTTON_ADD', cancel: 'COMMON_BUTTONS.BUTTON_CANCEL' },
  EDIT: { title: 'COMMON_BUTTONS.BUTTON_UPDATE', cancel: 'COMMON_BUTTONS.BUTTON_CANCEL' },
  DELETE: { title: 'COMMON_BUTTONS.BUTTON_DELETE', cancel: 'COMMON_BUTTONS.BUTTON_CANCEL' },
  VIEW: { title: 'COMMON_BUTTONS.BUTTON_VIEW', cancel: 'COMMON_BUTTONS.BUTTON_CLOSE' },
};

/** One entry of a list, in a copy: what is cancelled has never happened. Closes with the entry's new values. */
@Component({
  selector: 'app-line-dialog',
  imports: [FormFieldComponent, MatButtonModule, MatDialogModule, TranslatePipe],
  styleUrl: './line-dialog.component.scss',
  template: `
    <h2 mat-dialog-title>{{ labels.title | translate }} {{ dialog.name ?? '' | translate }}</h2>
    <form (submit)="$event.preventDefault(); submit()" novalidate>
      <mat-dialog-content>
        <div class="fields">
          @for (field of dialog.fields; track field.name) {
            <app-form-field [field]="field" [form]="form" [class.wide]="field.control === 'textarea'" />
          }
        </div>
        @if (error()) {
          <p class="fault" role="alert">{{ error() | translate }}</p>
        }
      </mat-dialog-content>
      <mat-dialog-actions align="end">
        <button matButton type="button" mat-dialog-close [id]="dialog.ids.cancel ?? ''">{{ labels.cancel | translate }}</button>
        @if (dialog.action !== 'VIEW') {
          <button matButton="filled" type="submit" [id]="dialog.ids.submit ?? ''">{{ labels.title | translate }}</button>
        }
      </mat-dialog-actions>
    </form>
  `,
})
export class LineDialogComponent {
  protected readonly dialog = inject<LineDialog>(MAT_DIALOG_DATA);
  readonly #reference = inject<MatDialogRef<unknown, Values>>(MatDialogRef);
  readonly #dialogs = inject(Dialogs);
  protected readonly labels = LABELS[this.dialog.action];
  protected readonly form = new FormStore(structuredClone(this.dialog.values));
  /** Whatever was wrong may be mended by the next change. */
  protected readonly error = linkedSignal({ source: this.form.values, computation: () => '' });

  constructor() {
    // A click beside the dialog must not cost what was typed.
    this.#reference.disableClose = true;
    this.#reference.keydownEvents().subscribe(({ key }) => key === 'Escape' && this.#reference.close());
    const { replaces } = this.dialog;
    if (replaces) effect(() => this.form.get(replaces.field) === true && untracked(() => this.#askToReplace(replaces)));
  }

  protected submit(): void {
    const values = this.form.values();
    if (this.dialog.action !== 'DELETE') {
      if (!this.form.check(this.dialog.order)) return;
      const fault = this.dialog.rules.map((rule) => rule(values)).find(Boolean);
      if (fault) return this.error.set(fault);
    }
    this.#reference.close(values);
  }

  async #askToReplace({ field, question }: { field: string; question: string }): Promise<void> {
    if (!(await this.#dialogs.confirm(question))) this.form.set(field, false);
  }
}
