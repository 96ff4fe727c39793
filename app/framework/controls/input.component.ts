import { Component, computed, effect, input, model, untracked } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { asText, FieldControl, isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/** A web address as people write it, such as "www.example.org/about". */
const WITHOUT_SCHEME = /^[a-z\d-]+(\.[a-z\d-]+)*\.[a-z]{2,}([/?#]\S*)?$/i;

/** One line of text: plain, e-mail, web address, or a password that can be shown. */
@Component({
  selector: 'app-input',
  imports: [
    FieldMessageComponent,
    MatButtonModule,
    MatFormFieldModule,
    MatInputModule,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  templateUrl: './input.component.html',
  styleUrl: './field-control.scss',
})
export class InputComponent extends FieldControl<string> {
  readonly value$ = input<string | number | null | undefined>('', { alias: 'value' });
  readonly type = input('text');
  readonly placeholder = input('');
  readonly minlength = input<number | string>();
  readonly maxlength = input<number | string>();
  readonly autocomplete = input('off');
  /** A password is shown as plain text. */
  readonly shown = model(false);
  /** A password has its own button to show it. */
  readonly eye = input(true);

  protected readonly inputType = computed(() => (this.type() === 'password' && this.shown() ? 'text' : this.type()));
  protected readonly most = computed(() => Number(this.maxlength()) || null);

  constructor() {
    super('');
    effect(() => {
      const value = this.value$();
      untracked(() => this.show(asText(value)));
    });
  }

  /** What is too long stays to be shortened: a `maxlength` would cut it in silence. */
  protected typed(): void {
    // Cells of a sheet come with tabs between them.
    const value = this.control.value.replaceAll('\t', ' ');
    if (value !== this.control.value) this.control.setValue(value, { emitEvent: false });
    this.change(value);
    if (value.length > (this.most() ?? Infinity)) this.isValid();
  }
  protected complete(): void {
    const typed = asText(this.control.value).trim();
    if (this.type() !== 'url' || !WITHOUT_SCHEME.test(typed)) return;
    this.show(`https://${typed}`);
    this.change(`https://${typed}`);
  }

  protected fault(value: string): FieldMessage | undefined {
    if (isBlank(value)) return this.mandatory() ? REQUIRED : undefined;
    const [least, most] = [Number(this.minlength()) || 0, this.most() ?? Infinity];
    if (value.trim().length < least)
      return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MIN_LENGTH', values: { length: least } };
    if (value.length > most) return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MAX_LENGTH', values: { length: most } };
    if (this.type() === 'email' && !EMAIL.test(value.trim())) return { text: 'COMMON_VALIDATION_MESSAGES.VALID_EMAIL' };
    if (this.type() === 'url' && !URL.canParse(value.trim())) return { text: 'COMMON_VALIDATION_MESSAGES.VALID_URL' };
    return undefined;
  }
}
