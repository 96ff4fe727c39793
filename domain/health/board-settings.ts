import { flag, lines, number, reference, text } from '../records/fields.ts';
import type { SettingsCore } from '../records/record-core.ts';
import { ELEMENT_TEXTS } from './wellness-element.ts';

/** How the live boards of an enterprise run. Periods are in seconds. */
export interface DashboardSettings {
  super_cheer: { cheers_count: number; share_count: number };
  scheduler_frequency_in_event_sec: number;
  scheduler_frequency_no_event_sec: number;
  device_settings: {
    sync_vitals_in_event_server_sec: number;
    sync_vitals_no_event_server_sec: number;
    analytics_landing_dashboard_in_event_sec: number;
  };
  /** What the boards call these figures; an empty one has the app's own, translated name. */
  dashboard_lables: { my_fan_metric: string; avg_fan_metric: string; user_hr: string; team_avg_hr: string };
}

/** What holds as long as an enterprise has set nothing. */
export const firstDashboardSettings: DashboardSettings = {
  super_cheer: { cheers_count: 25, share_count: 1 },
  scheduler_frequency_in_event_sec: 5,
  scheduler_frequency_no_event_sec: 10,
  device_settings: {
    sync_vitals_in_event_server_sec: 60,
    sync_vitals_no_event_server_sec: 600,
    analytics_landing_dashboard_in_event_sec: 180,
  },
  dashboard_lables: { my_fan_metric: '', avg_fan_metric: '', user_hr: '', team_avg_hr: '' },
};

/** What one element counts on the play board. The option is a list of these. */
export interface LumoraSettingsEntry {
  widget_element_obj: { ID: number; NAME: string };
  weightage: number;
  enabled: boolean;
  widgetElement: number;
  widgetElementName: string;
  enabledFlag: 'Yes' | 'No';
}

const A_DAY = 86_400;
const count = number({ required: true, min: 0, max: 10_000 });
const period = number({ required: true, min: 1, max: A_DAY });
const label = text({ max: 40 });

export const boardCore: SettingsCore<DashboardSettings> = {
  fields: {
    'super_cheer.cheers_count': count,
    'super_cheer.share_count': count,
    scheduler_frequency_in_event_sec: period,
    scheduler_frequency_no_event_sec: period,
    'device_settings.sync_vitals_in_event_server_sec': period,
    'device_settings.sync_vitals_no_event_server_sec': period,
    'dashboard_lables.my_fan_metric': label,
    'dashboard_lables.avg_fan_metric': label,
    'dashboard_lables.user_hr': label,
    'dashboard_lables.team_avg_hr': label,
  },
};

/** Of the list, which forms hold under this name. */
export const weightCore: SettingsCore<{ entries: LumoraSettingsEntry[] }> = {
  fields: {
    entries: lines<LumoraSettingsEntry>({
      withoutIds: true,
      fields: {
        widget_element_obj: reference('wellnesselements', {
          texts: ELEMENT_TEXTS,
          id: 'ID',
          copy: { NAME: 'wellness_element_name' },
          required: true,
        }),
        weightage: number({ required: true, min: 0, max: 1000, decimals: true }),
        enabled: flag(true),
      },
      unique: ['widget_element_obj.NAME'],
    }),
  },
};
