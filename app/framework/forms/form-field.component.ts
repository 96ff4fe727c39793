/*
 * Connects one declared field with the form's values, in both directions. `FieldState` sits
 * between them: computed signals turn its value into what a control takes, such as a `Date`, a
 * number or an option id, and the handlers pass input back to it. The control stands in the
 * template or is loaded on demand, and `#control` hides that difference. An effect registers a
 * `Member` with the form store, through which the field is checked, focused and given messages. A
 * message goes to the control if that can show it, and otherwise below the field.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { ErrorStateMatcher } from '@angular/material/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { type DateValue, STANDARD_DATE_PATTERN } from '../../../domain/dates/date-text.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { CheckboxComponent } from '../controls/checkbox.component.ts';
import { DatepickerComponent } from '../controls/datepicker.component.ts';
import { DatetimePickerComponent } from '../controls/datetime-picker.component.ts';
import { DropdownMultiselectV2Component } from '../controls/dropdown-multiselect-v2.component.ts';
import { DropdownSearchComponent } from '../controls/dropdown-search.component.ts';
import { DropdownSingleselectComponent } from '../controls/dropdown-singleselect.component.ts';
import { amountSample } from '../../core/amounts.ts';
import { asText, type FieldMessage, isBlank, REQUIRED } from '../controls/field-control.ts';
import { FilePickerComponent } from '../controls/file-picker.component.ts';
import { InputnumberComponent } from '../controls/input-number.component.ts';
import { InputComponent } from '../controls/input.component.ts';
import { toleratesMissing } from '../controls/missing-values.ts';
import { optionOf, type OptionId } from '../controls/option.ts';
import { RadioGroupComponent } from '../controls/radio-group.component.ts';
import { TextareaComponent } from '../controls/textarea.component.ts';
import { ImageFieldComponent } from '../files/image-field.component.ts';
import { FieldTexts } from '../views/field-texts.ts';
import { ShownValueComponent } from '../views/shown-value.component.ts';
import { FieldState } from './field-state.ts';
import type { FormField, Values } from './form-field.ts';
import type { Checked, FormStore, Member } from './form-store.ts';
import { lazyComponent } from './lazy-component.ts';
import { lazyControlOf } from './lazy-controls.ts';
import { scrollToMessage } from './scroll-to-message.ts';

/** More of somebody else's text doesn't fit below a field. */
const LONGEST_VALUE = 120;

interface Control extends Checked, Pick<Member, 'sent'> {
  /** In words, what somebody else has made of the values at these paths below the field; empty when it is no clash. */
  othersTexts?(stored: unknown, at: readonly string[]): string;
}

/** The control that a field declares, bound to the form's values. */
@Component({
  selector: 'app-form-field',
  imports: [
    CheckboxComponent,
    DatepickerComponent,
    DatetimePickerComponent,
    DropdownMultiselectV2Component,
    DropdownSearchComponent,
    DropdownSingleselectComponent,
    FilePickerComponent,
    ImageFieldComponent,
    InputComponent,
    InputnumberComponent,
    RadioGroupComponent,
    ShownValueComponent,
    TextareaComponent,
    TranslatePipe,
  ],
  templateUrl: './form-field.component.html',
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    .fault {
      color: var(--danger-color);
    }
    .standing {
      padding: 4px 16px 0;
      font-size: 0.75rem;
    }
    :host([hidden]) {
      display: none;
    }
    /* In line with the framed fields beside it. */
    app-checkbox {
      display: grid;
      align-items: center;
      min-height: 48px;
    }
  `,
  providers: [{ provide: ErrorStateMatcher, useValue: toleratesMissing }],
  host: {
    '[hidden]': '!state.visible()',
    '[class.awaited]': 'isAwaited()',
    '(focusin)': 'state.retry()',
    '(click)': 'state.retry()',
  },
})
export class FormFieldComponent {
  readonly field = input.required<FormField>();
  readonly form = input.required<FormStore>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #dates = inject(DatesService);
  readonly #texts = inject(FieldTexts);
  readonly #translate = inject(TranslateService);
  readonly #injector = inject(Injector);
  protected readonly pattern = computed(() => this.form().follow(this.field().pattern) ?? '');
  /**
   * The field's own zone wins over that of the signed-in person. `#shown` and `changeMoment` both
   * go through it, so a moment is read and written on the same clock.
   */
  readonly #zoneName = computed(
    () => this.form().follow(this.field().zone) ?? this.#dates.getLoginUserTimeZoneDateFormat().timeZoneDescription,
  );
  readonly #zone = computed(() => this.#dates.getUTCMinuteAndSign(this.#zoneName()));
  protected readonly state = new FieldState(this.field, this.form);
  protected readonly amountPattern = amountSample();
  protected readonly control = viewChild<Control>('control');
  protected readonly place = viewChild('place', { read: ViewContainerRef });
  protected readonly lazyControl = computed(() => lazyControlOf(this.field().control));
  protected readonly lazy = lazyComponent<Control>(
    () => {
      // Both must be there before anything loads: `place` is a view query and has no value until
      // the template has rendered. `field` comes after the declared inputs, so these can't replace
      // the state.
      const [load, place] = [this.lazyControl(), this.place()];
      return load && place && { load, place, inputs: { ...this.field().inputs, field: this.state } };
    },
    (loading) => this.form().waitFor(loading),
  );

  /**
   * It will take more room than it does now, or show other fields. Once something is entered, nothing below it is hidden
   * anymore.
   */
  protected readonly isAwaited = computed(() => {
    // The order matters: a hidden field or a form with input is never awaited, and a lazy control
    // counts until it is there or has failed. For a lazy control, the checks on the next line are
    // not reached.
    if (!this.state.visible() || this.form().hasInput()) return false;
    if (this.lazyControl()) return !this.lazy.instance() && !this.lazy.failed();
    return this.state.lacksFirst() || (this.field().control === 'multi' && this.state.lacksNames());
  });

  protected readonly date = computed(() => this.#shown(this.state.value()));
  protected readonly first = computed(() => this.#shown(this.state.min()));
  protected readonly last = computed(() => this.#shown(this.state.max()));
  /**
   * The field's `check` comes first; the form's own faults are searched only when it finds
   * nothing. A missing required value is passed over here, so a fresh form doesn't open full of
   * messages.
   */
  protected readonly standingFault = computed((): FieldMessage | undefined => {
    const [{ name, check, checksAtOnce }, form] = [this.field(), this.form()];
    if (!checksAtOnce) return undefined;
    const text = form.follow(check);
    // What is still missing is told when the form is sent.
    return text
      ? { text }
      : form.faults(form.values()).find((fault) => fault.field === name && fault.text !== REQUIRED.text);
  });
  /** The control shows it in its own frame, unless it is locked or comes later. */
  readonly #standsIn = computed(() => (this.state.locked() ? undefined : this.control()));
  /**
   * Keeps a message from appearing twice: it is empty as soon as the control can show messages
   * itself. For a locked field `#standsIn` is undefined, so the message stands below.
   */
  protected readonly faultBelow = computed(() => (this.#standsIn()?.showMessage ? undefined : this.standingFault()));
  /** What was wrong, until the value changes. */
  protected readonly told = linkedSignal<unknown, FieldMessage | undefined>({
    source: this.state.value,
    // Runs again with each new value, which empties `told`; `#tell` sets it in between.
    computation: () => undefined,
  });
  /**
   * A locked text field whose spec has `texts` shows what `FieldTexts` makes of it; all others
   * show their plain value.
   */
  protected readonly text = computed(() => {
    const { spec } = this.field();
    const isOthers = spec?.kind === 'text' && !!spec.texts && this.state.locked();
    return isOthers ? this.#texts.of(this.field(), this.form()).text : asText(this.state.value());
  });
  /** As a text, the value would replace what is being typed: "-0" by "0", and "1.0" by "1". */
  protected readonly number = computed(() => {
    const value = this.state.value();
    return typeof value === 'number' ? value : this.text();
  });
  protected readonly inputType = computed(() => String(this.field().control));
  protected readonly chosen = computed(() => this.state.chosenIds()[0] ?? '');
  protected readonly subject = computed(() => asText(this.form().get(this.field().subject ?? '')));
  /** The file that the record came with, whatever the person has done since. */
  protected readonly storedFile = computed(() => {
    // Read for its dependency alone. The paths are read untracked, so picking another file doesn't
    // change the result, but a new load does. A folder "a/b" and a name "c.pdf" give the path
    // "a/b/c.pdf"; if either is empty or no text, both results are empty.
    this.form().loads();
    const { name: folderAt, fileName: nameAt = '' } = this.field();
    const [folder, name] = untracked(() => [folderAt, nameAt].map((path) => this.form().get(path)));
    return typeof folder === 'string' && folder && typeof name === 'string' && name
      ? { name, path: `${folder}/${name}` }
      : { name: '', path: '' };
  });

  constructor() {
    // Runs again when the form or the field changes. The function that `register` returns is the
    // cleanup, so the old entry goes before the new one comes. `untracked` keeps signals read
    // while registering from starting the effect again.
    effect((onCleanup) => {
      const [form, { name, clears, control }] = [this.form(), this.field()];
      const member: Member = {
        clears,
        isChoice: control === 'multi' || control === 'checks',
        isValid: () => this.#isValid(),
        focus: () => this.#focus(),
        label: this.state.label,
        required: this.state.required,
        tell: (message, at) => this.#tell(message, at),
        tellOther: (stored, at) => this.#tellOther(stored, at),
        chosen: this.state.chosen,
        // A locked field offers nothing, so no option can be picked for it from outside.
        offered: () => (this.state.locked() ? [] : this.state.options()),
        take: (option) => this.state.take(option),
        sent: () => this.#control()?.sent?.(),
      };
      onCleanup(untracked(() => form.register(name, member)));
    });
    // A value that has come from elsewhere clears the control's message when it is rendered.
    afterRenderEffect((onCleanup) => {
      const [fault, control] = [this.standingFault(), this.#standsIn()];
      if (!fault || !control?.showMessage) return;
      // Untracked, because a control may read its own signals while showing a message, and these
      // must not run the effect again.
      untracked(() => control.showMessage!(fault, ''));
      onCleanup(() => untracked(() => control.clearMessage?.()));
    });
  }

  protected bound(value: unknown): number | undefined {
    // `Number('')` and `Number(null)` are both 0, so without the test a missing limit would become
    // a limit of 0.
    return isBlank(value) ? undefined : Number(value);
  }
  protected changeNumber(text: string): void {
    // A lone "-" is the start of a negative number, and `Number('-')` is NaN. Typing "-5"
    // therefore gives null first and then -5.
    this.state.change(isBlank(text) || text === '-' ? null : Number(text));
  }
  protected choose(id: OptionId): void {
    this.state.take(optionOf(this.state.options(), id));
  }
  protected search(text: string, control: { hideLoader(): void }): void {
    this.state.search(text, () => control.hideLoader());
  }
  /** Days are kept as the midnight that begins them in UTC, and are the same day everywhere. */
  protected changeDay(day: Date | null): void {
    // `toISOString` writes UTC, so the day must already be a UTC midnight: a local midnight two
    // hours ahead of UTC would be stored as 22:00 of the day before. An emptied day becomes null.
    this.state.change(day?.toISOString() ?? null);
  }
  protected changeMoment(moment: Date | null): void {
    // The zone's offset is taken off here and put back by `#shown`. An empty result is stored as
    // null.
    this.state.change(
      this.#dates.convertUserTimeZoneDateToUTC(moment, this.#zone().utcMinutes, this.#zone().utcMinutesSign) || null,
    );
  }

  #control(): Control | undefined {
    // Undefined while a lazy control is still loading, so callers use `?.`.
    return this.control() ?? this.lazy.instance();
  }
  #isValid(): boolean {
    // A hidden field can't hold up the form, since nobody could correct it. A lazy control that
    // failed to load does, even if its value would pass.
    if (!this.state.visible()) return true;
    const control = this.#control();
    if (this.lazy.failed() || control?.isValid() === false) return false;
    // Validation has cleared the control's message.
    const standing = this.standingFault();
    // Must come after `control.isValid()`, or the message would be cleared again straight away.
    if (standing) this.#standsIn()?.showMessage?.(standing, '');
    const fault = this.form().follow(this.field().check);
    if (!fault) return true;
    // The standing message is already showing, so it isn't told a second time.
    if (standing) return false;
    // `#tell` returns false for a locked field or one without a control; the fault then goes to
    // the form as a whole, so that it isn't lost.
    if (!this.#tell({ text: fault })) this.form().error.set(fault);
    return false;
  }
  /** Where the control has no place for messages, this one stands below it. */
  #tell(message: FieldMessage, at = ''): boolean {
    const control = this.#control();
    if (!control || !this.state.visible() || this.state.locked()) return false;
    // A control can also refuse by returning false, for instance for a place `at` that it doesn't
    // have. Either way the message has been shown, hence true.
    if (!control.showMessage || control.showMessage(message, at) === false) this.told.set(message);
    return true;
  }
  #tellOther(stored: Values, at: readonly string[]): boolean {
    const words = this.#control()?.othersTexts?.(valueAt(stored, this.field().name), at);
    // Undefined means that the control has no words of its own, and the general text below is
    // used. An empty string means no clash: nothing is shown and the result is false.
    if (words !== undefined) return !!words && this.#tell({ text: words });
    const { text, isKey, isMarkup } = this.#texts.of(this.field(), {
      // The text is made from the stored values, while hooks still follow the form as it is now.
      values: () => stored,
      follow: (hook) => this.form().follow(hook),
    });
    const value = isKey ? (this.#translate.instant(text) as string) : text;
    const isLong = isMarkup || value.length > LONGEST_VALUE;
    // A text of 120 characters is quoted; one of 121, an empty one or markup gives the general
    // message instead.
    return this.#tell(value && !isLong ? { text: 'FORMS.CHANGED_TO', values: { value } } : { text: CHANGED_MEANWHILE });
  }
  #focus(): void {
    // Scrolling follows in any case, also when the control is missing or can't take the focus.
    this.#control()?.focus?.();
    scrollToMessage(this.#host, this.#injector);
  }

  /** The day, or the moment on the clock of the person's zone. */
  #shown(value: unknown): Date | undefined {
    const { control } = this.field();
    if (control !== 'date' && control !== 'datetime') return undefined;
    // A day is read without a zone, because shifting it could turn it into its neighbour. Only
    // moments are moved to the zone.
    if (control === 'date') return this.#dates.getDateObj(value as DateValue, STANDARD_DATE_PATTERN);
    return this.#dates.convertDateToUserTimeZone(
      value as DateValue,
      this.#zone().utcMinutes,
      this.#zone().utcMinutesSign,
    );
  }
}
