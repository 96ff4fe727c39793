import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { availableOf, type WorkAbsenceSetting } from '../../../../domain/work/workforce/absences/absence-setting.ts';
import {
  durationOf,
  isLossOfPay,
  isSameRequest,
  needsNewAnswer,
  type WorkAbsence,
  workAbsence,
} from '../../../../domain/work/workforce/absences/work-absence.ts';
import { isIn, midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import { isSubmission } from '../../../../domain/records/action-history.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { OwnEmployment } from '../../../core/users/own-work-resource.ts';
import type { Draft, FormContext } from '../../../framework/forms/form-context.ts';
import type { FormDeclaration } from '../../../framework/forms/form-declaration.ts';
import { shown, type Values } from '../../../framework/forms/form-field.ts';
import { actionBlock, actionHistory } from '../../../framework/history/action-history.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { mount } from '../../../framework/kinds/mount.ts';
import type { CalendarDeclaration } from '../../../framework/lists/list-declaration.ts';
import type { ListFilters } from '../../../framework/lists/list-filters.ts';
import {
  closedRun,
  employeeFields,
  employeeFilters,
  parentEmployeeFilters,
  presetEmployee,
  toneOf,
  underEmployee,
  ownRecords,
} from '../time-record-fields.ts';

const TYPE = 'WORK_ABSENCE_SETTINGS.WORK_ABSENCE_TYPE';
const BASE = '/workresourcetransactions/workabsences';

type Allowance = Pick<WorkAbsenceSetting, 'absence_type' | 'maximum_permitted' | 'used'>;

/** This year's allowances of the form's person, or those of a request's year; of one type, when it is named. */
async function getavailablesettings(
  { work_resource }: Draft<WorkAbsence>,
  type?: LookupRef,
  year?: number,
): Promise<Allowance[]> {
  if (!work_resource) return [];
  const query = [
    ['work_resource_id', work_resource.work_resource_id],
    ['absence_type', type?.lookup_name],
    ['year', year],
  ] as const;
  return inject(Collections).of(workAbsence).special('availablesettings', query, true);
}

const allowanceOf = async ({ values, record }: FormContext<WorkAbsence>) =>
  values.absence_type
    ? (await getavailablesettings(values, values.absence_type, record?.allowance_year))[0]
    : undefined;

/** The types in which the person has an allowance. */
async function getAbsenceType({ values }: FormContext<WorkAbsence>) {
  const names = inject(LookupNames);
  return (await getavailablesettings(values)).map(({ absence_type }) => ({
    ...absence_type,
    ID: absence_type.lookup_id,
    NAME: names.lookupLanguageTranslations(absence_type.lookup_id),
  }));
}

/** What was counted once stays, until the request is another one. */
function daysOf({ record, values }: FormContext<WorkAbsence>): number {
  if (record && isSameRequest(record, values as Partial<WorkAbsence>)) return record.duration;
  return values.from_date && values.to_date ? durationOf(values.from_date, values.to_date) : 0;
}

/** Today's balance already lacks the days of an approved absence, which a change gives back first. */
function daysCharged({ record, values }: FormContext<WorkAbsence>): number {
  const isCharged =
    record && isIn(record, 'APPROVED') && record.absence_type.lookup_id === values.absence_type?.lookup_id;
  return isCharged ? record.duration : 0;
}

const MOST_DAYS = 10;

/** The days on which the person has worked nevertheless, with their hours. */
function loggedText({ logged = [] }: Partial<WorkAbsence> = {}): string {
  const dates = inject(DatesService);
  const days = logged.slice(0, MOST_DAYS).map(({ day, hours }) => `${dates.dbTimezoneFormat(day)}: ${hours}`);
  return [...days, ...(logged.length > MOST_DAYS ? [`+${logged.length - MOST_DAYS}`] : [])].join(', ');
}

const hasPerson = ({ values }: FormContext<WorkAbsence>) => !!values.work_resource;

const balanceOf = async (context: FormContext<WorkAbsence>) =>
  daysCharged(context) + availableOf(await allowanceOf(context));

/** It goes by today's balance: other absences may have been approved since the request. */
async function balanceNote(context: FormContext<WorkAbsence>): Promise<string | undefined> {
  const { values, record } = context;
  if (isLossOfPay(values.absence_type))
    return `WORK_ABSENCES.${record?.logged?.length ? 'WORK_IS_PAID' : 'LOSS_OF_PAY'}`;
  // What is approved has had its warning.
  if (record && isIn(record, 'APPROVED') && isSameRequest(record, values as Partial<WorkAbsence>)) return undefined;
  const days = daysOf(context);
  return values.work_resource && (await balanceOf(context)) < days ? 'WORK_ABSENCES.OVER_ALLOWANCE' : undefined;
}
const noteOf = ({ values }: FormContext<WorkAbsence>) => (values as Values)['$note'] as string | undefined;

const create: FormDeclaration<WorkAbsence> = {
  track: 'ABSENCE',
  async start({ parent, enterprise }) {
    const asked = inject(Router).parseUrl(inject(Router).url).queryParamMap;
    const [chosen, personId] = [asked.get('day') ?? '', Number(asked.get('person'))];
    const isDay = /^\d{4}-\d\d-\d\d$/.test(chosen) && Date.parse(chosen);
    const day = isDay ? midnightOf(chosen) : inject(DatesService).today();
    return { from_date: day, to_date: day, ...(!parent && (await presetEmployee(workAbsence, enterprise, personId))) };
  },
};

const calendarWith = (fields: ListFilters<WorkAbsence>['fields']): CalendarDeclaration<WorkAbsence> => ({
  filters: {
    fields: { ...fields, absence_type: { label: TYPE, required: true } },
    submit: 'COMMON_BUTTONS.BUTTON_SUBMIT',
    cancel: 'COMMON_BUTTONS.BUTTON_CANCEL',
  },
  title(absence) {
    const nameOf = ({ lookup_id }: LookupRef) => inject(LookupNames).lookupLanguageTranslations(lookup_id);
    const parts = [nameOf(absence.absence_type), absence.work_resource.work_resource_name];
    return [...parts, ...(isIn(absence, 'APPROVED') ? [] : [nameOf(absence.status)])].join(' · ');
  },
  tone: toneOf,
  /** For the person whose absences are shown, where the calendar has that choice. */
  day(day, { can, pathTo, values }) {
    const person = (values['work_resource'] as WorkAbsence['work_resource'] | null)?.work_resource_id ?? '';
    return can('CREATE') && inject(Router).navigateByUrl(`${pathTo('create')}?day=${day}&person=${person}`);
  },
});

const { work_resource, ...employment } = employeeFields<WorkAbsence>(workAbsence);
const ASKED_AGAIN = ['work_resource', 'absence_type'] as const;

export const absences = kind(workAbsence, {
  title: 'COMMON_PAGE_TITLES.WORK_ABSENCES',
  recordTitle: 'COMMON_PAGE_TITLES.WORK_ABSENCE',
  base: BASE,
  paths: { list: `${BASE}/list`, respond: `${BASE}/:id/workabsence-response/true` },
  fields: {
    work_resource,
    absence_type: { label: TYPE, pick: 0 },
    from_date: {
      label: 'WORK_ABSENCES.WORK_FROM_DATE',
      changed: ({ values: { from_date, to_date } }) =>
        from_date && to_date && to_date < from_date ? { to_date: from_date } : undefined,
    },
    to_date: { label: 'WORK_ABSENCES.WORK_TO_DATE' },
    replacement: { label: 'WORK_ABSENCES.REPLACEMENT' },
    contact_number: { label: 'WORK_ABSENCES.CONTACT_NUMBER' },
    reason: { label: 'WORK_ABSENCES.REASON' },
    status: { ...shown('COMMON_FIELDS.STATUS'), in: ['edit', 'view'] },
    approver: { ...shown('COMMON_FIELDS.WORK_APPROVER'), in: ['view'] },
    ...closedRun<WorkAbsence>(),
    $logged: {
      ...shown<WorkAbsence>('WORK_ABSENCES.LOGGED', ({ record }) => loggedText(record)),
      wide: true,
      in: ['edit', 'view'],
      when: ({ record }) => !!record?.logged?.length,
    },
    ...inSection<WorkAbsence>('WORK_ABSENCES.BALANCE', {
      $maximum_permitted: {
        ...shown('WORK_ABSENCE_SETTINGS.WORK_MAX_PERMITTED'),
        when: hasPerson,
        dependsOn: ASKED_AGAIN,
        derive: async (context) => (await allowanceOf(context))?.maximum_permitted ?? 0,
      },
      available_pre: {
        ...shown('WORK_ABSENCES.AVAILABLE_PRE'),
        when: hasPerson,
        dependsOn: ASKED_AGAIN,
        derive: balanceOf,
      },
      duration: { ...shown('COMMON_FIELDS.DURATION'), derive: daysOf },
      available_post: {
        ...shown('WORK_ABSENCES.AVAILABLE_POST'),
        when: hasPerson,
        derive: (context) => (context.values.available_pre ?? 0) - daysOf(context),
      },
      $note: {
        ...shown('WORK_ABSENCES.PLEASE_NOTE', noteOf),
        when: (context) => !!noteOf(context),
        dependsOn: [...ASKED_AGAIN, 'from_date', 'to_date'],
        derive: balanceNote,
        wide: true,
      },
    }),
    ...inSection<WorkAbsence>('TIME_RECORDS.EMPLOYMENT', employment),
    absence_log_actions: {
      ...actionHistory({ label: 'COMMON_BLOCK_TITLES.WORK_ABSENCE_LOG_ACTION_HISTORY' }),
      in: ['edit', 'view'],
    },
  },
  actions: {
    DELETE: { declined: 'reload', logAs: 'deleteListview' },
    EDIT: {},
    RESPOND: {
      action: 'respond',
      go: (absence, { pathTo }) => pathTo('respond', absence),
      view: { primary: ({ status }) => isSubmission(status) },
    },
    VIEW: { sheet: false },
  },
  list: {
    columns: 'getWorkabsencesColumnHeaders',
    own: ownRecords,
    picture: () => undefined,
    lines: ['work_resource.work_resource_name', ['from_date', 'to_date'], ['absence_type', 'status']],
    links: ['work_resource.work_resource_name'],
    empty: 'WORK_ABSENCES.NONE_YET',
    tiles: true,
    calendar: calendarWith(employeeFilters(false)),
    async startView({ me }) {
      void inject(OwnEmployment).getWorkResourceName('WorkAbsencesListComponent');
      return (await inject(RecordLookups).getUserProfileDetails(me)).default_view ? 'CALENDAR_VIEW' : undefined;
    },
  },
  create,
  edit: {
    title: (absence) => absence.work_resource.work_resource_name,
    toast: ({ record, values }) =>
      isIn(record!, 'APPROVED', 'REJECTED') && needsNewAnswer(record!, values as Partial<WorkAbsence>)
        ? 'TIME_RECORDS.SENT_AGAIN'
        : 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
  },
  view: {},
  variants: {
    respond: {
      saves: 'edit',
      action: 'respond',
      right: 'RESPOND',
      label: 'COMMON_BUTTONS.BUTTON_RESPOND',
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_RESPOND',
      reads: true,
      fields: {
        $answer: actionBlock({
          label: 'COMMON_BLOCK_TITLES.WORK_ABSENCE_LOG_ACTION_BLOCK',
          answers: 'WORK_ABSENCE_ACTIONS',
          of: 'absence_log_actions',
        }),
      },
    },
  },
});

const OF_EMPLOYEE = '/workresources/:parentId/workabsence';

export const absencesOfEmployee = mount(absences, {
  page: 'WORK_RESOURCE_ABSENCES',
  rightsPage: 'WORK_ABSENCES',
  base: OF_EMPLOYEE,
  parent: underEmployee,
  paths: {
    list: `${OF_EMPLOYEE}/list`,
    edit: '/workresources/:id/workabsence/edit',
    respond: '/workresources/:id/workabsence-response/true',
  },
  list: { calendar: calendarWith(parentEmployeeFilters) },
  create: { ...create, fields: { absence_type: { options: getAbsenceType, missing: 'WORK_ABSENCES.NO_ALLOWANCE' } } },
});
