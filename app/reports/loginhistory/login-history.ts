/*
 * Declares how login records are listed and viewed, and adds a header button that downloads them
 * as a workbook. The button turns the list's current query into a report path, and the server's
 * reply to it names a file. That file is then fetched from the static path and saved under the
 * same name. A failure whose status has a warning text ends in a notice, and any other is thrown
 * on.
 */
import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { loginHistory, type LoginHistory } from '../../../domain/admin/users/login-history.ts';
import { fullName } from '../../../domain/records/person.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Spreadsheets, WORKBOOK } from '../../core/records/spreadsheets.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { inOwnLanguage } from '../../core/rest/in-own-language.ts';
import { queryText } from '../../core/rest/query-text.ts';
import { saveFile } from '../../core/save-file.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import type { ListContext } from '../../framework/lists/list-declaration.ts';

/**
 * Keyed by HTTP status. A status without an entry looks up as undefined, which is how the report
 * tells an expected refusal from a real error.
 */
const WARNINGS: Readonly<Record<number, string>> = {
  404: 'COMMON_STATUS_CODES.404',
  413: 'LISTS.TOO_MUCH_TO_REPORT',
  422: 'COMMON_TOAST_MESSAGES.NO_LOGIN_HISTORY_TO_GENERATE_REPORT',
};

/** The report follows the search and the chosen tile. The server takes the enterprise from the session. */
function reportPath({ query }: ListContext<LoginHistory>): string {
  // The query is a list of name and value pairs. A missing name becomes an empty string, so the
  // tests below need no null check.
  const [search, tile] = ['search', 'condition'].map((key) => String(query.find(([name]) => name === key)?.[1] ?? ''));
  // USER_COUNT gives &userCount=true, while a tile such as ACTIVE would give &active=true. Without
  // a tile this stays empty.
  const bucket = tile && `&${tile === 'USER_COUNT' ? 'userCount' : tile.toLowerCase()}=true`;
  // A tile alone still sends an empty search, as in &search=&userCount=true.
  const narrowed = search || tile ? `&search=${encodeURIComponent(search!)}${bucket}` : '';
  // Dropping empty parts avoids a trailing ampersand when there is no language text.
  return [`api/v1/loginhistory?type=report${narrowed}`, queryText([inOwnLanguage()])].filter(Boolean).join('&');
}

async function reportDump(context: ListContext<LoginHistory>): Promise<void> {
  // All three are injected before the first await, because the injection context is gone once the
  // function resumes.
  const [rest, spreadsheets, notices] = [inject(AuthService), inject(Spreadsheets), inject(UiUtilsService)];
  try {
    const { fileName } = await rest.read<{ fileName: string }>(reportPath(context), { fresh: true });
    saveFile(await firstValueFrom(spreadsheets.reportlist(`static/${fileName}`)), fileName, WORKBOOK);
  } catch (error) {
    const warning = WARNINGS[parseApiError(error).status];
    if (!warning) throw error;
    notices.displayWarningMessage(warning);
  }
}

export const logins = kind(loginHistory, {
  title: 'COMMON_PAGE_TITLES.LOGIN_HISTORY',
  module: 'loginhistory',
  base: '/loginhistory',
  paths: { list: '/loginhistory/list' },
  fields: {
    user_profile: shown<LoginHistory>('COMMON_FIELDS.USER_NAME', ({ record }) => fullName(record?.user_profile)),
    'enterprise.enterprise_name': shown('COMMON_PAGE_TITLES.ENTERPRISE'),
    login_time: shown('LOGIN_HISTORY.LOGIN_TIME'),
    logout_time: shown('LOGIN_HISTORY.LOGOUT_TIME'),
    device_type: shown('COMMON_FIELDS.DEVICE_TYPE'),
    ip_address: shown('LOGIN_HISTORY.IP_ADDRESS'),
    device_address: shown('LOGIN_HISTORY.DEVICE_ADDRESS'),
    browser_name: shown('LOGIN_HISTORY.BROWSER'),
    browser_version: shown('LOGIN_HISTORY.BROWSER_VERSION'),
    OS: shown('LOGIN_HISTORY.OS'),
    USER_AGENT: { ...shown('LOGIN_HISTORY.USER_AGENT'), wide: true },
  },
  actions: { VIEW: {} },
  list: {
    columns: 'getLoginHistoryColumnHeaders',
    cells: { 'user_profile.f_name': ({ user_profile }) => fullName(user_profile) },
    lines: ['user_profile.f_name', ['login_time', 'ip_address'], ['browser_name', 'OS']],
    tiles: true,
    track: 'LOGINHISTORY_LIST',
    header: { REPORT: { label: 'LISTS.REPORT', icon: 'file-arrow-down', right: true, run: reportDump } },
  },
  view: { track: 'LOGINHISTORY_VIEW', title: ({ user_profile }) => fullName(user_profile) },
});
