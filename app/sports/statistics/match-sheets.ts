import { computed, inject, linkedSignal, resource } from '@angular/core';
import { fullName } from '../../../domain/records/person.ts';
import { OF_ONE_MATCH, readFigure } from '../../../domain/sports/statistics/figure-values.ts';
import { byPlayer, type PlayerStats } from '../../../domain/sports/statistics/event-stats.ts';
import { categoriesOf, figuresOf, type StatCategory } from '../../../domain/sports/statistics/sport-figures.ts';
import {
  rowsToStore,
  sheetRows,
  withTyped,
  type Sheet,
  type SheetRow,
  type Typed,
} from '../../../domain/sports/statistics/stats-sheet.ts';
import { tournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { amountSample } from '../../core/amounts.ts';
import { InterruptedInput } from '../../core/navigation/interrupted-input.ts';
import { Collections } from '../../core/rest/collections.ts';
import { refuseOvertaken } from '../../framework/grid/overtaken-cells.ts';
import { EventStatsService } from './event-stats-service.ts';
import { shownRows, typedFigures } from './stats-columns.ts';

interface TypedFigures {
  readonly typed: Partial<Record<StatCategory, Typed>>;
  readonly read: Readonly<Record<string, readonly PlayerStats[]>>;
}

/** The entry of one match's statistics. What is typed is kept by category and player until it is stored. */
export class MatchSheets {
  readonly #service = inject(EventStatsService);
  readonly #matches = inject(Collections).of(tournamentEvent);
  readonly #interrupted = inject(InterruptedInput);
  readonly #eventId: () => number | undefined;

  constructor(eventId: () => number | undefined) {
    this.#eventId = eventId;
    this.#interrupted.watch(() => {
      const typed: TypedFigures = {
        typed: this.#typed(),
        read: { ...this.#left()?.read, ...Object.fromEntries(this.#read) },
      };
      return this.changed().length ? [this.#key(), typed] : undefined;
    });
  }
  readonly #key = () => `statistics of ${this.#eventId()}`;
  readonly #left = () => this.#interrupted.find<TypedFigures>(this.#key());

  readonly loaded = resource({
    params: () => this.#eventId(),
    loader: async ({ params: id }) => {
      const [match, sides] = await Promise.all([this.#matches.get(id), this.#service.getEventPartcipantsData(id)]);
      return { match, sides };
    },
  });
  readonly match = computed(() => (this.loaded.hasValue() ? this.loaded.value().match : undefined));
  readonly sides = computed(() => (this.loaded.hasValue() ? this.loaded.value().sides : []));
  /** The match decides, not the address: figures can't land in another sport. */
  readonly figures = computed(() => figuresOf(this.match()?.sport_id.sport_name));
  readonly categories = computed(() => categoriesOf(this.figures()?.sport));
  readonly selectedStatTab = linkedSignal(() => this.categories()[0] ?? '');

  readonly #typed = linkedSignal<unknown, Partial<Record<StatCategory, Typed>>>({
    source: () => this.#eventId(),
    computation: () => this.#left()?.typed ?? {},
  });
  /** What each category held when something was first typed in it. */
  readonly #read = new Map<string, readonly PlayerStats[]>();
  readonly changed = computed(() => this.categories().filter((one) => Object.keys(this.#typed()[one] ?? {}).length));

  /** The first one with a figure that can't be taken. */
  readonly faulty = computed(() =>
    this.categories().find((category) =>
      Object.values(this.#typed()[category] ?? {}).some((row) =>
        Object.entries(row!).some(
          ([field, value]) => readFigure(value!, field, amountSample(), OF_ONE_MATCH) === undefined,
        ),
      ),
    ),
  );

  /** A reply for a category that is no longer selected is dropped. */
  readonly eventStats = resource({
    params: () => this.figures() && ([this.figures()!, this.match()!._id, this.selectedStatTab()] as const),
    loader: async ({ params }) => (await this.#service.getEventStats(...params))?.tournament_event_stats ?? [],
  });
  readonly #untouched = computed((): Sheet | undefined =>
    this.eventStats.hasValue()
      ? {
          figures: this.figures()!,
          category: this.selectedStatTab(),
          stored: shownRows(this.eventStats.value()),
          typed: {},
        }
      : undefined,
  );
  /** Nothing until the category is read: zeros must not stand in for figures that are on their way. */
  readonly teams = computed(() => {
    const sheet = this.#untouched();
    if (!sheet) return undefined;
    const typed = this.#typed()[sheet.category] ?? {};
    return this.sides().map((side) => ({
      _id: side._id,
      teamDisplayName: side.participantDisplayName,
      rows: sheetRows(side, { ...sheet, typed }),
    }));
  });

  type({ key }: SheetRow, field: string, value: string): void {
    const sheet = this.#untouched();
    const before = sheet && byPlayer(this.sides().flatMap((side) => sheetRows(side, sheet))).get(key);
    if (!before) return;
    if (!this.changed().includes(sheet.category)) this.#read.set(sheet.category, sheet.stored);
    this.#typed.update((all) => ({
      ...all,
      [sheet.category]: withTyped(all[sheet.category] ?? {}, key, field, value, before.stats),
    }));
  }

  /** Stores each changed category. True when all of them were new. */
  async createRecord(): Promise<boolean> {
    const [figures, match] = [this.figures()!, this.match()!];
    // The server refuses figures of a player who has left the line-up meanwhile.
    const sides = await this.#service.getEventPartcipantsData(match._id);
    let isNew = true;
    for (const category of this.changed().length ? this.changed() : [this.selectedStatTab()]) {
      // Read again, so that what a colleague has stored meanwhile stays.
      const latest = await this.#service.getEventStats(figures, match._id, category);
      this.#refuseOvertaken(category, shownRows(latest?.tournament_event_stats ?? []));
      const sheet = {
        figures,
        category,
        stored: latest?.tournament_event_stats ?? [],
        typed: Object.fromEntries(
          Object.entries(this.#typed()[category] ?? {}).map(([key, stats]) => [key, typedFigures(stats)]),
        ),
      };
      const record = {
        enterprise: match.enterprise,
        tournament_id: match.tournament.tournament_id,
        tournament_event_id: match._id,
        sport_id: match.sport_id._id,
        ...(category && { event_stat_type: category }),
        tournament_event_stats: rowsToStore(sides, sheet),
      };
      await this.#service.saveEventStats(figures, record, latest);
      isNew &&= !latest;
    }
    this.#typed.set({});
    return isNew;
  }

  #refuseOvertaken(category: StatCategory, stored: readonly PlayerStats[]): void {
    const [typed = {}, read = this.#left()?.read[category] ?? []] = [this.#typed()[category], this.#read.get(category)];
    this.#read.set(category, stored);
    const figuresOf = (rows: readonly PlayerStats[]) =>
      new Map([...byPlayer(rows)].map(([key, { stats }]) => [key, stats]));
    refuseOvertaken(typed, figuresOf(read), figuresOf(stored), (key) => {
      const { user_profile_id: card } = byPlayer(stored).get(key)!;
      return typeof card === 'object' ? fullName(card) : '';
    });
  }
}
