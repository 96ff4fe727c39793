import {
  afterNextRender,
  Component,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { Calendar } from 'fullcalendar';
import dayGrid from 'fullcalendar/daygrid';
import interaction from 'fullcalendar/interaction';
import spanish from 'fullcalendar/locales/es';
import hindi from 'fullcalendar/locales/hi';
import theme from 'fullcalendar/themes/classic';
import { offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Screen } from '../../core/screen.ts';
import { telugu } from './telugu-calendar.ts';
import { onOwnClock, periodOf, placeOf, type CalendarEntry } from './calendar-entry.ts';

const TONES = {
  pending: {
    color: 'color-mix(in srgb, var(--accent-color) 18%, var(--surface-color))',
    contrastColor: 'var(--body-text-color)',
  },
  fault: {
    color: 'color-mix(in srgb, var(--body-text-color) 8%, var(--surface-color))',
    contrastColor: 'var(--danger-color)',
  },
};

/** A month with its entries, in the person's time zone and language. Load it with `@defer`: the library is large. */
@Component({
  selector: 'app-month-calendar',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    <header>
      <h2 aria-live="polite">{{ title() }}</h2>
      <button matButton type="button" (click)="calendar()?.today()">{{ 'CALENDAR.TODAY' | translate }}</button>
      <button
        matIconButton
        type="button"
        [attr.aria-label]="'CALENDAR.PREVIOUS_MONTH' | translate"
        (click)="calendar()?.prev()"
      >
        <i class="fas fa-chevron-left" aria-hidden="true"></i>
      </button>
      <button
        matIconButton
        type="button"
        [attr.aria-label]="'CALENDAR.NEXT_MONTH' | translate"
        (click)="calendar()?.next()"
      >
        <i class="fas fa-chevron-right" aria-hidden="true"></i>
      </button>
    </header>
    <div class="month" [class.has-days]="hasDays()" [attr.aria-busy]="isLoading()"><div #month></div></div>
  `,
  styleUrl: './month-calendar.component.scss',
  // The library makes its own elements.
  encapsulation: ViewEncapsulation.None,
})
export class MonthCalendarComponent {
  readonly entries = input.required<readonly CalendarEntry[]>();
  readonly isLoading = input(false);
  /** A day can be chosen. */
  readonly hasDays = input(false);
  /** At the start, and for each other month. */
  readonly periodShown = output<{ from: string; to: string }>();
  /** As "2027-03-01". */
  readonly dayChosen = output<string>();
  readonly entryChosen = output<number>();

  protected readonly month = viewChild.required<ElementRef<HTMLElement>>('month');
  protected readonly calendar = signal<Calendar | undefined>(undefined);
  protected readonly title = signal('');
  readonly #screen = inject(Screen);
  readonly #offset = offsetMinutes(
    offsetText(inject(DatesService).getLoginUserTimeZoneDateFormat().timeZoneDescription),
  );

  constructor() {
    afterNextRender(() => this.calendar.set(this.#render()));
    effect(() => {
      const events = this.entries().map((entry) => ({
        id: String(entry.id),
        title: entry.title,
        allDay: entry.isAllDay,
        ...(entry.tone && TONES[entry.tone]),
        ...placeOf(entry, this.#offset),
      }));
      this.calendar()?.setOption('events', events);
    });
    inject(DestroyRef).onDestroy(() => this.calendar()?.destroy());
  }

  #render(): Calendar {
    const choose = (day: Date) => this.dayChosen.emit(day.toISOString().slice(0, 10));
    const calendar = new Calendar(this.month().nativeElement, {
      plugins: [theme, dayGrid, interaction],
      initialView: 'dayGridMonth',
      headerToolbar: false,
      height: 'auto',
      // A whole month fits a wide window.
      aspectRatio: this.#screen.phoneWindow() ? 1 : 2.2,
      fixedWeekCount: false,
      dayMaxEvents: 4,
      eventInteractive: true,
      popoverClass: 'month-popover',
      eventTimeFormat: { hour: '2-digit', minute: '2-digit', hour12: false },
      timeZone: 'UTC',
      now: () => onOwnClock(Date.now(), this.#offset),
      locales: [spanish, hindi, telugu],
      locale: document.documentElement.lang || 'en',
      // In every language, as in the date pickers.
      firstDay: 0,
      // As links, the days can be reached by keyboard.
      navLinks: this.hasDays(),
      navLinkDayClick: choose,
      dateClick: ({ date }) => choose(date),
      eventClick: ({ event }) => this.entryChosen.emit(Number(event.id)),
      datesSet: ({ start, end, view }) => {
        this.title.set(view.title);
        this.periodShown.emit(periodOf(start, end, this.#offset));
      },
    });
    calendar.render();
    return calendar;
  }
}
