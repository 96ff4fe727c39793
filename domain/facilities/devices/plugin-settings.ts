import { date, flag, number, text } from '../../records/fields.ts';
import type { SettingsCore } from '../../records/record-core.ts';

export const pluginSettingsCore: SettingsCore<Record<string, unknown>> = {
  fields: {
    max_reservation_window_in_hours: number({ min: 1, max: 8760, decimals: true }),
    advanced_reservation_window_in_days: number({ min: 1, max: 3650 }),
    max_reservations: number({ min: 1, max: 1000 }),
    max_activity_reservations: number({ min: 1, max: 1000 }),
    early_checkin_window_in_mins: number({ min: 0, max: 1440 }),
    expiration_grace_period_in_mins: number({ min: 0, max: 1440 }),
    longterm_reservation_possible: flag(),
    reservation_canbe_bumped: flag(),
    send_reservation_reminder: flag(),
    facility_common_name: text({ max: 40 }),
    facility_expiry_date: date(),
    proximity_messaging_in_meters: number({ min: 1, max: 1000, decimals: true }),
    app_title: text({ max: 80 }),
    admin_email: text({ format: 'email', max: 200 }),
    analytics_tracker_id: text({ max: 40 }),
    inactive_timeout_in_mins: number({ min: 1, max: 1440 }),
    enable_captcha: flag(),
    enable_password_reset: flag(),
    demoable: flag(),
  },
};
