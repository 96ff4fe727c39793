import { inject, Injectable } from '@angular/core';
import { ReplaySubject } from 'rxjs';
import {
  type LoggableTask,
  type LoggableTicket,
  offeredItems,
  type SheetLine,
  sheetOf,
} from '../../../../domain/work/projects/efforts/day-sheet.ts';
import { type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { dayOf, midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import { Collections } from '../../../core/rest/collections.ts';

/** A day of one person. */
export interface LoggedDay {
  readonly resourceId: number;
  readonly day: string;
}

@Injectable({ providedIn: 'root' })
export class EffortLogsService {
  readonly #logs = inject(Collections).of(effortLog);
  readonly #day = new ReplaySubject<Date>(1);

  /** The day that was last chosen in the calendar, as its midnight in UTC. */
  readonly currentMessage = this.#day.asObservable();

  changeMessage(day: Date): void {
    this.#day.next(day);
  }

  get(id: number | string): Promise<EffortLog> {
    return this.#logs.get(id, [], true);
  }

  getWorkEffortLogsDetailsTask({ resourceId, day }: LoggedDay): Promise<{ rows: LoggableTask[] }> {
    return this.#loggable('tasks', resourceId, day);
  }

  getWorkEffortLogsDetailsTicket({ resourceId, day }: LoggedDay): Promise<{ rows: LoggableTicket[] }> {
    return this.#loggable('tickets', resourceId, day);
  }

  /** A line for each task and ticket, with what has been logged on that day so far. */
  async sheet(enterpriseId: number, asked: LoggedDay): Promise<SheetLine[]> {
    const query = [
      ['enterprise.enterprise_id', enterpriseId],
      ['work_resource.work_resource_id', asked.resourceId],
      ['period_from', midnightOf(asked.day)],
      ['period_to', midnightOf(asked.day, 1)],
    ] as const;
    const [tasks, tickets, logs] = await Promise.all([
      this.getWorkEffortLogsDetailsTask(asked),
      this.getWorkEffortLogsDetailsTicket(asked),
      this.#logs.list(query, true),
    ]);
    return sheetOf(offeredItems(tasks.rows, tickets.rows), logs.rows);
  }

  /** The server makes one log per project of the lines. */
  saveDay({ resourceId, day }: LoggedDay, lines: readonly SheetLine[], status: 'CREATED' | 'SUBMITTED') {
    return this.#logs.run('saveday', {
      work_resource: { work_resource_id: resourceId },
      effort_log_date: day,
      effort_log_details: lines.map(({ log: _log, ...line }) => line),
      status: { lookup_name: status },
    });
  }

  #loggable<Reply>(type: string, resourceId: number, day: string): Promise<Reply> {
    const query = [
      ['work_resource_id', resourceId],
      ['day', dayOf(day)],
    ] as const;
    return this.#logs.special(type, query, true);
  }
}
