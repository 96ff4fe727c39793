import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  isForAthlete,
  isForCoach,
  userTypeRegistration,
  type ShownUserTypeRegistration as Request,
} from '../../../domain/admin/users/user-type-registration.ts';
import { coreFor } from '../../../domain/records/record-core.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { queryText } from '../../core/rest/query-text.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { stateCell } from '../../framework/table/record-state.ts';
import { RequestNames } from './request-names.ts';

const STATES = {
  REQUESTED: 'USER_TYPE_REQUESTS.PENDING',
  APPROVED: 'USER_TYPE_REQUESTS.APPROVED',
  REJECTED: 'USER_TYPE_REQUESTS.REJECTED',
};

const nameOf = ({ user_profile_id }: Request) => inject(TextForms).changeUserNameFormat(user_profile_id);

function withZone(instant: string | undefined): string {
  const dates = inject(DatesService);
  return instant
    ? `${dates.dbTimezoneFormatWithHours(instant)} ${dates.getLoginUserTimeZoneDateFormat().timeZoneCode}`
    : '';
}

/** A birthday is the same day in every time zone. */
const birthdayOf = ({ user_id: { date_of_birth } }: Request) =>
  date_of_birth ? inject(DatesService).convertDateToUserFormat(date_of_birth) : '';

const decision = (
  action: 'approve' | 'reject',
  toast: string,
  when?: (request: Request) => boolean,
): RecordAction<Request> => ({
  action,
  when,
  send: (request) => request,
  toast: `COMMON_TOAST_MESSAGES.${toast}`,
});
const approving = (applies?: (request: Request) => boolean) =>
  decision('approve', 'TOAST_REQUEST_APPROVED_SUCCESSFULLY', applies);
const reject = decision('reject', 'TOAST_REQUEST_REJECTED_SUCCESSFULLY');

/** Members who ask to be athletes or coaches wait here for a decision. */
export const userTypeRegistrations = kind(coreFor<Request>(userTypeRegistration), {
  title: 'COMMON_PAGE_TITLES.USERTYPE_REGISTRATION_APPROVALS',
  recordTitle: 'COMMON_PAGE_TITLES.USER_TYPE',
  base: '/usertyperegistrationapprovals/usertyperegistrationapprovals',
  module: 'usertype-registration-approvals',
  fields: {
    user_profile_id: shown('COMMON_FIELDS.FULL_NAME', ({ record }) => nameOf(record!)),
    user_id: shown('COMMON_FIELDS.DOB', ({ record }) => birthdayOf(record!)),
    user_type_id: shown('USERS.USER_TYPE', ({ record }) => inject(RequestNames).typeOf(record!)),
    sports: shown('COMMON_PAGE_TITLES.SPORTS', ({ record }) => inject(RequestNames).sportsOf(record!)),
    start_datetime: shown('COMMON_FIELDS.START_DATE', ({ record }) => withZone(record!.start_datetime)),
    end_datetime: {
      ...shown('COMMON_FIELDS.END_DATE', ({ record }) => withZone(record!.end_datetime)),
      when: ({ record }) => !!record?.end_datetime,
    },
    status: shown('COMMON_FIELDS.STATUS', ({ record }) => STATES[record!.status]),
  },
  actions: {
    VIEW: {},
    ATHLETE_APPROVE: approving(isForAthlete),
    COACH_APPROVE: approving(isForCoach),
    APPROVE: { ...approving(), only: 'view', after: 'back' },
    REJECT: { ...reject, view: { after: 'back' } },
    DELETE: { only: 'table' },
    BACK: {},
  },
  list: {
    columns: 'getUsertypeRegistrationApprovalsColumnHeaders',
    fetch: ({ kind: { core }, query }) =>
      inject(AuthService).read(`api/v1/${core.path}?${queryText(query)}`, { fresh: true }),
    cells: {
      // The platform's list also has requests for types of other enterprises, which its file doesn't name.
      user_type_display_name: (request) => inject(RequestNames).typeOf(request) || undefined,
      sportNameStr: (request) => inject(RequestNames).sportsOf(request),
      sports: (request) => inject(RequestNames).sportsOf(request),
      status: ({ status }) => stateCell(inject(TranslateService).instant(STATES[status]) as string, status),
    },
    lines: ['display_name', ['user_type_display_name', 'sports'], 'start_datetime'],
    empty: 'USER_TYPE_REQUESTS.NONE',
    tabs: Object.entries(STATES).map(([status, label]) => ({ label, query: [['status', status]] })),
  },
  view: { title: nameOf },
});
