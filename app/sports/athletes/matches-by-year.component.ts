import { Component, computed, inject, input, signal } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { DropdownSingleselectComponent } from '../../framework/controls/dropdown-singleselect.component.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { cancelMatch, viewMatch } from '../tournaments/tournament-event-actions.ts';
import { tournamentEvents } from '../tournaments/tournament-events.ts';

const MINUTE = 60_000;
const MATCH_HOURS = 2;

/** A start, and the end of a match of the usual length. Needs an injection context. */
function displayDateFormatter(date: string): { startDate: string; endDate: string } {
  const dates = inject(DatesService);
  const end = dates.addHoursToDate(date, MATCH_HOURS);
  return { startDate: dates.dbTimezoneFormatWithHours(date), endDate: dates.dbTimezoneFormatWithHours(end) };
}

/** A team's schedule gives every match the usual length, whatever its own end. */
const scheduleCells = {
  start_datetime: ({ start_datetime }: TournamentEvent) => displayDateFormatter(start_datetime).startDate,
  end_datetime: ({ start_datetime }: TournamentEvent) => displayDateFormatter(start_datetime).endDate,
};

const matchesOn = (page: PageKind) =>
  mount(tournamentEvents, {
    base: tournamentEvents.base,
    create: undefined,
    actions: {
      VIEW: { ...viewMatch, right: [page, 'VIEW'] },
      ...(page === 'TEAM' && {
        CANCELLED: { ...cancelMatch, only: 'table', declined: undefined, after: 'stay' },
      }),
    },
    list: {
      tabs: undefined,
      tiles: undefined,
      empty: 'STAR_PAGES.NO_MATCHES',
      cells: { ...tournamentEvents.list!.cells, ...(page === 'TEAM' && scheduleCells) },
    },
  });

/** The matches of a sport, a team or a person, a year at a time. */
@Component({
  selector: 'app-matches-by-year',
  imports: [DropdownSingleselectComponent, RecordListComponent],
  template: `
    <app-dropdown-singleselect
      label="STAR_PAGES.YEAR"
      [options]="yearsObj"
      [defaultValue]="selectedYear()"
      (valueChange)="selectedYear.set(+$event.value)"
    />
    <app-record-list [kind]="matches()" [query]="asked()" [toolbar]="false" />
  `,
  styles: `
    app-dropdown-singleselect {
      display: block;
      width: 160px;
      margin-bottom: 12px;
    }
    @media (max-width: 767px) {
      /* Its edges lie on those of the card around it. */
      app-record-list {
        --surface-radius: 0;
        margin: 0 -17px -17px;
      }
    }
  `,
})
export class MatchesByYearComponent {
  /** The page whose VIEW right opens a match. */
  readonly page = input.required<PageKind>();
  readonly query = input.required<readonly QueryPart[]>();
  readonly #dates = inject(DatesService);

  protected readonly matches = computed(() => matchesOn(this.page()));
  protected readonly yearsObj = this.#dates.getYearsObj();
  /** 0 stands for all years. */
  protected readonly selectedYear = signal(new Date(Date.now() + this.#dates.ownOffset() * MINUTE).getUTCFullYear());
  protected readonly asked = computed((): readonly QueryPart[] => {
    const year = this.selectedYear();
    if (!year) return this.query();
    return [...this.query(), ['period_from', this.#startOf(year)], ['period_to', this.#startOf(year + 1)]];
  });

  #startOf(year: number): string {
    return new Date(Date.UTC(year, 0) - this.#dates.ownOffset() * MINUTE).toISOString();
  }
}
