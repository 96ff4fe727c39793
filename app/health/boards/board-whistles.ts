import { inject, Injectable } from '@angular/core';
import { fanMetricPointsEnum as points } from '../../../domain/constants/figures.ts';
import {
  isSame,
  joined,
  whistlesIn,
  withWhistles,
  type WhistleTotals,
} from '../../../domain/health/boards/whistle-totals.ts';
import { DashboardService } from '../../reports/index.ts';
import { PlayBoard } from './play-board.ts';
import { UntilLeave } from './until-leave.ts';

/** The server hears of cheers within this many syncs; until then it refuses what they have earned. */
const GRACE = 3;

/** Keeps a fan's whistles on the server, which knows how many the cheers can have earned. */
@Injectable()
export class BoardWhistles {
  readonly #dashboards = inject(DashboardService);
  readonly #board = inject(PlayBoard);
  readonly #running = inject(UntilLeave);
  #grace = 0;
  #own?: WhistleTotals;
  #kept?: WhistleTotals;

  constructor() {
    this.#running.hold('last whistles', () => void this.updateWhistle());
  }

  start(): void {
    [this.#grace, this.#own, this.#kept] = [GRACE, undefined, undefined];
    void this.updateWhistle();
    this.#running.every('whistles', points.PUBLISH_FREQUENCY, () => void this.updateWhistle());
  }

  /** Failures are ignored: the next sync tries again. */
  async updateWhistle(): Promise<void> {
    const [place, widget] = [this.#board.place(), this.#board.rewardWidget('WHISTLES')];
    const field = widget?.click_widget_info.updateField;
    if (!place?.event || !widget || !field) return;
    const { enterprise, event } = place;
    const totals = () => whistlesIn(this.#board.dataOf(widget), event.ID, field);
    const own = totals();
    if (own.value > (this.#own ?? own).value) this.#grace = GRACE;
    const isSettled = this.#grace === 0;
    this.#grace = Math.max(0, this.#grace - 1);
    this.#own = own;
    if (this.#kept && isSame(own, this.#kept)) return;
    try {
      const kept = await this.#dashboards.keepWhistles(
        { enterprise, event: { iot_event_id: event.ID, iot_event_name: event.NAME } },
        (stored) => joined(stored, own),
      );
      if (place !== this.#board.place()) return;
      this.#kept = kept;
      const now = totals();
      const next = isSettled && isSame(now, own) ? kept : joined(now, kept);
      if (isSame(now, next)) return;
      this.#board.write(widget, withWhistles(this.#board.figuresOf(widget), field, now, next));
      this.#own = totals();
    } catch {
      this.#kept = undefined;
    }
  }
}
