import type { LookupType } from '../../constants/lookup-types.ts';
import { datetime, flag, lines, lookup, number, object, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import type { LookupRef } from '../../records/references.ts';
import { LINE_STAMPS } from '../workforce/dated-lines.ts';
import { workResourceRef } from '../workforce/work-resource.ts';
import { type EffectiveLine, isOpen } from './periods.ts';

/** How somebody's work is paid, as one of their pay profiles names it. */
export interface PayType {
  pay_setting_id: number;
  pay_type_name: string;
}

/** One work resource on a task or a ticket. */
export interface ResourceAssignment extends EffectiveLine {
  work_resource_id: number;
  work_resource_name: string;
  /** That of the person's employment profile when they were assigned. */
  employment_role?: LookupRef | null;
  pay_type: PayType;
  task_role?: LookupRef | null;
  enabled: boolean;
  percentage_contribution?: number;
}

/** A person's new line must start after all their other lines have ended; its own end plays no part. */
export const overlaps = (others: readonly ResourceAssignment[], added: ResourceAssignment): boolean =>
  others.some(
    (line) =>
      Number(line.work_resource_id) === Number(added.work_resource_id) &&
      (isOpen(line) || Date.parse(added.effective_start_date) <= Date.parse(line.effective_end_date!)),
  );

export const assignmentLines = (roles: LookupType) =>
  lines<ResourceAssignment>({
    fields: {
      work_resource_id: workResourceRef({ flat: true, required: true }),
      employment_role: lookup('WORK_EMPLOYMENT_ROLES'),
      pay_type: object(),
      'pay_type.pay_setting_id': number(),
      'pay_type.pay_type_name': text({ max: 200 }),
      task_role: lookup(roles),
      enabled: flag(true),
      effective_start_date: datetime({ required: true }),
      effective_end_date: datetime(),
      percentage_contribution: number({ min: 0, max: 100, decimals: true }),
    },
    owned: ['employment_role', ...LINE_STAMPS],
    rules: [endsAfter('effective_start_date', 'effective_end_date', { or: 'sameTime' })],
  });
