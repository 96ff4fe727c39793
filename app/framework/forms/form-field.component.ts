import { Component, computed, effect, inject, Injector, input, runInInjectionContext, signal, untracked, viewChild } from '@angular/core';
import { type DateValue, STANDARD_DATE_PATTERN } from '../../../domain/dates/date-text.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { CheckboxComponent } from '../controls/checkbox.component.ts';
import { DatepickerComponent } from '../controls/datepicker.component.ts';
import { DatetimePickerComponent } from '../controls/datetime-picker.component.ts';
import { DropdownMultiselectV2Component } from '../controls/dropdown-multiselect-v2.component.ts';
import { DropdownSearchComponent } from '../controls/dropdown-search.component.ts';
import { DropdownSingleselectComponent } from '../controls/dropdown-singleselect.component.ts';
import { asText, type FieldControl, isBlank } from '../controls/field-control.ts';
import { FilePickerComponent } from '../controls/file-picker.component.ts';
import { InputnumberComponent } from '../controls/input-number.component.ts';
import { InputComponent } from '../controls/input.component.ts';
import { optionOf, type Option, type OptionId } from '../controls/option.ts';
import { RadioGroupComponent } from '../controls/radio-group.component.ts';
import { TextareaComponent } from '../controls/textarea.component.ts';
import { ImageFieldComponent } from '../files/image-field.component.ts';
import { fieldOptions } from './field-options.ts';
import { follow, type Following, type FormField, type Options } from './form-field.ts';
import type { FormStore } from './form-store.ts';
import { storedChoice, storedChoices, storedId, storedName } from './stored-choice.ts';

const TYPING_MS = 300;

/** The control that a field declares, bound to the form's values. */
@Component({
  selector: 'app-form-field',
  imports: [
    CheckboxComponent, DatepickerComponent, DatetimePickerComponent, DropdownMultiselectV2Component, DropdownSearchComponent,
    DropdownSingleselectComponent, FilePickerComponent, ImageFieldComponent, InputComponent, InputnumberComponent, RadioGroupComponent,
    TextareaComponent,
  ],
  templateUrl: './form-field.component.html',
  styles: `
    :host { display: block; min-width: 0; }
    :host([hidden]) { display: none; }
    /* In line with the framed fields beside it. */
    app-checkbox { display: grid; align-items: center; min-height: 48px; }
  `,
  host: { '[hidden]': '!visible()' },
})
export class FormFieldComponent {
  readonly field = input.required<FormField>();
  readonly form = input.required<FormStore>();

  readonly #injector = inject(Injector);
  readonly #logger = inject(LoggerService);
  readonly #names = inject(LookupNames);
  readonly #dates = inject(DatesService);
  readonly #zone = this.#dates.getUTCMinuteAndSign(this.#dates.getLoginUserTimeZoneDateFormat().timeZoneDescription);
  protected readonly control = viewChild<FieldControl<unknown>>('control');
  readonly #found = signal<Options>([]);
  #typing?: ReturnType<typeof setTimeout>;

  protected readonly visible = computed(() => this.field().when?.(this.form().values()) ?? true);
  protected readonly locked = computed(() => this.#following(this.field().locked) ?? false);
  protected readonly required = computed(() => this.#following(this.field().required) ?? false);
  protected readonly least = computed(() => this.#following(this.field().min));
  protected readonly most = computed(() => this.#following(this.field().max));
  protected readonly value = computed(() => this.form().get(this.field().name));
  protected readonly date = computed(() => this.#shown(this.value()));
  protected readonly first = computed(() => this.#shown(this.least()));
  protected readonly last = computed(() => this.#shown(this.most()));
  protected readonly text = computed(() => asText(this.value()));
  protected readonly chosen = computed(() => storedId(this.value()) ?? '');
  protected readonly chosenMany = computed(() => {
    const value = this.value();
    return (Array.isArray(value) ? value : []).map(storedId).filter((id) => id !== undefined);
  });
  protected readonly subject = computed(() => asText(this.form().get(this.field().subject ?? '')));
  /** The file that the record came with, whatever the person has done since. */
  protected readonly storedFile = computed(() => {
    this.form().loads();
    const { name: folderAt, fileName: nameAt = '' } = this.field();
    const [folder, name] = untracked(() => [folderAt, nameAt].map((path) => this.form().get(path)));
    return typeof folder === 'string' && folder && typeof name === 'string' && name ? { name, path: `${folder}/${name}` } : { name: '', path: '' };
  });
  readonly #offered = fieldOptions(this.field, this.form);
  /** What is stored can be seen, even when its option is gone, not there yet, or was found by an earlier search. */
  protected readonly options = computed(() => {
    const offered = [...this.#offered(), ...this.#found().filter(({ ID }) => !optionOf(this.#offered(), ID))];
    const stored = [this.value()].flat().map((value) => this.#storedOption(value));
    return [...offered, ...stored.filter((option) => option !== undefined && !optionOf(offered, option.ID))] as Options;
  });

  constructor() {
    effect((onCleanup) => {
      const control = this.control();
      const { name } = this.field();
      if (control) onCleanup(this.form().register(name, control));
    });
    effect(() => {
      const options = this.#offered();
      this.form().loads();
      untracked(() => this.#pick(options));
    });
  }

  protected bound(value: unknown): number | undefined {
    return isBlank(value) ? undefined : Number(value);
  }

  /** A change by the person. */
  protected change(value: unknown): void {
    const { name, clears = [], changed } = this.field();
    this.form().set(name, value);
    for (const other of clears) this.form().set(other, null);
    changed?.(this.form());
  }
  protected changeNumber(text: string): void {
    this.change(isBlank(text) ? null : Number(text));
  }
  protected choose(id: OptionId): void {
    this.take(optionOf(this.options(), id));
  }
  protected take(option: Option | undefined): void {
    this.change(option ? storedChoice(option, this.field().store) : null);
  }
  protected takeMany(options: Options): void {
    this.change(storedChoices(options, this.value(), this.field().store));
  }

  protected search(text: string, control: { hideLoader(): void }): void {
    const { find } = this.field();
    clearTimeout(this.#typing);
    if (!find) return control.hideLoader();
    const typing = setTimeout(async () => {
      try {
        const found = await runInInjectionContext(this.#injector, () => find(text, this.form().values()));
        // An answer to an earlier text may come last.
        if (this.#typing === typing) this.#found.set(found);
      } catch (error) {
        this.#logger.setLoggerError('form-field', this.field().name, error);
      } finally {
        control.hideLoader();
      }
    }, TYPING_MS);
    this.#typing = typing;
  }

  /** The day, or the moment on the clock of the person's zone. */
  #shown(value: unknown): Date | undefined {
    const { control } = this.field();
    if (control !== 'date' && control !== 'datetime') return undefined;
    if (control === 'date') return this.#dates.getDateObj(value as DateValue, STANDARD_DATE_PATTERN);
    return this.#dates.convertDateToUserTimeZone(value as DateValue, this.#zone.utcMinutes, this.#zone.utcMinutesSign);
  }
  /** Days are kept as the midnight that begins them in UTC, and are the same day everywhere. */
  protected changeDay(day: Date | null): void {
    this.change(day?.toISOString() ?? null);
  }
  protected changeMoment(moment: Date | null): void {
    this.change(this.#dates.convertUserTimeZoneDateToUTC(moment, this.#zone.utcMinutes, this.#zone.utcMinutesSign) || null);
  }

  #following<T>(value: Following<T> | undefined): T | undefined {
    return follow(value, this.form().values());
  }
  #pick(options: Options): void {
    const { name, pick, store } = this.field();
    const option = pick === undefined ? undefined : options[pick];
    if (option && isBlank(this.form().get(name))) this.form().set(name, storedChoice(option, store));
  }
  #storedOption(value: unknown): Option | undefined {
    const ID = storedId(value);
    const NAME = this.#names.lookupLanguageTranslations((value as Partial<LookupRef> | null)?.lookup_id) || storedName(value);
    return ID !== undefined && NAME ? { ...(value as object), ID, NAME } : undefined;
  }
}
