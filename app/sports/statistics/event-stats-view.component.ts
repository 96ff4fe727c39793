import { booleanAttribute, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { figuresOf, type StatCategory } from '../../../domain/sports/statistics/sport-figures.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { StatsEntry } from './event-stats-service.ts';
import { TeamStatsComponent } from './team-stats.component.ts';

/** One section for each team in a match. A section reads its figures when it opens, and again at every click. */
@Component({
  selector: 'app-event-stats-view',
  imports: [TeamStatsComponent],
  template: `
    @if (figures(); as figures) {
      @for (entry of data(); track entry._id) {
        @let title = (showEventName() ? entry.iot_event.iot_event_name : entry.participantDisplayName) ?? '';
        <details [open]="open().includes(entry._id)">
          <summary (click)="toggle($event, entry)">
            {{ title }}
            @if (showEventName() && entry.start_datetime) {
              <small>{{ dates.convertDateToUserFormat(entry.start_datetime) }}</small>
            }
          </summary>
          @if (open().includes(entry._id)) {
            <app-team-stats
              #team
              [entry]="entry"
              [figures]="figures"
              [category]="figures.categories[''] ? '' : selectedTab()"
              [label]="title"
              [profileId]="pageName() === 'playerview' ? profileId() : undefined"
              (click)="team.getTeamStatsData()"
            />
          }
        </details>
      }
    }
  `,
  styleUrl: './statistics.scss',
})
export class EventStatsViewComponent {
  protected readonly dates = inject(DatesService);

  readonly data = input.required<readonly StatsEntry[]>();
  readonly sportName = input.required<string>();
  readonly selectedTab = input<StatCategory>('');
  readonly showEventName = input(false, { transform: booleanAttribute });
  /** With "playerview", each section shows the row of `profileId` alone. */
  readonly pageName = input<string>();
  readonly profileId = input<number>();
  /** Whether several sections may be open at once. */
  readonly multiple = input(true);

  protected readonly figures = computed(() => figuresOf(this.sportName()));
  /** Entries that are appended start closed, and leave the others as they are. */
  readonly #first = computed(() => this.data()[0]?._id);
  protected readonly open = linkedSignal(() => [this.#first()]);

  protected toggle(click: Event, { _id }: StatsEntry): void {
    click.preventDefault();
    this.open.update((open) =>
      open.includes(_id) ? open.filter((id) => id !== _id) : [...(this.multiple() ? open : []), _id],
    );
  }
}
