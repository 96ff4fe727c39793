/*
 * Shows one form in a Material dialog and closes with its values once submitting has succeeded.
 * The form store is made from the dialog's data, and the form component's events lead to `submit`
 * and `cancel`. Any other way out, such as cancelling or a finished navigation, closes without a
 * result.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { NavigationEnd, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import type { FormDialog } from './form-dialogs.ts';
import { FormStore } from './form-store.ts';
import type { Fault } from '../../../domain/records/rules.ts';
import { FormComponent } from './form.component.ts';

@Component({
  selector: 'app-form-dialog',
  imports: [FormComponent, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ dialog.title | translate }}</h2>
    <app-form
      inDialog
      [form]="form"
      [layout]="dialog.layout"
      [submitLabel]="dialog.submitLabel ?? 'COMMON_BUTTONS.BUTTON_SUBMIT'"
      [cancelLabel]="dialog.cancelLabel ?? 'COMMON_BUTTONS.BUTTON_CANCEL'"
      [ids]="dialog.ids ?? {}"
      (submitted)="submit()"
      (cancelled)="cancel()"
    >
      @if (form.follow(dialog.text); as text) {
        <p before>{{ text | translate }}</p>
      }
    </app-form>
  `,
})
export class FormDialogComponent {
  protected readonly dialog = inject<FormDialog>(MAT_DIALOG_DATA);
  readonly #reference = inject(MatDialogRef);
  protected readonly form = new FormStore(this.dialog.values, () => this.dialog.place ?? {});

  constructor() {
    const { fault } = this.dialog;
    // Waits for the opening and then for `form.pending()`, since a message can't reach a control
    // that isn't there yet.
    if (fault) this.#reference.afterOpened().subscribe(() => void this.#tell(fault));
    // `takeUntilDestroyed()` has no argument here, so it must be called where `inject()` works, as
    // in this constructor.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationEnd),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.#reference.close());
  }

  async #tell(fault: Fault): Promise<void> {
    // Some controls load with their first form.
    await this.form.pending();
    this.form.refuse(fault);
  }
  protected async submit(): Promise<void> {
    // The dialog's own `submit` is spread last, so its `send` and `log` replace these two. The
    // empty `send` resolves at once.
    const submission = {
      send: async () => {},
      log: ['FormDialogComponent', this.dialog.title] as const,
      ...this.dialog.submit,
    };
    // A submit that fails leaves the dialog open with its values kept.
    if (await this.form.submit(submission)) this.#reference.close(this.form.values());
  }
  /** What is under way can't be called back, so its result must not be lost. */
  protected cancel(): void {
    if (!this.form.busy()) this.#reference.close();
  }
}
