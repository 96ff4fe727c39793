import { booleanAttribute, Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { FieldSpecs } from '../../../domain/records/fields.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { InterruptedInput } from '../../core/navigation/interrupted-input.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { FormLayoutComponent } from './form-layout.component.ts';
import type { FormStore } from './form-store.ts';
import { isField, type Layout } from './layout.ts';
import { inputKey, storableInput, type TypedInput } from './typed-input.ts';

/** A whole form: layout, further content, error line and buttons. Enter presses the last, filled button. */
@Component({
  selector: 'app-form',
  imports: [FormLayoutComponent, MatButtonModule, TranslatePipe],
  templateUrl: './form.component.html',
  styleUrl: './form.component.scss',
  host: { '[class.in-dialog]': 'inDialog()', '(entered)': 'entered($event)' },
})
export class FormComponent<T> {
  readonly form = input.required<FormStore<T>>();
  readonly layout = input.required<Layout<T>>();
  /** An empty label leaves its button out. */
  readonly submitLabel = input('COMMON_BUTTONS.BUTTON_SUBMIT');
  readonly cancelLabel = input('COMMON_BUTTONS.BUTTON_CANCEL');
  readonly submitDisabled = input(false);
  /** Further ways to submit, such as "Save as draft". */
  readonly otherLabels = input<readonly string[]>([]);
  readonly ids = input<{ readonly submit?: string; readonly cancel?: string }>({});
  readonly inDialog = input(false, { transform: booleanAttribute });
  /** The page stays when the form is cancelled: without a way to leave, nothing else asks about what was typed. */
  readonly inPlace = input(false, { transform: booleanAttribute });
  /** The label of the button that was pressed. */
  readonly submitted = output<string>();
  readonly cancelled = output();

  readonly #dialogs = inject(Dialogs);
  readonly #rest = inject(AuthService);
  readonly #interrupted = inject(InterruptedInput);
  protected readonly uploadProgress = this.#rest.uploadProgress;
  /** Under which the page finds again what was typed here. Nothing where dialogs about different records look alike. */
  readonly #key = computed(() => {
    const key = inputKey(this.layout());
    if (!this.inDialog()) return key;
    const id = (this.form().place().record as Partial<StoredRecord> | undefined)?._id;
    return id ? `${this.submitLabel()} ${id} ${key}` : undefined;
  });

  constructor() {
    inject(UnsavedInput).watch(() => this.form().hasInput() && !this.form().busy());
    this.#outlastSession();
    inject(MatDialogRef, { optional: true })
      ?.keydownEvents()
      .pipe(takeUntilDestroyed())
      .subscribe(({ key }) => key === 'Escape' && this.inDialog() && void this.#escape());
  }

  /** Whoever has to sign in again finds what they had typed. */
  #outlastSession(): void {
    this.#interrupted.watch(() => {
      const [key, typed] = [this.#key(), this.form().typed()];
      return key === undefined || !typed ? undefined : [key, storableInput(typed, this.#specs())];
    });
    effect(() => {
      this.form().loads();
      const typed = this.#interrupted.find<TypedInput>(this.#key());
      if (typed) untracked(() => void this.form().restore(typed));
    });
    for (const end of [this.submitted, this.cancelled]) end.subscribe(() => this.#interrupted.forget(this.#key()));
  }
  #specs(): FieldSpecs {
    const shown = this.layout().flatMap((entry) => (isField(entry) ? [[entry.name, entry.spec] as const] : []));
    return { ...this.form().place().kind?.core?.fields, ...Object.fromEntries(shown) };
  }

  /** The form's own fields report their values themselves. What is entered in a list's filters belongs to that list. */
  protected entered({ target, detail }: Event & { detail?: unknown }): void {
    this.#interrupted.forget(this.#key());
    const field = detail === 'text' ? '' : ', app-form-field';
    const holder = (target as Element).closest(`app-record-list, app-embedded-part${field}`);
    if (!holder || holder.matches('app-embedded-part')) this.form().hasInput.set(true);
  }

  /** While files are on their way, this stops them and keeps the form. */
  protected async cancel(): Promise<void> {
    const { busy, hasInput } = this.form();
    if (busy() && (this.uploadProgress() ?? 1) < 1) return this.#rest.cancelUpload();
    if (!this.inPlace() || busy() || !hasInput() || (await this.#dialogs.mayDrop())) this.cancelled.emit();
  }

  /** Often meant for something else, such as a list of options that has closed already. */
  async #escape(): Promise<void> {
    const { busy, hasInput } = this.form();
    if (busy() || !hasInput() || (await this.#dialogs.mayDrop())) void this.cancel();
  }

  /** Dates report on blur, which Enter does not cause. */
  protected submit(event: Event): void {
    event.preventDefault();
    // A block may hold a form of its own, such as a search box.
    if (event.target !== event.currentTarget) return;
    const focused = document.activeElement;
    if (focused instanceof HTMLInputElement) {
      focused.blur();
      focused.focus();
    }
    if (this.submitLabel() && !this.submitDisabled()) this.submitted.emit(this.submitLabel());
  }
}
