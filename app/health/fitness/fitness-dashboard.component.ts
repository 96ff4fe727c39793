import { Component, computed, inject, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { trackViewNamesEnum } from '../../../domain/constants/track-views.ts';
import type { DayFigures, RecordedDays } from '../../../domain/health/recorded-days.ts';
import { durationText, type SleepSummary } from '../../../domain/health/sleep.ts';
import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { languageTag } from '../../../domain/admin/config/languages.ts';
import { Analytics } from '../../core/analytics.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { session } from '../../core/session/session.ts';
import { MyProfileService } from '../../core/users/my-profile-service.ts';
import { ChartCardComponent } from '../../framework/charts/chart-card.component.ts';
import { GaugeComponent, type GaugeRing } from '../../framework/charts/gauge.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { HealthService } from '../devices/health-service.ts';

const NONE = '- -';
const DAYS = 7;
const midnight = (daysAgo = 0) => {
  const today = new Date();
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() - daysAgo).getTime();
};
const numberOf = (value: number | string | undefined) => (value ? Number(value) : undefined);

/** The person's own day: steps, distance, calories and sleep, from the wristband or the phone's health store. */
@Component({
  selector: 'app-fitness-dashboard',
  imports: [
    AvatarComponent,
    ChartCardComponent,
    GaugeComponent,
    MatButtonModule,
    PageheaderComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './fitness-dashboard.component.html',
  styleUrl: './fitness-dashboard.component.scss',
})
export class FitnessDashboardComponent {
  readonly #devices = inject(HealthDeviceService);
  readonly #store = inject(HealthService);
  readonly #notices = inject(UiUtilsService);
  readonly #logger = inject(LoggerService);
  readonly #dates = inject(DatesService);
  readonly #userId = session.me;
  readonly #profiles = inject(MyProfileService);

  protected readonly titles = [{ key: 'FITNESS.PAGE', showSubMenuDisplayName: true }];
  protected readonly profile = resource({ loader: () => this.#getProfile() });
  protected readonly userTargetSteps = computed(() => this.profile.value()?.activity_goals?.steps);

  /** Other sensors measure the heart rate too, but count no steps. */
  readonly #hasBand = computed(() => this.#devices.deviceSupportsHR() && this.#devices.deviceSyncs());
  readonly #fromBand = computed((): DayFigures => {
    const { STEPS, DISTANCE, CALORIES } = this.#devices.healthTimeSeriesData();
    const today = new Date().setHours(0, 0, 0, 0);
    const newest = (series: typeof STEPS) => (series[0]!.time >= today ? numberOf(series[0]!.value) : undefined);
    return { steps: newest(STEPS), distance: newest(DISTANCE), calories: newest(CALORIES) };
  });
  readonly #fromStore = signal<DayFigures>({});
  readonly #sleep = signal<SleepSummary | undefined>(undefined);

  readonly #recorded = inject(Collections).of(wellnessTransaction);
  readonly #readings = resource({ loader: () => this.#getReadings() });
  readonly #starts = Array.from({ length: DAYS }, (_, day) => midnight(DAYS - 1 - day));
  readonly #days = computed((): readonly DayFigures[] => this.#readings.value()?.days ?? this.#starts.map(() => ({})));

  /** A computer measures nothing itself, but the person's phone or wristband may have recorded the day. */
  protected readonly figures = computed((): DayFigures =>
    this.#hasBand() ? this.#fromBand() : { ...this.#days().at(-1), ...this.#fromStore() },
  );
  protected readonly isLoading = computed(() => this.profile.isLoading() || this.#readings.isLoading());
  readonly #isReadingStore = signal(false);
  protected readonly lacksFigures = computed(
    () =>
      !this.#readings.isLoading() &&
      !this.#isReadingStore() &&
      Object.values(this.figures()).every((one) => one === undefined),
  );
  protected readonly rings = computed((): GaugeRing[] => [
    { id: 'slider', label: 'FITNESS.STEPS', value: this.figures().steps, max: 30_000, radius: 78, color: '#f97f06' },
    { id: 'slider2', label: 'FITNESS.DISTANCE', value: this.figures().distance, max: 6, radius: 100, color: '#e5b900' },
  ]);
  protected readonly week = computed(() => {
    const names = new Intl.DateTimeFormat(languageTag(session.language), {
      weekday: 'short',
    });
    return this.#days().map(({ steps = 0 }, day) => ({ label: names.format(this.#starts[day]), value: steps }));
  });
  protected readonly hasWeek = computed(() => this.week().some(({ value }) => value));
  /** The last ones of the week, with their times. */
  protected readonly measured = computed(() => {
    const latest = (kind: 'HR' | 'BPM') => {
      const reading = this.#readings.value()?.newest[kind];
      return {
        text: String(reading?.value ?? '--').replace(':', '/'),
        time: reading && this.#dates.dbTimezoneFormatWithHours(reading.captured_time),
      };
    };
    return [
      { label: 'FITNESS.HEART_RATE', icon: 'heart-pulse', ...latest('HR') },
      { label: 'FITNESS.BLOOD_PRESSURE', icon: 'gauge-high', ...latest('BPM') },
    ];
  });
  protected readonly nights = computed(() => {
    const sleep = this.#sleep();
    const text = (minutes?: number) => (minutes ? durationText(minutes) : NONE);
    return [
      { label: 'FITNESS.SOUND_SLEEP', icon: 'moon', text: text(sleep?.deep) },
      { label: 'FITNESS.LIGHT_SLEEP', icon: 'cloud-moon', text: text(sleep?.light) },
      { label: 'FITNESS.WAKE_UP', icon: 'sun', text: text(sleep?.awake) },
    ];
  });

  constructor() {
    inject(Analytics).trackView(trackViewNamesEnum.PEMRICK);
    if (this.#hasBand() || !this.#store.isSupported) return;
    this.#isReadingStore.set(true);
    void this.#readStore().finally(() => this.#isReadingStore.set(false));
  }

  async #readStore(): Promise<void> {
    try {
      await this.#store.requestAuthorization();
    } catch {
      return this.#notices.displayNotice('COMMON_VALIDATION_MESSAGES.VALID_DEVICE_CONNECTION', 5000);
    }
    const read = async <T>(operation: string, query: Promise<T | undefined>, keep: (value: T) => void) => {
      try {
        const value = await query;
        if (value !== undefined) keep(value);
      } catch (error) {
        this.#logger.setLoggerError('FitnessDashboardComponent', operation, error);
      }
    };
    const add = (name: keyof DayFigures) => (value: number | string) =>
      this.#fromStore.update((figures) => ({ ...figures, [name]: Number(value) }));
    await Promise.all([
      read('getSteps', this.#store.steps(), add('steps')),
      read('getDistance', this.#store.distance(), add('distance')),
      read('getCalories', this.#store.calories(), add('calories')),
      read('getSleep', this.#store.sleep(), (night) => this.#sleep.set(night)),
    ]);
  }

  async #getReadings(): Promise<RecordedDays | undefined> {
    try {
      const starts = this.#starts.map((start) => new Date(start).toISOString()).join();
      return await this.#recorded.special('days', [['starts', starts]], true);
    } catch (error) {
      this.#logger.setLoggerError('FitnessDashboardComponent', 'getReadings', error);
      return undefined;
    }
  }

  async #getProfile() {
    try {
      return await this.#profiles.get(this.#userId);
    } catch (error) {
      this.#logger.setLoggerError('FitnessDashboardComponent', 'getProfileImage', error);
      return undefined;
    }
  }
}
