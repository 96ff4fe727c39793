import { sumOf } from '../../../records/amounts.ts';
import { referenceTo } from '../../../records/reference-values.ts';
import type { LinesSpec } from '../../../records/fields.ts';
import type { WorkTask, WorkTicket } from '../work-item.ts';
import type { ProjectRef } from '../work-project.ts';
import { type EffortLog, effortLog, type EffortLogDetail, HOURS_OF_A_DAY, type LoggedProject } from './effort-log.ts';

export type LoggableTask = Pick<WorkTask, '_id' | 'task_number' | 'task_name' | 'task_short_name' | 'project'>;
export type LoggableTicket = Pick<
  WorkTicket,
  '_id' | 'ticket_number' | 'ticket_name' | 'ticket_short_name' | 'project' | 'budgeted_hours' | 'total_logged_hours'
>;

type Item = Pick<EffortLogDetail, 'work_task' | 'work_ticket'>;
/** A task or ticket that hours can be put on. */
export type OfferedItem = Item & { work_project: LoggedProject };

/** A line of the grid in which a day is entered. Hours are the typed text, empty when there are none. */
export interface SheetLine extends OfferedItem {
  hours_b: string;
  hours_nb: string;
  work_done_comment: string;
  internal_comment: string;
  /** The log that its project has on this day. */
  log?: EffortLog;
}

export const lineKeyOf = ({ work_task, work_ticket }: Item): string =>
  work_task ? `task-${work_task.work_task_id}` : `ticket-${work_ticket?.work_ticket_id}`;

export const lineNameOf = ({ work_task, work_ticket }: Item): string =>
  work_task?.work_task_short_name ?? work_ticket?.work_ticket_short_name ?? '';

const loggedProject = (project: ProjectRef): LoggedProject => ({
  work_project_id: project.project_id,
  work_project_name: project.project_name,
  work_project_short_name: project.project_short_name,
  work_project_number: project.project_number,
});

/** Tasks come before tickets. */
export function offeredItems(tasks: readonly LoggableTask[], tickets: readonly LoggableTicket[]): OfferedItem[] {
  const { fields } = effortLog.fields!.effort_log_details as LinesSpec;
  const offer = (field: keyof Item) => (item: LoggableTask | LoggableTicket) => ({
    [field]: referenceTo(fields[field], item),
    work_project: loggedProject(item.project),
  });
  return [...tasks.map(offer('work_task')), ...tickets.map(offer('work_ticket'))];
}

/** What is offered, filled with what is stored. A stored line stays, even when its assignment has ended since. */
export function sheetOf(offered: readonly OfferedItem[], logs: readonly EffortLog[]): SheetLine[] {
  const lines = new Map<string, SheetLine>();
  for (const item of offered) {
    const log = logs.find((one) => one.work_project.work_project_id === item.work_project.work_project_id);
    lines.set(lineKeyOf(item), {
      ...item,
      log,
      hours_b: '',
      hours_nb: '',
      work_done_comment: '',
      internal_comment: '',
    });
  }
  for (const log of logs)
    for (const detail of log.effort_log_details) {
      const [hours_b, hours_nb] = [String(detail.hours_b || ''), String(detail.hours_nb || '')];
      lines.set(lineKeyOf(detail), { ...detail, work_project: log.work_project, log, hours_b, hours_nb });
    }
  return [...lines.values()];
}

/** Reads up to two decimals after a point or a comma. Nothing is 0, and anything else `NaN`. */
export function hoursIn(typed: unknown): number {
  const text = typeof typed === 'string' || typeof typed === 'number' ? String(typed).trim() : typed ? '?' : '';
  return /^\d{0,2}([.,]\d{0,2})?$/.test(text) ? Number(text.replace(',', '.')) : NaN;
}

/** Empty while nothing is typed, the typed text for a single figure, else the sum. */
export function lineTotalOf({ hours_b, hours_nb }: Pick<SheetLine, 'hours_b' | 'hours_nb'>): string {
  if (Number.isNaN(hoursIn(hours_b) + hoursIn(hours_nb))) return '';
  return hours_b && hours_nb ? String(sumOf([hoursIn(hours_b), hoursIn(hours_nb)])) : hours_b || hours_nb;
}

export const hasHours = (line: Pick<SheetLine, 'hours_b' | 'hours_nb'>): boolean =>
  hoursIn(line.hours_b) + hoursIn(line.hours_nb) > 0;

export type SheetFault = 'NOT_HOURS' | 'OVER_A_DAY' | 'COMMENT_WITHOUT_HOURS' | 'NO_HOURS';

export function sheetFault(lines: readonly SheetLine[]): SheetFault | undefined {
  const hours = lines.flatMap((line) => [hoursIn(line.hours_b), hoursIn(line.hours_nb)]);
  if (hours.some(Number.isNaN)) return 'NOT_HOURS';
  if (sumOf(hours) > HOURS_OF_A_DAY) return 'OVER_A_DAY';
  const isNew = (line: SheetLine) => !line.log?.effort_log_details.some((one) => lineKeyOf(one) === lineKeyOf(line));
  if (lines.some((line) => isNew(line) && !hasHours(line) && (line.work_done_comment + line.internal_comment).trim()))
    return 'COMMENT_WITHOUT_HOURS';
  return lines.every((line) => isNew(line) && !hasHours(line)) ? 'NO_HOURS' : undefined;
}
