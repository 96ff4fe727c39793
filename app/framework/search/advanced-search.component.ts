import { Component, computed, effect, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { AdvancedSearchConfig } from '../../../domain/admin/config/module-settings.ts';
import { dateFormatsEnum } from '../../../domain/constants/vocabulary.ts';
import { later, showDate } from '../../../domain/dates/date-text.ts';
import {
  ConfigurationService,
  type LookupOption,
  type PublishedPage,
} from '../../core/configuration/configuration-service.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { CheckboxComponent } from '../controls/checkbox.component.ts';
import { DatepickerComponent } from '../controls/datepicker.component.ts';
import { DatetimePickerComponent } from '../controls/datetime-picker.component.ts';
import { DropdownMultiselectV2Component } from '../controls/dropdown-multiselect-v2.component.ts';
import { DropdownSearchComponent } from '../controls/dropdown-search.component.ts';
import { DropdownSingleselectComponent } from '../controls/dropdown-singleselect.component.ts';
import { InputComponent } from '../controls/input.component.ts';
import type { Option, OptionId } from '../controls/option.ts';
import { type FieldLabels, labelOf } from './field-labels.ts';
import { filterFault, rangeOf, withBound, withMember, type AdvancedSearchFilter, type Bound } from './search-filter.ts';
import { SearchOptions } from './search-options.ts';

interface FieldOptions {
  /** All options that were read for the field. */
  readonly list: readonly Option[];
  /** Those that are shown. */
  readonly searchList: readonly Option[];
}

const END_HOURS = 120;
const BOUNDS: readonly Bound[] = ['start', 'end'];
const NOT_LOADED = 'COMMON_FIELDS.NOT_LOADED';

/** Asks for the fields that the enterprise has chosen for a page's search, and hands on one filter. */
@Component({
  selector: 'app-advanced-search',
  imports: [
    CheckboxComponent,
    DatepickerComponent,
    DatetimePickerComponent,
    DropdownMultiselectV2Component,
    DropdownSearchComponent,
    DropdownSingleselectComponent,
    InputComponent,
    MatButtonModule,
    TranslatePipe,
  ],
  templateUrl: './advanced-search.component.html',
  styleUrl: './advanced-search.component.scss',
})
export class AdvancedSearchComponent {
  /** The settings of the page whose list is searched. */
  readonly page = input<PublishedPage>();
  readonly labels = input<FieldLabels>({});
  /** What the list is narrowed to already. */
  readonly filter = input<AdvancedSearchFilter>({});
  readonly advancedSearchEmitObj = output<AdvancedSearchFilter>();
  readonly closed = output<void>();

  readonly #options = inject(SearchOptions);
  readonly #dates = inject(DatesService);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);
  readonly #texts = inject(TranslateService);
  readonly #turns = new Map<string, number>();
  readonly #person = this.#dates.getLoginUserTimeZoneDateFormat();

  protected readonly bounds = BOUNDS;
  protected readonly dateFormat = this.#person.dateFormat;
  protected readonly asked = linkedSignal(() => this.filter());
  protected readonly error = signal('');
  protected readonly choices = signal<Readonly<Record<string, FieldOptions | undefined>>>({});
  /** What stands in place of a field's options until they are there. */
  protected readonly notes = signal<Readonly<Record<string, string>>>({});
  protected readonly zones = signal<readonly LookupOption[]>([]);
  protected readonly zone = signal({
    id: this.#person.timeZoneID as OptionId,
    ...this.#dates.getUTCMinuteAndSign(this.#person.timeZoneDescription),
  });
  protected readonly fields = computed(() => {
    const all = (this.page()?.advanced_search_configurations ?? []) as AdvancedSearchConfig[];
    const hasText = (key: string) => this.#texts.instant(key) !== key;
    return all
      .filter((field) => field.is_enabled !== false)
      .map((field) => ({ ...field, label: labelOf(field, this.labels(), hasText) }))
      .sort((a, b) => a.display_sequence - b.display_sequence);
  });

  constructor() {
    effect(() => {
      const fields = this.fields();
      untracked(() => {
        for (const field of fields) if (field.url) void this.#read(field);
        if (fields.some((field) => field.is_time)) void this.#readZones();
      });
    });
  }

  protected change({ field }: AdvancedSearchConfig, value: unknown): void {
    this.error.set('');
    this.asked.update((filter) => withMember(filter, field, value));
    this.#renewDependents(field);
  }
  protected choose(field: AdvancedSearchConfig, id: OptionId | undefined): void {
    const number = Number.parseInt(String(id), 10);
    this.change(field, Number.isNaN(number) ? id : number);
  }
  protected chooseSeveral(field: AdvancedSearchConfig, options: readonly Option[]): void {
    this.change(
      field,
      options.map(({ ID }) => ID),
    );
  }

  /** Reads the options again that could not be read before. */
  protected retry(field: AdvancedSearchConfig): void {
    if (this.notes()[field.field] === NOT_LOADED) void this.#read(field);
  }

  protected async findOptions(field: AdvancedSearchConfig, text: string): Promise<void> {
    await this.#take(field, 'getSearchFilterDataList', async () => {
      // This drops the reply to a first read that is still under way.
      const list = this.choices()[field.field]?.list ?? (await this.#options.all(field, this.asked()));
      const searchList = await this.#options.matching(field, this.asked(), list, text);
      return { list, searchList };
    });
  }

  protected boundOf({ field }: AdvancedSearchConfig, bound: Bound): Date | string | undefined {
    return rangeOf(this.asked(), field)?.[`${bound}_date_value`];
  }
  protected changeBound(field: AdvancedSearchConfig, bound: Bound, value: Date | null): void {
    this.error.set('');
    const picked = value
      ? field.is_time
        ? this.#moment(value)
        : { value, utc: this.#dates.getUTCDateObj(value) }
      : undefined;
    this.asked.update((filter) => withBound(filter, field, bound, picked));
  }

  /** Times picked in the previous zone are reset to now. */
  protected changeTimeZone(option: LookupOption | undefined): void {
    if (!option) return;
    const zone = { id: option.ID, ...this.#dates.getUTCMinuteAndSign(option.description ?? '') };
    this.zone.set(zone);
    const now = this.#dates.convertDateToUserTimeZone(new Date(), zone.utcMinutes, zone.utcMinutesSign);
    const starts = { start: now, end: later(now, END_HOURS, 'hour') };
    for (const field of this.fields().filter(({ is_time }) => is_time))
      for (const bound of BOUNDS) if (this.boundOf(field, bound)) this.changeBound(field, bound, starts[bound]);
  }

  protected submit(): void {
    this.error.set(filterFault(this.asked()));
    if (this.error()) return;
    this.advancedSearchEmitObj.emit(this.asked());
    this.closed.emit();
  }
  /** Empties the fields, and shows the whole list again if it was narrowed. */
  protected clearAdvancedSearch(): void {
    this.error.set('');
    this.asked.set({});
    if (Object.keys(this.filter()).length) this.advancedSearchEmitObj.emit({});
  }

  #moment(value: Date) {
    const { utcMinutes, utcMinutesSign } = this.zone();
    return {
      value: showDate(value, `${this.dateFormat} ${dateFormatsEnum.HOURS_MINS}`),
      utc: this.#dates.convertUserTimeZoneDateToUTC(value, utcMinutes, utcMinutesSign),
    };
  }

  /** A choice that was made for another parent is dropped with its options. */
  #renewDependents(parent: string): void {
    for (const field of this.fields().filter(({ parent_field }) => parent_field === parent)) {
      if (field.field in this.asked()) this.change(field, undefined);
      this.choices.update((choices) => ({ ...choices, [field.field]: undefined }));
      void this.#read(field);
    }
  }

  async #read(field: AdvancedSearchConfig): Promise<void> {
    await this.#take(field, 'getFieldDataList', async () => {
      const list = await this.#options.all(field, this.asked());
      return { list, searchList: list };
    });
  }
  /** Ignores replies to earlier requests. */
  async #take({ field }: AdvancedSearchConfig, operation: string, read: () => Promise<FieldOptions>): Promise<void> {
    const turn = (this.#turns.get(field) ?? 0) + 1;
    this.#turns.set(field, turn);
    const note = (text: string) => this.notes.update((notes) => ({ ...notes, [field]: text }));
    note('COMMON_FIELDS.SEARCHING');
    try {
      const options = await read();
      if (this.#turns.get(field) !== turn) return;
      this.choices.update((choices) => ({ ...choices, [field]: options }));
      note('');
    } catch (error) {
      this.#logger.setLoggerError('AdvancedSearchComponent', operation, error);
      if (this.#turns.get(field) === turn) note(NOT_LOADED);
    }
  }
  async #readZones(): Promise<void> {
    const zones = await this.#configuration.lookupOptions('TIME_ZONES');
    this.zones.set(zones.map((zone) => ({ ...zone, NAME: `${zone.NAME} - ${zone.description}` })));
  }
}
