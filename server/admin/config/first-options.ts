import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import { firstGeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { APPROVAL_ROLE_KEYS } from '../../../domain/work/workforce/approval-settings.ts';

const APPROVED_PAGES = ['W-Attendance', 'W-Payroll', 'W-Absence', 'W-Effort Logs', 'W-Appraisal'];

/** Who approves which page at first: HR the attendances, finance the payrolls, the line managers all others. */
const APPROVERS: Readonly<Record<string, readonly string[]>> = {
  'W-Attendance': ['hrexecutive', 'hrmanager', 'hradmin', 'entarpriseadmin'],
  'W-Payroll': ['financeexecutive', 'financemanager', 'financeadmin', 'entarpriseadmin'],
};
const LINE_MANAGERS = ['pl', 'supervisor', 'buhead', 'entarpriseadmin'];
/** An absence belongs to no project, so no project leader answers it. */
const approvesAtFirst = (page: string, role: string) =>
  (APPROVERS[page] ?? LINE_MANAGERS).includes(role) && !(page === 'W-Absence' && role === 'pl');

/** Attendances and payrolls hold everybody's figures, so only those who work on either see them. */
const seesAtFirst = (page: string, role: string) => !APPROVERS[page] || Object.values(APPROVERS).flat().includes(role);

const approvalRow = (page_name: string) => ({
  page_name,
  ...Object.fromEntries(
    APPROVAL_ROLE_KEYS.map((role) => [
      role,
      {
        create_edit_approve: approvesAtFirst(page_name, role),
        view: seesAtFirst(page_name, role),
      },
    ]),
  ),
});

const banners = {
  'Time_Between_Banner_Cache_Updates_(seconds)': 600,
  Anonymise_viewer_IP_addresses: true,
  Log_a_request_every_time_a_banner_is_requested: false,
  Log_an_impression_every_time_a_banner_is_viewed: true,
  Log_a_click_every_time_a_viewer_clicks_on_a_banner: true,
  Dont_log_any_statistics_for_viewers_using_any_of_the_following_IP_addresses: '',
  'Dont_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)': '',
  'Only_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)': '',
  Enable_Conversion_Tracking: false,
  'Default_Ad_Impression_Conversion_Window_(seconds)': 0,
  'Default_Ad_Click_Conversion_Window_(seconds)': 259_200,
};

const reservations = (enterprise: EnterpriseRef) => ({
  max_reservation_window_in_hours: 8,
  advanced_reservation_window_in_days: 30,
  max_reservations: 5,
  max_activity_reservations: 5,
  early_checkin_window_in_mins: 15,
  expiration_grace_period_in_mins: 15,
  facility_expiry_date: '',
  facility_common_name: 'Facility',
  proximity_messaging_in_meters: 50,
  inactive_timeout_in_mins: 30,
  app_title: enterprise.short_name,
  admin_email: '',
  analytics_tracker_id: '',
  enable_captcha: false,
  enable_password_reset: true,
  longterm_reservation_possible: false,
  reservation_canbe_bumped: false,
  send_reservation_reminder: true,
  demoable: false,
});

const store = {
  vorlan_estore: false,
  enterprise_estore: false,
  vorlan_framework_estore: false,
  volran_store_vendor_name: '',
  vorlan_estore_url: '',
  enterprise_estore_url: '',
  vorlan_framework_estore_url: '',
};

/** The initial values of the options that aren't empty. */
const contentsFor = (enterprise: EnterpriseRef): Readonly<Record<string, ConfigOption['configoption_json']>> => ({
  [configOptionNamesEnum.GENERAL_SETTINGS]: { ...firstGeneralSettings },
  [configOptionNamesEnum.APPROVAL_SETTINGS]: { approversjson: APPROVED_PAGES.map(approvalRow) },
  [configOptionNamesEnum.APPROVERS_SETTING]: { approvers: [] },
  [configOptionNamesEnum.SPONSOR_SETTINGS]: banners,
  [configOptionNamesEnum.cacheConfigOptions]: {
    cacheConfigOptions: { page_refresh_rate: 600, data_refresh_rate: 100, sync_data: 600, session_timeout: 30 },
  },
  [configOptionNamesEnum.tavrinpluginsettings]: reservations(enterprise),
  [configOptionNamesEnum.configHighlights]: [],
  [configOptionNamesEnum.profileViewSettings]: [],
  [configOptionNamesEnum.LUMORA_SETTINGS]: [],
  [configOptionNamesEnum.paygatesettings]: [],
  emailSettings: {
    emailConfigOptions: { from: '', subject: enterprise.enterprise_name, signature: '' },
  },
  estoreSettings: { estoreConfigOptions: store },
});

/** The option "syncsettings" has no record: it answers with the rows of the collection of that name. */
const NAMES = [...Object.values(configOptionNamesEnum), 'emailSettings', 'estoreSettings'].filter(
  (name) => name !== configOptionNamesEnum.SYNC_SETTINGS,
);

/** One record for each option, so that every settings page has one to read and to save. */
export function firstOptions(enterprise: EnterpriseRef): Partial<ConfigOption>[] {
  const contents = contentsFor(enterprise);
  return NAMES.map((name) => ({
    enterprise,
    configoption_name: name,
    // The splash screen shows its option's description.
    description: name === configOptionNamesEnum.splashConfigOptions ? enterprise.enterprise_name : name,
    configoption_json: contents[name] ?? {},
  }));
}
