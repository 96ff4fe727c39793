import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import {
  type Figures,
  ONLY_NUMBERS,
  readFigure,
  shownFigure,
} from '../../../domain/sports/statistics/figure-values.ts';
import { goalsIn, type GoalSetting, type StatsField } from '../../../domain/sports/statistics/goal-setting.ts';
import { needsSigns, titleOf, type SportFigures } from '../../../domain/sports/statistics/sport-figures.ts';
import { amountSample } from '../../core/amounts.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { DropdownMultiselectV2Component } from '../../framework/controls/dropdown-multiselect-v2.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { StatsEntryRights } from './entry-rights.ts';
import { GoalSettingsService } from './goal-settings-service.ts';

export interface GoalSport {
  readonly ID: number;
  readonly NAME: string;
  readonly figures?: SportFigures;
  readonly statsList: readonly StatsField[];
  /** The athlete's own, and one for each coach who has set goals. */
  readonly records: readonly GoalSetting[];
}

type GoalOption = { ID: number; NAME: string; field: string; upperCase: string; title: string };

/** The goals in one sport. Of several records the last one is shown first. */
@Component({
  selector: 'app-sport-goals',
  imports: [
    DropdownMultiselectV2Component,
    MatButtonModule,
    MatButtonToggleModule,
    MatFormFieldModule,
    MatInputModule,
    TranslatePipe,
  ],
  templateUrl: './sport-goals.component.html',
  styleUrl: './sport-goals.component.scss',
})
export class SportGoalsComponent {
  readonly #service = inject(GoalSettingsService);
  readonly #texts = inject(TranslateService);
  readonly #rights = inject(RightsService);
  readonly #keepers = inject(StatsEntryRights);

  readonly sport = input.required<GoalSport>();
  readonly athlete = input.required<Pick<UserProfile, '_id' | 'enterprise'>>();
  readonly coachId = input<number>();

  protected readonly form = new FormStore();
  protected readonly needsSigns = needsSigns;
  protected readonly isEditEnabled = signal(false);
  protected readonly mayEdit = computed(
    () => this.#rights.can('GOAL_SETTINGS', 'EDIT') && (!this.coachId() || this.#keepers.maySetGoals(this.sport().ID)),
  );

  protected readonly records = linkedSignal(() => this.sport().records);
  protected readonly editRecordId = linkedSignal(() => this.sport().records.at(-1)?._id);
  protected readonly record = computed(() => this.records().find(({ _id }) => _id === this.editRecordId()));
  readonly #sample = amountSample();
  readonly #stored = computed((): Figures => {
    const goals = Object.entries(goalsIn(this.record(), this.sport().statsList));
    return Object.fromEntries(goals.map(([field, goal]) => [field, shownFigure(goal, this.#sample)]));
  });
  /** Keeps the value of a field that is unselected, in case it is selected again. */
  protected readonly values = linkedSignal<Figures>(this.#stored);

  protected readonly options = computed(() => {
    const { statsList, figures } = this.sport();
    return statsList.map(({ ID, NAME: field, upperCase }) => {
      const title = this.#texts.instant(titleOf(figures!.texts, field)) as string;
      return { ID, NAME: `${title} (${upperCase})`, field, upperCase, title };
    });
  });
  readonly #storedFields = computed(() => this.options().filter(({ field }) => field in this.#stored()));
  protected readonly selectedStatsFieldsList = linkedSignal<readonly GoalOption[]>(this.#storedFields);

  constructor() {
    inject(UnsavedInput).watch(
      () => this.values() !== this.#stored() || this.selectedStatsFieldsList() !== this.#storedFields(),
    );
  }

  protected select(fields: readonly GoalOption[]): void {
    this.selectedStatsFieldsList.set(fields);
    this.values.update((values) => ({
      ...values,
      ...Object.fromEntries(fields.map(({ field }) => [field, values[field] ?? ''])),
    }));
    this.form.error.set('');
  }
  protected changeInputFieldValue(value: string, field: string): void {
    this.values.update((values) => ({ ...values, [field]: value }));
  }
  protected cancel(): void {
    this.isEditEnabled.set(false);
    this.values.set(this.#stored());
    this.selectedStatsFieldsList.set(this.#storedFields());
    this.form.error.set('');
  }

  protected createUpdateRecord(submitted: Event): Promise<boolean> {
    submitted.preventDefault();
    const id = this.editRecordId();
    const stats_values = Object.entries(this.values())
      .filter(([name]) => this.selectedStatsFieldsList().some(({ field }) => field === name))
      .map(([name, value]) => ({ [name]: readFigure(value ?? '', name, this.#sample) }));
    return this.form.submit({
      rules: [
        () => (stats_values.length ? undefined : 'COMMON_PAGE_TITLES.NO_STATS_ARE_SELECTED'),
        () => (stats_values.flatMap((goal) => Object.values(goal)).includes(undefined) ? ONLY_NUMBERS : undefined),
      ],
      send: () => {
        const { _id: athlete_id, enterprise } = this.athlete();
        const ids = { sport_id: this.sport().ID, athlete_id };
        const body = { enterprise, ...ids, stats_values: stats_values as Figures[], coach_id: this.coachId() };
        return id ? this.#service.Update(body, id) : this.#service.Create(body);
      },
      toast: `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${id ? 'EDIT' : 'CREATE'}`,
      log: ['SportGoalsComponent', 'createUpdateRecord'],
      exit: (saved) => {
        this.records.update((records) => (id ? records.map((one) => (one._id === id ? saved : one)) : [saved]));
        this.editRecordId.set(saved._id);
        this.cancel();
      },
    });
  }
}
