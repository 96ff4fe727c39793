import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { Work } from '../../engine/work.ts';

/** A limit that is missing limits nothing. */
export interface BookingLimits {
  readonly daysAhead?: number;
  readonly hours?: number;
  readonly earlyMinutes?: number;
  readonly graceMinutes?: number;
  /** Open reservations of one person: plain ones, and those that serve an event. */
  readonly plain?: number;
  readonly serving?: number;
}

const firstSet = (...values: unknown[]) =>
  values
    .filter((value) => value !== null && value !== '')
    .map(Number)
    .find(Number.isFinite);

/** A facility's own windows hold over those of its enterprise's plug-in settings. */
export async function limitsOf(
  { records }: Work,
  { enterprise, settings: own = {} }: Pick<Facility, 'enterprise' | 'settings'>,
): Promise<BookingLimits> {
  const option = await records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'configoption_name', is: 'tavrinPluginSettings' },
    ],
  });
  const usual = (option?.configoption_json ?? {}) as Record<string, unknown>;
  return {
    daysAhead: firstSet(own.advanced_reservation_window_in_days, usual['advanced_reservation_window_in_days']),
    hours: firstSet(own.max_reservation_window_in_hrs, usual['max_reservation_window_in_hours']),
    earlyMinutes: firstSet(own.early_checkin_window_in_mins, usual['early_checkin_window_in_mins']),
    graceMinutes: firstSet(own.expiration_grace_period_in_mins, usual['expiration_grace_period_in_mins']),
    plain: firstSet(usual['max_reservations']),
    serving: firstSet(usual['max_activity_reservations']),
  };
}
