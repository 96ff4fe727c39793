import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { asText, FieldControl, isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';

/** Text of several lines; the field grows with it. */
@Component({
  selector: 'app-textarea',
  imports: [
    CdkTextareaAutosize,
    FieldMessageComponent,
    MatFormFieldModule,
    MatInputModule,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  styleUrl: './field-control.scss',
  template: `
    <mat-form-field appearance="outline" subscriptSizing="dynamic" class="field">
      <mat-label>{{ label() | translate }}</mat-label>
      <textarea
        matInput
        cdkTextareaAutosize
        [cdkAutosizeMinRows]="2"
        [cdkAutosizeMaxRows]="10"
        [id]="id()"
        [formControl]="control"
        [required]="mandatory()"
        (input)="typed()"
      ></textarea>
      <mat-error><app-field-message [message]="message()" /></mat-error>
    </mat-form-field>
  `,
})
export class TextareaComponent extends FieldControl<string> {
  readonly defaultvalue = input<string | null | undefined>('');
  readonly maxlength = input<number | string>();

  protected readonly most = computed(() => Number(this.maxlength()) || null);
  protected readonly size = viewChild.required(CdkTextareaAutosize);

  constructor() {
    super('');
    // A field that was hidden or narrower at first, as in a closed card, has measured its text wrongly.
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let width = 0;
    const watch = new ResizeObserver(() => {
      if (width === host.clientWidth) return;
      width = host.clientWidth;
      this.size().resizeToFitContent(true);
    });
    afterNextRender(() => watch.observe(host));
    inject(DestroyRef).onDestroy(() => watch.disconnect());
    effect(() => {
      const value = this.defaultvalue();
      untracked(() => this.show(asText(value)));
    });
  }

  /** What is too long stays to be shortened: a `maxlength` would cut it in silence. */
  protected typed(): void {
    const { value } = this.control;
    this.change(value);
    if (value.length > (this.most() ?? Infinity)) this.isValid();
  }

  protected fault(value: string): FieldMessage | undefined {
    if (isBlank(value)) return this.mandatory() ? REQUIRED : undefined;
    const most = this.most();
    return most && value.length > most
      ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_MAX_LENGTH', values: { length: most } }
      : undefined;
  }
}
