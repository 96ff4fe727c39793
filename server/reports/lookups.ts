import { lookups, ON_OR_OFF } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

/** Reports, statistics, dashboards and their widgets. */
export default lookups('REPORTS', words, {
  REPORT_RUN_STATUSES: ['Pending', 'Running', 'Completed', 'Cancelled', 'Failed'],
  REPORT_STATUSES: ON_OR_OFF,
  // A scheduled report proposes the second.
  REPORT_SUB_INTERVAL_APPLICATION: ['From the end of the last run', 'From the start of the last run'],
  REPORT_SUB_PERIODICITY_TYPES: ['Hours', 'Days', 'Weeks', 'Months'],
  STAT_TYPES: ['Count', 'Sum', 'Average', 'Percentage'],
  WIDGET_PARAMETER_TYPES: [
    { key: 'INPUT_TEXT', text: 'Text' },
    { key: 'INPUT_NUMBER', text: 'Number' },
    { key: 'INPUT_EMAIL', text: 'E-mail address' },
    'Date',
    'List',
  ],
  WIDGET_TYPES: [
    { key: 'BIG_SCREEN', text: 'Big screen' },
    { key: 'WEB', text: 'Web' },
    { key: 'TAB', text: 'Tablet' },
    { key: 'MOBILE', text: 'Phone' },
  ],
});
