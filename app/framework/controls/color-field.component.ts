/*
 * Edits a colour through two inputs that share one field value: a text input for the code and the
 * device's picker laid invisibly over a swatch. Either writes to the field, and the text, the
 * swatch and the picker's value are all computed from it, so they follow each other. A locked
 * field shows the swatch and code only.
 */
import { Component, computed, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isColor } from '../../../domain/records/fields.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { asText, type FieldMessage } from './field-control.ts';
import { InputComponent } from './input.component.ts';

/** A colour, typed as its hex code or picked with the device's own picker. */
@Component({
  selector: 'app-color-field',
  imports: [InputComponent, TranslatePipe],
  styleUrl: './read-value.scss',
  styles: `
    .pair {
      display: grid;
      grid-template-columns: minmax(0, 1fr) 48px;
      gap: 8px;
    }
    .swatch {
      display: inline-block;
      width: 20px;
      height: 20px;
      border: 1px solid var(--mat-sys-outline);
      border-radius: 4px;
      vertical-align: middle;
    }
    label.swatch {
      display: grid;
      place-items: center;
      position: relative;
      width: 48px;
      height: 48px;
      color: var(--muted-text-color);
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--accent-text-color);
      outline-offset: 2px;
    }
    input {
      position: absolute;
      width: 100%;
      height: 100%;
      opacity: 0;
      cursor: pointer;
    }
  `,
  template: `
    @let label = field().label() | translate;
    @if (field().locked()) {
      <dl>
        <dt>{{ label }}</dt>
        <dd>
          @if (color()) {
            <span class="swatch" [style.background]="color()"></span>
          }
          {{ text() || '–' }}
        </dd>
      </dl>
    } @else {
      <div class="pair">
        <app-input
          #control
          placeholder="#1a73e8"
          [label]="field().label()"
          [value]="text()"
          [maxlength]="9"
          [mandatory]="field().required()"
          (valueChange)="field().change($event.value.trim())"
        />
        <label class="swatch" [style.background]="color()">
          @if (!color()) {
            <i class="fas fa-eye-dropper" aria-hidden="true"></i>
          }
          <input
            #picker
            type="color"
            [value]="sixDigits()"
            [attr.aria-label]="'COLOR.PICK' | translate: { label }"
            (input)="field().change(picker.value)"
          />
        </label>
      </div>
    }
  `,
})
export class ColorFieldComponent extends BoundControl {
  /**
   * Undefined while the field is locked, because the text input is rendered only in the other
   * branch.
   */
  protected readonly input = viewChild(InputComponent);
  protected readonly text = computed(() => asText(this.field().value()));
  /**
   * Null for a text that isn't a colour, such as a half-typed code; the swatch then stays without
   * a background.
   */
  protected readonly color = computed(() => (isColor(this.text()) ? this.text() : null));
  /** The only form that the device's picker takes. */
  protected readonly sixDigits = computed(() => {
    // The picker needs some colour, so it starts from black when there is none.
    const color = this.color() ?? '#000';
    // A short code has each digit doubled, so #1af becomes #11aaff. From a longer one the first
    // seven characters are kept, which turns #1a73e880 into #1a73e8 without its opacity.
    return color.length === 4 ? color.replace(/\w/g, '$&$&') : color.slice(0, 7);
  });

  override isValid(): boolean {
    if (!super.isValid()) return false;
    // Reached only after the base check has passed. An empty text is no fault of the colour, and a
    // locked value isn't judged, since the person couldn't correct it.
    if (this.field().locked() || !this.text() || this.color()) return true;
    this.showMessage({ text: 'COLOR.INVALID' });
    return false;
  }
  override showMessage(message: FieldMessage): void {
    // The message appears at the text input, so that a wrong code is explained where it was typed.
    this.input()?.showMessage(message);
  }
}
